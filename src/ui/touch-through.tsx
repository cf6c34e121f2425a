import { type ComponentProps } from 'react';
import Animated from 'react-native-reanimated';

import { useOutOfReach } from '@/platform/out-of-reach';

interface TouchThroughProps extends Omit<ComponentProps<typeof Animated.View>, 'pointerEvents'> {
  /** Nothing in the layer can be reached, for example while it fades away. */
  off?: boolean;
}

/** A layer over a page: touches that meet none of its children go to what lies below it. */
export const TouchThrough = ({ off = false, ...view }: TouchThroughProps) => (
  <Animated.View {...useOutOfReach(off)} {...view} />
);
