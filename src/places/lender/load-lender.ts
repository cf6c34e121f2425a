import { listAwayBooks } from '@/store/away';
import { getLocation } from '@/store/book-places';
import { listBorrowedFrom } from '@/store/lenders';
import { countBooksAtLocation } from '@/store/locations';
import { getReadStatsFor } from '@/store/reading-stats';

import { countEntries, returnedTo, withoutVolumes } from './trips';

/**
 * Loads a lender's books, or with null the returned books that have no lender. The counts are of
 * single books: instead of a set, its volumes are counted.
 */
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
