import { type ScrollViewProps } from 'react-native';

export interface ScrollDrag {
  begin: () => void;
  end: () => void;
}

/** Calls `begin` when a finger starts to drag the scroll view, and `end` when it lets go. */
export const scrollDrag = ({ begin, end }: ScrollDrag): ScrollViewProps => ({
  onScrollBeginDrag: begin,
  onScrollEndDrag: end,
});
