import { SET_NONE } from '@/lib/shelf-fold';

import { getBook } from '../../service/books/catalogue';
import { setsWith } from '../../service/books/set-parts';
import { shelfRow } from '../../service/books/shelf';
import { type Db } from '../../service/core/database';
import { type Row } from '../../service/core/rows';

/** What a family's row was at a certain revision. */
const WAS = `SELECT deleted, data ->> 'set_id' AS setId, data ->> 'away_reason' AS reason,
    data ->> 'away_at' AS at
  FROM row_versions WHERE family_id = ? AND tab = ? AND id = ? AND rev <= ? AND sent_as IS NULL
  ORDER BY rev DESC LIMIT 1`;

/**
 * Whether the service has put a volume back into its set by itself, because a phone had scanned
 * the set offline. It does so with volumes that stood alone, that were returned, or that had left
 * together with the set.
 */
export function comesAlong(db: Db, row: Row, sentBooks: Set<unknown>, since: number): boolean {
  if (row.tab !== 'family_books' || sentBooks.has(row.book_id)) return false;
  const was = ({ family_id, tab, id }: Row) =>
    db.get<Record<'deleted' | 'setId' | 'reason' | 'at', unknown>>(WAS, family_id, tab, id, since);
  const before = was(row);
  return setsWith(getBook(db, row.book_id!)!)
    .filter((set) => sentBooks.has(set))
    .some((set) => {
      if (!before?.deleted) return before?.setId === SET_NONE;
      return (
        before.reason === 'returned' || before.at === was(shelfRow(db, row.family_id, set)!)?.at
      );
    });
}
