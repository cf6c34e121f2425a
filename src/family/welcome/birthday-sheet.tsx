/*
 * Lets the user pick a birthday on a date wheel in a bottom sheet. The wheel's dates gather in a
 * ref, and the parent hears of one through `onDone` when the user confirms. The parent also has to
 * close the sheet.
 */
import { useRef } from 'react';

import { localDate } from '@/lib/day';
import { BottomSheet } from '@/ui/bottom-sheet';
import { DateWheel, defaultBirthday, minBirthday } from '@/ui/date-wheel';
import { Text } from '@/ui/text';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { birthdayDate } from '../child/child-form';
import { useStepStyles } from './step-styles';

interface BirthdaySheetProps {
  visible: boolean;
  birthday: string | null;
  onClose: () => void;
  onDone: (birthday: string) => void;
}

export function BirthdaySheet({ visible, birthday, onClose, onDone }: BirthdaySheetProps) {
  const { welcome: t, common } = useStrings();
  const lang = useUiLang();
  const step = useStepStyles();
  // A missing birthday, or one that yields no date, makes the wheel start at the default.
  const start = birthdayDate(birthday) ?? defaultBirthday();
  // A ref, since nothing on the sheet shows the date apart from the wheel: turning it causes no
  // render here.
  const chosen = useRef<Date | null>(null);
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      action={{
        label: t.birthdayDone,
        icon: 'check',
        // While the wheel has reported nothing, the date it started at is taken, so confirming
        // without a turn still gives a birthday.
        onPress: () => onDone(localDate(chosen.current ?? start)),
      }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onClose }}
    >
      <Text accessibilityRole="header" style={step.label}>
        {t.birthdayLabel}
      </Text>
      <DateWheel
        initial={start}
        min={minBirthday()}
        max={new Date()}
        lang={lang}
        onChange={(date) => {
          chosen.current = date;
        }}
      />
    </BottomSheet>
  );
}
