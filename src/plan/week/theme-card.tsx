/*
 * Draws two cards for the week of a plan: one with the theme, a progress bar and a count, the
 * other with congratulations and a button for sharing. The first works nothing out about dates or
 * reading itself; it turns the `facts` it is given into texts and a bar width. The second chooses
 * its wording by whether `spare` is above zero.
 */
import { Pressable, View } from 'react-native';

import { useAction } from '@/lib/use-action';
import { openCelebration } from '@/milestones/celebrate';
import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { planTheme } from '@/milestones/plan-texts';
import { type PlanData } from '../facts/load-plan';
import { type PlanFacts } from '../facts/plan-facts';

/** What the week is about, and how much of it is read. */
export function ThemeCard({ plan, facts }: { plan: PlanData['plan']; facts: PlanFacts }) {
  const s = useStyles();
  const t = useStrings();
  // The ended line appears at most once. With `longOver` it takes the place of the label at the
  // top; otherwise it stands under the bar, and only if the plan has ended without being complete.
  const { read, planned, complete, ended, longOver } = facts;
  const { themeLabel, endedLine } = t.planPage;
  // Width of the bar in percent. Dividing by at least 1 makes an empty plan 0 / 1 = 0 instead of
  // NaN. The cap keeps the bar inside its track: 3 of 4 gives 75, while 5 of 4 gives 125 and is
  // cut to 100. The count beside the bar still shows the uncut numbers.
  const part = Math.min(100, (100 * read) / Math.max(1, planned));
  return (
    <Card>
      <Text style={s.label}>{longOver ? endedLine : themeLabel}</Text>
      {plan && <Text style={s.theme}>{planTheme(plan.plan, t)}</Text>}
      <View style={s.progress}>
        <View aria-hidden style={s.track}>
          <View style={[s.bar, { width: `${part}%` }]} />
        </View>
        <Text style={s.count}>{`${read} / ${planned}`}</Text>
      </View>
      {ended && !complete && !longOver && <Text style={s.ended}>{endedLine}</Text>}
    </Card>
  );
}

/** Shown when all books of the plan are read. Its button opens a poster to share. */
export function CompleteCard({ childId, spare }: { childId: string | null; spare: number }) {
  const s = useStyles();
  const { planPage: t } = useStrings();
  const share = useAction(() => openCelebration(childId));
  // A `spare` of 2 gives the early title and a body that names the 2; zero gives the plain texts
  // for a completed plan.
  return (
    <Card style={s.complete}>
      <Text style={s.completeTitle}>{`🎉 ${spare > 0 ? t.earlyTitle : t.completeTitle}`}</Text>
      <Text style={s.completeBody}>{spare > 0 ? t.earlyBody(spare) : t.completeBody}</Text>
      <Pressable accessibilityRole="button" onPress={share.run} style={s.share}>
        <Text style={s.shareText}>{t.shareBtn}</Text>
      </Pressable>
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  label: {
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 17,
    letterSpacing: 0.8,
    color: c.inkMid,
  },
  theme: { marginTop: 4, fontFamily: Font.bold, fontSize: 19, lineHeight: 27, color: c.ink },
  progress: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 12 },
  track: {
    flex: 1,
    height: 8,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.track,
  },
  bar: { height: '100%', borderRadius: Radius.pill, backgroundColor: c.accent },
  count: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink2 },
  ended: { marginTop: 8, fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  complete: { gap: 6, backgroundColor: c.tint },
  completeTitle: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.tintInk },
  completeBody: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.tintInk },
  share: {
    alignSelf: 'flex-start',
    marginTop: 8,
    paddingHorizontal: 18,
    paddingVertical: 10,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  shareText: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.onAccent },
}));
