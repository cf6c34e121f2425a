import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

import { useHandler } from '@/lib/use-handler';

/** Loads a page anew whenever the user comes back to it; the first time it loads by itself. */
export function useReloadOnReturn(reload: () => void): void {
  const look = useHandler(reload);
  const seen = useRef(false);
  useFocusEffect(
    useCallback(() => {
      if (seen.current) look();
      seen.current = true;
    }, [look]),
  );
}
