import { type View } from 'react-native';

/** Hidden from readers, a page in a browser would still take the focus, and scroll to it. */
export const outOfReach = (isOut: boolean) => ({
  'aria-hidden': isOut,
  pointerEvents: isOut ? ('none' as const) : ('box-none' as const),
  ref: (view: View | null) => {
    if (view) (view as unknown as HTMLElement).inert = isOut;
  },
});
