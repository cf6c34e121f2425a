import { type ListSummary } from '@/store/book-lists';
import { type ListItemState } from '@/store/list-items';

/** In the order in which they are shown. */
export const ITEM_STATES = ['done', 'reading', 'have', 'missing'] as const;

/** How many books of a list are in each state. */
export type ListCounts = Record<ListItemState | 'total', number>;

export function countStates(items: readonly { state: string }[]): ListCounts {
  const counts: ListCounts = { done: 0, reading: 0, have: 0, missing: 0, total: items.length };
  for (const { state } of items) {
    counts[ITEM_STATES.find((known) => known === state) ?? 'missing'] += 1;
  }
  return counts;
}

type AgeBand = Pick<ListSummary, 'age_min_months' | 'age_max_months'>;

export const listFitsMonths = (
  { age_min_months: from, age_max_months: to }: AgeBand,
  months: number | null,
): boolean => months !== null && from !== null && to !== null && from <= months && months <= to;

/** Whether the list is for older children. */
export const listTooOld = ({ age_min_months: from }: AgeBand, months: number | null): boolean =>
  months !== null && from !== null && months < from;
