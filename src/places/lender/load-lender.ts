import { listAwayBooks } from '@/store/away';
import { getLocation } from '@/store/book-places';
import { listBorrowedFrom } from '@/store/lenders';
import { countBooksAtLocation } from '@/store/locations';
import { getReadStatsFor } from '@/store/reading-stats';

import { countEntries, returnedTo, withoutVolumes } from './trips';

/** What is known of a lender, or of returns that nobody noted one for; sets count by their books. */
export async function loadLender(id: string | null) {
  const all = returnedTo(await listAwayBooks(), id);
  const returned = withoutVolumes(all);
  const [place, borrowed, atHome, reads] = await Promise.all([
    id ? getLocation(id) : null,
    id ? listBorrowedFrom(id) : [],
    id ? countBooksAtLocation(id) : 0,
    getReadStatsFor(returned.map((book) => book.id)),
  ]);
  const name = place?.name || all[0]?.lender_name || '';
  return {
    name,
    returned,
    returnedCount: countEntries(all),
    borrowed,
    borrowedCount: atHome || borrowed.length,
    reads,
    missing: !!id && !place && all.length === 0,
  };
}
