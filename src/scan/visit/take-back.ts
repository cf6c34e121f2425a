import { afterShelfRowLands } from '@/jobs/after-shelf-row';
import { isUnidentified } from '@/lib/book-title';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import {
  NOT_HERE,
  putShelfRowsBack,
  type Shelf,
  shelfRowsOf,
  wholeShelf,
} from '@/store/shelf-undo';
import { sync } from '@/sync';

import { type Visit } from './visit';

/**
 * Notes how books stand before a scan may change that, so that it can be taken back. For a set, its
 * books are noted too.
 */
export async function noteBefore(visit: Visit, ids: string[]): Promise<void> {
  for (const id of ids) visit.before.delete(id);
  for (const [id, row] of await shelfRowsOf(ids)) visit.before.set(id, row);
}

/**
 * Notes how all books stand that a barcode may mean. If this phone knows none of them by name, the
 * barcode may turn out to be any book's: then the whole shelf is returned, for `noteNewcomer`.
 */
export async function noteScanBefore(visit: Visit, isbn: string): Promise<Shelf | null> {
  const books = await findBooksByScannedIsbn(isbn);
  await noteBefore(
    visit,
    books.map(({ id }) => id),
  );
  return books.every(isUnidentified) ? wholeShelf() : null;
}

export function noteNewcomer(visit: Visit, bookId: string, shelf: Shelf | null): void {
  visit.newcomer = shelf && { bookId, shelf };
}

/**
 * How the shelf stood before the scan. The scanned book may have taken the place of a book that the
 * family had only by its title. Then the former state of the titled book is returned for the scanned
 * one. The titled book is found by `created_at`, which both have in common.
 */
async function shelfBefore({ before, newcomer }: Visit, id: string): Promise<Shelf> {
  if (newcomer?.bookId !== id) return before;
  const { shelf } = newcomer;
  const now = await wholeShelf();
  const came = now.get(id)?.created_at;
  const former = [...shelf].find(([other, row]) => row.created_at === came && !now.has(other));
  return came && former && !shelf.has(id) ? new Map([...shelf, [id, former[1]]]) : shelf;
}

/** Undoes a scan that has found the wrong book, which then stands, or is away, as before. */
export async function takeScanBack(visit: Visit, bookId: string, wasNew: boolean): Promise<void> {
  const id = visit.idNow(bookId);
  const shelf = await shelfBefore(visit, id);
  const before = shelf.get(id) ?? (wasNew ? NOT_HERE : null);
  if (!before) return;
  if (!(await putShelfRowsBack(id, shelf, wasNew))) takeBackLater(visit, id);
  // A book that is back at its first place doesn't count as moved. If it stands elsewhere, an
  // earlier scan of this visit has rightly moved it there.
  const moved = new Map(visit.get().moved);
  if (moved.get(id) === before.location_id) moved.delete(id);
  visit.put({ moved });
}

/**
 * The service has put the book on the shelf, and its row is still on the way here: it is taken back
 * once the row arrives. If the book is scanned again before that, it stays.
 */
function takeBackLater(visit: Visit, id: string): void {
  const before = new Map(visit.before);
  visit.before.set(id, NOT_HERE);
  void afterShelfRowLands(id, async () => {
    if (visit.before.get(id) !== NOT_HERE) return;
    await putShelfRowsBack(id, before, true);
    void sync();
  });
}
