/*
 * Asks before the app enters the sample family, and carries that entry out. The hook holds the
 * action and the sheet draws it, while the caller owns whether the sheet is visible. An error is
 * kept until the sheet reports that it has closed, and only then goes to `onError`.
 */
import { useRef } from 'react';

import { errorText } from '@/api/errors';
import { enterSampleShelf } from '@/family/kid/enter-sample-shelf';
import { type Action, useAction } from '@/lib/use-action';
import { BottomSheet } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { useStrings } from '@/ui/use-strings';

import { useSheetText } from './sheet-text';

interface GuestSheetProps {
  visible: boolean;
  entry: GuestEntry;
}

/** Explains the sample family before it takes the place of what the phone holds. */
export function GuestSheet({ visible, entry }: GuestSheetProps) {
  const s = useSheetText();
  const t = useStrings().guest;
  return (
    <BottomSheet
      visible={visible}
      onClose={entry.leave}
      onClosed={entry.closed}
      dismiss={{ label: t.introClose, onPress: entry.leave }}
      action={{
        label: entry.busy ? t.introBusy : t.introConfirm,
        icon: 'check',
        busy: entry.busy,
        onPress: entry.run,
      }}
    >
      <Text accessibilityRole="header" style={s.title}>
        {t.introTitle}
      </Text>
      <Text style={s.body}>{t.introBody}</Text>
      <Text accessibilityRole="button" onPress={entry.leave} style={s.link}>
        {t.introSignUp}
      </Text>
    </BottomSheet>
  );
}

interface GuestEntry extends Action<[]> {
  leave: () => void;
  closed: () => void;
}

/** `onError` is called once the sheet has closed, so that there is room for the alert. */
export function useGuestEntry(close: () => void, onError: (text: string) => void): GuestEntry {
  // Carries the error's text from the failed action to `closed`. It is a ref because nothing on
  // the screen depends on it.
  const failure = useRef('');
  const entering = useAction(async () => {
    try {
      // If the result is false, the sheet stays open and no error is shown.
      if (await enterSampleShelf()) close();
    } catch (error) {
      failure.current = errorText(error);
      close();
    }
  });
  return {
    ...entering,
    // While the entry is under way, the sheet can't be left.
    leave: () => entering.busy || close(),
    closed() {
      // The text is cleared before it is reported, so that the next closing doesn't show it again.
      const text = failure.current;
      failure.current = '';
      if (text) onError(text);
    },
  };
}
