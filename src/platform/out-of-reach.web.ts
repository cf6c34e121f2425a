import { useLayoutEffect, useRef } from 'react';
import { type View } from 'react-native';

import { beginKeys } from './own-focus.web';

/**
 * Hidden from readers, a page in a browser would still take the focus, and scroll to it. Where it
 * `beginsKeys`, they go on in what has come within reach.
 */
export function useOutOfReach(isOut: boolean, beginsKeys = false) {
  const view = useRef<View>(null);
  const wasOut = useRef(isOut);
  // At each drawing: the view may be there later than its owner.
  useLayoutEffect(() => {
    const element = view.current as HTMLElement | null;
    if (!element) return;
    element.inert = isOut;
    if (beginsKeys && wasOut.current && !isOut) beginKeys(element);
    wasOut.current = isOut;
  });
  return {
    'aria-hidden': isOut,
    pointerEvents: isOut ? ('none' as const) : ('box-none' as const),
    ref: view,
  };
}
