import { useState } from 'react';
import { Keyboard } from 'react-native';

import { errorText } from '@/api/errors';
import { fetchMe, pairChildDevice } from '@/api/session';
import { finishChildReady, markChildReady } from '@/lib/onboarding';
import { useAction } from '@/lib/use-action';

export const CODE_DIGITS = 6;

/** Makes this phone a child's own, as soon as the code of a parent's phone is typed. */
export function usePairing(onDone?: () => void) {
  const [code, setCode] = useState('');
  const [error, setError] = useState('');
  const pairing = useAction(async (_, digits: string) => {
    if (digits.length !== CODE_DIGITS) return;
    setError('');
    // Marked before the token is stored: as soon as there is a token, the app leaves this page, and
    // the mark decides which one comes next.
    markChildReady();
    try {
      const paired = await pairChildDevice(digits);
      if (paired) void fetchMe().catch(() => undefined);
      else finishChildReady();
      onDone?.();
    } catch (failure) {
      finishChildReady();
      setError(errorText(failure));
    }
  });
  return {
    code,
    error,
    busy: pairing.busy,
    pair: () => pairing.run(code),
    reset() {
      setCode('');
      setError('');
    },
    type(next: string) {
      setCode(next);
      setError('');
      if (next.length < CODE_DIGITS || next === code) return;
      Keyboard.dismiss();
      pairing.run(next);
    },
  };
}
