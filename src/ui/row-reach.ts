import { useColumn } from './use-column';

/**
 * How far a row that scrolls sideways runs on beyond the content of its column, on each side: to
 * the window's edges.
 */
export const useRowReach = (column?: { maxWidth: number }): number => useColumn(column).margin;
