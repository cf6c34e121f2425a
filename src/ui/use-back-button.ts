import { useFocusEffect } from 'expo-router';
import { NavigationContext } from 'expo-router/react-navigation';
import { use, useCallback } from 'react';

import { useHandler } from '@/lib/use-handler';
import { onBack } from '@/platform/back';
import { HAS_BACK_SWIPE } from '@/platform/stack-events';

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
      // The first page can't be swiped away, and new options would have the tabs drawn anew.
      const swiped = HAS_BACK_SWIPE && navigation?.canGoBack() ? navigation : null;
      swiped?.setOptions({ gestureEnabled: false });
      const leave = onBack(back);
      return () => {
        leave();
        swiped?.setOptions({ gestureEnabled: true });
      };
    }, [active, back, navigation]),
  );
}
