import { type ScrollViewProps } from 'react-native';

import { type ScrollDrag } from './scroll-drag';

export type { ScrollDrag } from './scroll-drag';

/** The browser tells of touches and wheels only. */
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
