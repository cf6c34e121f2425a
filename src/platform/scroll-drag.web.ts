import { type ScrollViewProps } from 'react-native';

import { type ScrollDrag } from './scroll-drag';

export type { ScrollDrag } from './scroll-drag';

/**
 * Browsers don't report when a scroll view is dragged, only touches and turns of the mouse wheel.
 */
export const scrollDrag = ({ begin, end }: ScrollDrag): ScrollViewProps => {
  const handlers = {
    onTouchStart: begin,
    onTouchEnd: end,
    onTouchCancel: end,
    onWheel: () => {
      begin();
      end();
    },
  };
  return handlers;
};
