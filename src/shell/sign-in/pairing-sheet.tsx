import { useState } from 'react';
import { Keyboard } from 'react-native';

import { errorText } from '@/api/errors';
import { fetchMe, pairChildDevice } from '@/api/session';
import { finishChildReady, markChildReady } from '@/lib/onboarding';
import { useAction } from '@/lib/use-action';
import { BottomSheet } from '@/ui/bottom-sheet';
import { PairCodeInput } from '@/ui/pair-code-input';
import { Text } from '@/ui/text';
import { useStrings } from '@/ui/use-strings';

import { useSheetText } from './sheet-text';

const DIGITS = 6;

/** Makes this phone a child's own, with the code that a parent's phone shows. */
export function PairingSheet({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const s = useSheetText();
  const t = useStrings().loginPage;
  const [code, setCode] = useState('');
  const [error, setError] = useState('');
  const [wasVisible, setWasVisible] = useState(visible);
  if (wasVisible !== visible) {
    setWasVisible(visible);
    if (visible) {
      setCode('');
      setError('');
    }
  }

  const pairing = useAction(async (_, digits: string) => {
    if (digits.length !== DIGITS) return;
    setError('');
    // Set before the token is there: it decides where the app goes then.
    markChildReady();
    try {
      const paired = await pairChildDevice(digits);
      if (paired) void fetchMe().catch(() => undefined);
      else finishChildReady();
      onClose();
    } catch (failure) {
      finishChildReady();
      setError(errorText(failure));
    }
  });

  const type = (next: string) => {
    setCode(next);
    setError('');
    if (next.length < DIGITS || next === code) return;
    Keyboard.dismiss();
    pairing.run(next);
  };

  return (
    <BottomSheet
      visible={visible}
      onClose={() => pairing.busy || onClose()}
      avoidKeyboard
      takesFocus
      closeX
      action={{
        label: pairing.busy ? t.pairBusy : t.pairConfirm,
        icon: 'check',
        busy: pairing.busy,
        disabled: code.length < DIGITS,
        onPress: () => pairing.run(code),
      }}
    >
      <Text accessibilityRole="header" style={s.title}>
        {t.pairTitle}
      </Text>
      <Text style={[s.body, s.apart]}>{t.pairBody}</Text>
      <PairCodeInput label={t.fieldCode} code={code} onChange={type} autoFocus />
      {!!error && (
        <Text accessibilityRole="alert" style={s.error}>
          {error}
        </Text>
      )}
    </BottomSheet>
  );
}
