import { useWindowDimensions } from 'react-native';

import { Column, Space } from '@/constants/metrics';

/**
 * How wide a column is with its padding, and how far the window reaches on each side beyond the
 * column (`beside`) and beyond the content in it (`margin`). Whatever lays out content by the room
 * that there is asks this instead of measuring the window.
 */
export function useColumn({ maxWidth }: { maxWidth: number } = Column) {
  const { width: window } = useWindowDimensions();
  const width = Math.min(window, maxWidth);
  const beside = (window - width) / 2;
  return { width, beside, margin: Space.page + beside };
}
