import { type Ref } from 'react';
import { type View } from 'react-native';

interface Reach {
  'aria-hidden': boolean;
  importantForAccessibility: 'auto' | 'no-hide-descendants';
  pointerEvents: 'none' | 'box-none';
  ref?: Ref<View>;
}

/** For a layer that is drawn but not there for anybody: no touch, no focus, no word of it. */
export const useOutOfReach = (isOut: boolean, _beginsKeys = false): Reach => ({
  'aria-hidden': isOut,
  importantForAccessibility: isOut ? 'no-hide-descendants' : 'auto',
  pointerEvents: isOut ? 'none' : 'box-none',
});
