import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';

import { useHandler } from '@/lib/use-handler';
import { onBack } from '@/platform/back';

/** Takes the way back while `active` and in front. */
export function useBackButton(active: boolean, act: () => void): void {
  const back = useHandler(() => {
    act();
    return true;
  });
  useFocusEffect(useCallback(() => (active ? onBack(back) : undefined), [active, back]));
}
