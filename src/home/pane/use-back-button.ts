import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';

import { useHandler } from '@/lib/use-handler';
import { onBack } from '@/platform/back';

/** Calls `act` instead of going back, while `active` is true and the page is in front. */
export function useBackButton(active: boolean, act: () => void): void {
  const back = useHandler(() => {
    act();
    return true;
  });
  useFocusEffect(useCallback(() => (active ? onBack(back) : undefined), [active, back]));
}
