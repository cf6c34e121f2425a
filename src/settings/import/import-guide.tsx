/*
 * Shows how to get hold of a book list in two numbered steps, with the paths for iOS or Android.
 * The system chosen in the switch is the only state; it selects the mail app's name and both paths
 * of the second step, while the first step is the same for both. `Step` draws the numbers and the
 * line that joins them. `Footnote` is exported because the import preview shows its own note in
 * the same form.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, View } from 'react-native';

import { useServiceOffers } from '@/sync/service-offers';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, wash } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { FileHero } from '@/ui/rows/file-hero';
import { GroupCard } from '@/ui/rows/group-card';
import { PageSection } from '@/ui/rows/sheet-page';

import { PathChips } from './path-chips';

/** Explains how to get a list of books out of another app and onto the phone. */
export function ImportGuide() {
  const { importPage: t, byHand } = useStrings();
  // Affects nothing but the hint at the foot, so `importPage` and `byHand` must both have a
  // `noIsbnHint`.
  const { readsPhotos } = useServiceOffers();
  const s = useStyles();
  // Starts with Android whatever the phone runs. Only a tap on the switch changes it, and the
  // choice is lost when the guide unmounts.
  const [os, setOs] = useState<'ios' | 'android'>('android');
  const isIos = os === 'ios';
  return (
    <>
      <FileHero kind="XLS" title={t.heroTitle} sub={t.heroSub} />
      <PageSection>{t.prepLabel}</PageSection>
      <GroupCard style={s.card}>
        <Step number={1} title={t.step1Title}>
          <PathChips items={t.step1Path} />
          <Text style={s.body}>{t.step1Body}</Text>
        </Step>
        <Step
          number={2}
          title={t.step2Title}
          isLast
          right={
            <View accessibilityRole="radiogroup" style={s.switch}>
              {(['ios', 'android'] as const).map((one) => (
                <Pressable
                  key={one}
                  accessibilityRole="radio"
                  aria-checked={one === os}
                  hitSlop={{ top: 8, bottom: 8 }}
                  onPress={() => setOs(one)}
                  style={[s.os, one === os && s.osChosen]}
                >
                  <Text style={[s.osLabel, one === os && s.osChosenLabel]}>
                    {one === 'ios' ? t.osIos : t.osAndroid}
                  </Text>
                </Pressable>
              ))}
            </View>
          }
        >
          <Text style={s.app}>{isIos ? t.appMailIos : t.appMailAndroid}</Text>
          <PathChips items={isIos ? t.pathMailIos : t.pathMailAndroid} />
          <View style={s.line} />
          <Text style={s.app}>{t.appOthers}</Text>
          <PathChips items={isIos ? t.pathOthersIos : t.pathOthersAndroid} />
        </Step>
      </GroupCard>
      <Footnote icon="info">{(readsPhotos ? t : byHand).noIsbnHint}</Footnote>
    </>
  );
}

interface StepProps {
  number: number;
  title: string;
  /**
   * Stands at the end of the title row and wraps below the title if there isn't enough width for
   * both.
   */
  right?: ReactNode;
  /**
   * Leaves out the joining line, as no number follows, and raises the space at the bottom from 8
   * to 17.
   */
  isLast?: boolean;
  children: ReactNode;
}

/**
 * A row of two columns: the rail with the number, and the content. The row stretches the rail to
 * the height of the content, and the line takes what the number leaves of it, so it grows with the
 * text without any measuring. It ends at the bottom of its own step; the top padding of 15
 * separates it from the next number.
 */
function Step({ number, title, right, isLast = false, children }: StepProps) {
  const s = useStyles();
  return (
    <View style={s.step}>
      <View style={s.rail}>
        <View style={s.number}>
          <Text style={s.numberLabel}>{number}</Text>
        </View>
        {!isLast && <View style={s.railLine} />}
      </View>
      <View style={[s.content, isLast && s.lastContent]}>
        <View style={s.head}>
          <Text style={s.title}>{title}</Text>
          {right}
        </View>
        {children}
      </View>
    </View>
  );
}

/**
 * Takes a plain string, which goes into a single text. That text fills the width beside the icon,
 * so a long note wraps there instead of running past the edge.
 */
export function Footnote({ icon, children }: { icon: 'info' | 'shelves'; children: string }) {
  const s = useStyles();
  const { ink3 } = useColors();
  return (
    <View style={s.note}>
      <MIcon name={icon} size={16} color={ink3} />
      <Text style={s.noteText}>{children}</Text>
    </View>
  );
}

/**
 * The number's badge is a circle because its radius of 12 is half its size of 24; change them
 * together. `head` has the same minimum height of 24, which keeps a title of one line level with
 * the badge. The chosen half of the switch stands out by its surface colour and shadow against the
 * faint wash behind both.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: { marginBottom: 14 },
  step: { flexDirection: 'row', gap: 12, paddingHorizontal: 15, paddingTop: 15 },
  rail: { alignItems: 'center' },
  railLine: { flex: 1, width: 2, marginTop: 4, backgroundColor: wash(c, 0.08) },
  number: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: c.ink,
  },
  numberLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 17, color: c.onInk },
  content: { flex: 1, gap: 9, paddingBottom: 8 },
  lastContent: { paddingBottom: 17 },
  head: {
    minHeight: 24,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
  },
  title: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  body: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  app: { fontFamily: Font.medium, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  line: { height: 1, backgroundColor: wash(c, 0.07) },
  switch: {
    flexDirection: 'row',
    padding: 2,
    borderRadius: Radius.pill,
    backgroundColor: wash(c, 0.06),
  },
  os: { paddingHorizontal: 11, paddingVertical: 4, borderRadius: Radius.pill },
  osChosen: { backgroundColor: c.surface, ...shadows.card },
  osLabel: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.ink3 },
  osChosenLabel: { color: c.ink },
  note: { flexDirection: 'row', gap: 7, paddingHorizontal: 4, paddingBottom: 8 },
  noteText: { flex: 1, fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
}));
