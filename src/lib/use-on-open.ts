import { useEffect } from 'react';

import { useHandler } from './use-handler';

/**
 * Fills the form of a sheet when it opens, and at no other time: when data behind the sheet loads
 * again, it must not erase what the user is typing. A sheet that can turn to another subject while
 * it is open passes that subject's id for `visible`.
 */
export function useOnOpen(visible: boolean | string, reset: () => void): void {
  const fill = useHandler(reset);
  useEffect(() => {
    if (visible) fill();
  }, [visible, fill]);
}
