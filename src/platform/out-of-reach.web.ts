import { useLayoutEffect, useRef } from 'react';
import { type View } from 'react-native';

import { beginKeys } from './own-focus.web';

/**
 * In a browser, a page that is only hidden from screen readers could still get the keyboard's
 * focus, and the browser would scroll to it. So the page also becomes `inert`.
 *
 * With `beginsKeys`, the page takes the focus when it is within reach again, if the user works with
 * the keyboard.
 */
export function useOutOfReach(isOut: boolean, beginsKeys = false) {
  const view = useRef<View>(null);
  const wasOut = useRef(isOut);
  // Runs after every render: the view may appear later than the component that uses this hook.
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
