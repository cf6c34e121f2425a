import { useWindowDimensions } from 'react-native';

import { Space } from '@/constants/metrics';

/** The widest that the card of one day becomes. */
export const DAY_CARD_MAX = 520;
/** The card of a book that could come next. */
export const CAND_W = 104;
const CAND_STEP = 118;

/** How many next books are asked for: a screenful, and one more where several fit. */
export function candidateCountFor(windowWidth: number): number {
  const fit = Math.floor((windowWidth - 2 * Space.page + 14) / CAND_STEP);
  return Math.min(12, Math.max(5, fit > 5 ? fit + 1 : fit));
}

export const useCandidateCount = (): number => candidateCountFor(useWindowDimensions().width);
