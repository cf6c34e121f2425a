import { useWindowDimensions } from 'react-native';

import { Column } from '@/constants/metrics';

/**
 * How wide a column is with its margins, and how far the window reaches beyond it on each side.
 * Whatever lays out content by the room that there is asks this instead of measuring the window.
 */
export function useColumn({ maxWidth }: { maxWidth: number } = Column) {
  const { width: window } = useWindowDimensions();
  const width = Math.min(window, maxWidth);
  return { width, beside: (window - width) / 2 };
}
