import { useLayoutEffect, useRef } from 'react';
import { type View } from 'react-native';

/** Hidden from readers, a page in a browser would still take the focus, and scroll to it. */
export function useOutOfReach(isOut: boolean) {
  const view = useRef<View>(null);
  // At each drawing: the view may be there later than its owner.
  useLayoutEffect(() => {
    const element = view.current as HTMLElement | null;
    if (element) element.inert = isOut;
  });
  return {
    'aria-hidden': isOut,
    pointerEvents: isOut ? ('none' as const) : ('box-none' as const),
    ref: view,
  };
}
