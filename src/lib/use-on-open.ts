import { useEffect } from 'react';

import { useHandler } from './use-handler';

/**
 * Fills the form of a sheet when it opens, and at no other time: what loads again behind it must
 * not erase what is being typed.
 */
export function useOnOpen(visible: boolean, reset: () => void): void {
  const fill = useHandler(reset);
  useEffect(() => {
    if (visible) fill();
  }, [visible, fill]);
}
