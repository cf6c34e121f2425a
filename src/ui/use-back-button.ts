import { useFocusEffect } from 'expo-router';
import { NavigationContext } from 'expo-router/react-navigation';
import { use, useCallback } from 'react';

import { useHandler } from '@/lib/use-handler';
import { onBack } from '@/platform/back';

/**
 * Calls `act` instead of going back, while `active` is true and the page is in front. On iPhones,
 * which have no back button, the page can't be swiped away meanwhile.
 */
export function useBackButton(active: boolean, act: () => void): void {
  const navigation = use(NavigationContext);
  const back = useHandler(() => {
    act();
    return true;
  });
  useFocusEffect(
    useCallback(() => {
      if (!active) return;
      const swipes = (gestureEnabled: boolean) => navigation?.setOptions({ gestureEnabled });
      swipes(false);
      const leave = onBack(back);
      return () => {
        leave();
        swipes(true);
      };
    }, [active, back, navigation]),
  );
}
