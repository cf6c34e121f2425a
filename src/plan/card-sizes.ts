import { useWindowDimensions } from 'react-native';

import { Space } from '@/constants/metrics';

/** The widest that the card of one day becomes. */
export const DAY_CARD_MAX = 520;
/** The width of the card of a book that could come next. */
export const CAND_W = 104;
const CAND_STEP = 118;

/**
 * How many next books to ask for: 5, or if more than 5 fit side by side, one more than fit. It is
 * never more than 12.
 */
export function candidateCountFor(windowWidth: number): number {
  const fit = Math.floor((windowWidth - 2 * Space.page + 14) / CAND_STEP);
  return Math.min(12, Math.max(5, fit > 5 ? fit + 1 : fit));
}

export const useCandidateCount = (): number => candidateCountFor(useWindowDimensions().width);
