import { type ScrollViewProps } from 'react-native';

export interface ScrollDrag {
  begin: () => void;
  end: () => void;
}

/** For a scroll view: tells when a finger takes it and lets it go. */
export const scrollDrag = ({ begin, end }: ScrollDrag): ScrollViewProps => ({
  onScrollBeginDrag: begin,
  onScrollEndDrag: end,
});
