import { type Ref } from 'react';
import { type View } from 'react-native';

interface Reach {
  'aria-hidden': boolean;
  importantForAccessibility: 'auto' | 'no-hide-descendants';
  pointerEvents: 'none' | 'box-none';
  ref?: Ref<View>;
}

/**
 * Properties for a layer that is still drawn while another one lies over it. While `isOut`, neither
 * touches nor screen readers reach it.
 */
export const useOutOfReach = (isOut: boolean, _beginsKeys = false): Reach => ({
  'aria-hidden': isOut,
  importantForAccessibility: isOut ? 'no-hide-descendants' : 'auto',
  pointerEvents: isOut ? 'none' : 'box-none',
});
