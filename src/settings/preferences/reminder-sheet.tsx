/*
 * Loads the reminder's state when the sheet opens, and saves each change at once, so that closing
 * has nothing left to store. Switching and changing the time both read the stored preference again
 * and replace just their own fields, which keeps the other part intact. After either of them
 * `onChanged` tells the caller.
 */
import { useState } from 'react';
import { Linking, View } from 'react-native';

import { useOnOpen } from '@/lib/use-on-open';
import {
  enableReadingReminder,
  loadReminderPref,
  reminderIsOn,
  saveReminderPref,
} from '@/log/reminder/reading-reminder';
import { BottomSheet } from '@/ui/bottom-sheet';
import { Switch } from '@/ui/switch';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { TimeWheel } from '@/ui/time-wheel';
import { useStrings } from '@/ui/use-strings';

interface ReminderSheetProps {
  visible: boolean;
  onClose: () => void;
  onChanged: () => void;
}

interface Time {
  h: number;
  m: number;
}

/** Whether and when the phone reminds of the evening's reading. */
export function ReminderSheet({ visible, onClose, onChanged }: ReminderSheetProps) {
  const { reminder: t, common } = useStrings();
  const s = useStyles();
  const [on, setOn] = useState(false);
  // Null until the stored time has been loaded. The wheel is not mounted before that, so it can
  // start from the right time.
  const [time, setTime] = useState<Time | null>(null);
  const [blocked, setBlocked] = useState(false);
  // The notice from an earlier opening is cleared first. Then both answers are awaited together,
  // so that time and switch are set in one go. The switch follows `reminderIsOn`, not the `on`
  // field of the stored preference.
  useOnOpen(visible, () => {
    setBlocked(false);
    Promise.all([loadReminderPref(), reminderIsOn()]).then(
      ([{ h, m }, isOn]) => {
        setTime({ h, m });
        setOn(isOn);
      },
      (error) => console.warn('[reminder]', error),
    );
  });

  // The switch moves at once, before the answer is there. Switching off writes `on: false` and
  // keeps the stored time.
  const toggle = async (next: boolean) => {
    setOn(next);
    setBlocked(false);
    if (!next) {
      await saveReminderPref({ ...(await loadReminderPref()), on: false });
    } else if (!(await enableReadingReminder())) {
      // The reminder could not be enabled: the switch goes back, and the notice with the link to
      // the system settings appears.
      setOn(false);
      setBlocked(true);
    }
    onChanged();
  };
  // With 7:30 loaded, a report of 7:30 is dropped, while 6:30 is saved. `time.m` needs no null
  // check, because the first comparison holds only if there is a time.
  const changeTime = async (h: number, m: number) => {
    // The wheel also reports the time that it starts with. That is no change.
    if (time?.h === h && time.m === m) return;
    // The state is set before the save, so once it has rendered, a repeated report of the same
    // time is dropped by the check above.
    setTime({ h, m });
    await saveReminderPref({ ...(await loadReminderPref()), h, m });
    onChanged();
  };

  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      action={{ label: common.done, icon: 'check', onPress: onClose }}
    >
      <View style={s.row}>
        <Text accessibilityRole="header" style={s.title}>
          {t.row}
        </Text>
        <Switch accessibilityLabel={t.row} value={on} onValueChange={(next) => void toggle(next)} />
      </View>
      {blocked && (
        <Text accessibilityRole="alert" style={s.blocked}>
          {`${t.blocked} `}
          <Text
            accessibilityRole="link"
            onPress={() => void Linking.openSettings().catch(() => undefined)}
            style={s.link}
          >
            {`${t.openSystem} ›`}
          </Text>
        </Text>
      )}
      {on && time && <TimeWheel initial={time} onChange={(h, m) => void changeTime(h, m)} />}
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 12 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
  blocked: {
    marginBottom: 12,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink3,
  },
  link: { fontFamily: Font.semibold, color: c.accentText },
}));
