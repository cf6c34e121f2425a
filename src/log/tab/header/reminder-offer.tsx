/*
 * Asks whether to switch on the reading reminder and carries out the answer. A no is just
 * recorded, while a yes tries to enable the reminder and tells the result in a notice that leads
 * to the setting. The parent hears of the answer before the asynchronous work starts, so this box
 * may be gone while that work still runs.
 */
import { Pressable, View } from 'react-native';

import { notify } from '@/capsule';
import { useAction } from '@/lib/use-action';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import {
  enableReadingReminder,
  loadReminderPref,
  markReminderAsked,
  reminderTimeLabel,
} from '../../reminder/reading-reminder';

/**
 * Used by both notices, so the user gets to the same setting whether or not enabling worked.
 */
const SETTING = '/(tabs)/settings?focus=reminder';

interface ReminderOfferProps {
  time: string;
  /** Called as soon as the user answers, since the offer is made only once. */
  onAnswer: () => void;
}

/** Offers to remind a family that has found its rhythm. */
export function ReminderOffer({ time, onAnswer }: ReminderOfferProps) {
  const s = useStyles();
  const { accentText } = useColors();
  const { reminder: t } = useStrings();
  // The results go out through notify and not through local state, so they do not depend on this
  // box staying on screen.
  const answer = useAction(async (_live, yes: boolean) => {
    // Must come before the awaits. Otherwise the box and its buttons would stay until enabling has
    // finished.
    onAnswer();
    // Returned, so that a failure to record the answer also fails the action.
    if (!yes) return markReminderAsked();
    if (await enableReadingReminder()) {
      // Read back from the stored preference and not taken from the time prop, so the notice names
      // the time that is saved after enabling.
      const at = reminderTimeLabel(await loadReminderPref());
      notify(t.enabled(at), { tone: 'success', route: SETTING });
    } else {
      notify(t.permissionOff, { tone: 'info', route: SETTING });
    }
  });
  return (
    <View style={s.box}>
      <View style={s.head}>
        <MIcon name="notifications" size={20} color={accentText} />
        <View style={s.texts}>
          <Text style={s.ask}>{t.ask(time)}</Text>
          <Text style={s.hint}>{t.askHint}</Text>
        </View>
      </View>
      <View style={s.answers}>
        <Pressable accessibilityRole="button" onPress={() => answer.run(false)} style={s.answer}>
          <Text style={s.no}>{t.askNo}</Text>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          onPress={() => answer.run(true)}
          style={[s.answer, s.yes]}
        >
          <Text style={s.yesText}>{t.askYes}</Text>
        </Pressable>
      </View>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  box: { gap: 12, padding: 14, borderRadius: Radius.inner, backgroundColor: c.tintSoft },
  head: { flexDirection: 'row', gap: 10 },
  texts: { flex: 1, gap: 2 },
  ask: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  hint: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  answers: { flexDirection: 'row', justifyContent: 'flex-end', gap: 8 },
  answer: {
    minHeight: 36,
    paddingHorizontal: 16,
    justifyContent: 'center',
    borderRadius: Radius.pill,
  },
  yes: { backgroundColor: c.accent },
  no: { fontFamily: Font.medium, fontSize: 14, color: c.ink2 },
  yesText: { fontFamily: Font.semibold, fontSize: 14, color: c.onAccent },
}));
