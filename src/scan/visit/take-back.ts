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

/** Notes how books, and what belongs to them, stand right before a scan may change that. */
export async function noteBefore(visit: Visit, ids: string[]): Promise<void> {
  for (const id of ids) visit.before.delete(id);
  for (const [id, row] of await shelfRowsOf(ids)) visit.before.set(id, row);
}

/**
 * The same for all that a barcode may mean. One that nobody knows here may turn out to be any book: then the
 * whole shelf comes back, for `noteNewcomer`.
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

/** What stood there by its title alone gives way to the scanned book, which has come when that one had. */
async function shelfBefore({ before, newcomer }: Visit, id: string): Promise<Shelf> {
  if (newcomer?.bookId !== id) return before;
  const { shelf } = newcomer;
  const now = await wholeShelf();
  const came = now.get(id)?.created_at;
  const former = [...shelf].find(([other, row]) => row.created_at === came && !now.has(other));
  return came && former && !shelf.has(id) ? new Map([...shelf, [id, former[1]]]) : shelf;
}

/** It was another book: this one stands, or is away, as it was before it was scanned just now. */
export async function takeScanBack(visit: Visit, bookId: string, wasNew: boolean): Promise<void> {
  const id = visit.idNow(bookId);
  const shelf = await shelfBefore(visit, id);
  const before = shelf.get(id) ?? (wasNew ? NOT_HERE : null);
  if (!before) return;
  if (!(await putShelfRowsBack(id, shelf, wasNew))) takeBackLater(visit, id);
  // Unless it is back where it stood at first, an earlier scan has moved it, and rightly.
  const moved = new Map(visit.get().moved);
  if (moved.get(id) === before.location_id) moved.delete(id);
  visit.put({ moved });
}

/** The service has shelved it, and its row is still on its way. Another scan of it counts again. */
function takeBackLater(visit: Visit, id: string): void {
  const before = new Map(visit.before);
  visit.before.set(id, NOT_HERE);
  void afterShelfRowLands(id, async () => {
    if (visit.before.get(id) !== NOT_HERE) return;
    await putShelfRowsBack(id, before, true);
    void sync();
  });
}
