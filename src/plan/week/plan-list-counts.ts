import { type PlanDay } from '@/store/plan-days';

/** How many books the week takes from each followed list. */
export function planListCounts(days: PlanDay[]): Map<string, number> {
  const books = new Map<string, Set<string>>();
  for (const { book_id, why } of days.flatMap((day) => day.books)) {
    if (why?.code !== 'list' || !why.list_id) continue;
    books.set(why.list_id, (books.get(why.list_id) ?? new Set()).add(book_id));
  }
  return new Map([...books].map(([list, ids]) => [list, ids.size]));
}
