/*
 * Turns the window's width into a number of columns for a grid of covers.
 */
import { useWindowDimensions } from 'react-native';

import { Space } from '@/constants/metrics';

const COLUMN = 126;

/** How many covers stand side by side. */
export function gridColsFor(windowWidth: number): number {
  const columns = Math.floor((windowWidth - 2 * Space.page + 14) / COLUMN);
  // A width with room for 2 columns still gives 3, and one with room for 11 gives 8.
  return Math.min(8, Math.max(3, columns));
}

export const useGridCols = (): number => gridColsFor(useWindowDimensions().width);
