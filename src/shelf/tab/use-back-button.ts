/*
 * Adds a listener for the back button on focus, and removes it on blur, on unmount or when
 * `active` changes.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { BackHandler } from 'react-native';

import { useHandler } from '@/lib/use-handler';

/** Takes the phone's back button while `active` and in front. */
export function useBackButton(active: boolean, onBack: () => void): void {
  const back = useHandler(() => {
    onBack();
    // True ends the press here; otherwise, earlier listeners or the system would act on it, too.
    return true;
  });
  useFocusEffect(
    useCallback(() => {
      if (!active) return;
      const taken = BackHandler.addEventListener('hardwareBackPress', back);
      return () => taken.remove();
    }, [active, back]),
  );
}
