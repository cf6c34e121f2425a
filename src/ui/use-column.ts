import { useWindowDimensions } from 'react-native';

import { Column, Space } from '@/constants/metrics';
import { useNotch } from '@/platform/notch';

/**
 * How wide a column is with its padding, and how far the window reaches on each side beyond the
 * column (`beside`) and beyond the content in it (`margin`). Whatever lays out content by the room
 * that there is asks this instead of measuring the window.
 */
export function useColumn({ maxWidth }: { maxWidth: number } = Column) {
  const { width: window } = useWindowDimensions();
  const notch = useNotch();
  // `Column` is so narrow that it ends before the notch anyway.
  const room = maxWidth > Column.maxWidth ? window - 2 * notch : window;
  const width = Math.min(room, maxWidth);
  const beside = (window - width) / 2;
  return { width, beside, margin: Space.page + beside };
}
