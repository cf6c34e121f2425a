import { afterShelfRowLands } from '@/jobs/after-shelf-row';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { NOT_HERE, putShelfRowsBack, shelfRowsOf } from '@/store/shelf-undo';
import { sync } from '@/sync';

import { type Visit } from './visit';

/** Notes how books, and what belongs to them, stand right before a scan may change that. */
export async function noteBefore(visit: Visit, ids: string[]): Promise<void> {
  for (const id of ids) visit.before.delete(id);
  for (const [id, row] of await shelfRowsOf(ids)) visit.before.set(id, row);
}

/** The same for all that a barcode may mean. */
export const noteScanBefore = async (visit: Visit, isbn: string): Promise<void> =>
  noteBefore(
    visit,
    (await findBooksByScannedIsbn(isbn)).map(({ id }) => id),
  );

/** It was another book: this one stands, or is away, as it was before it was scanned just now. */
export async function takeScanBack(visit: Visit, bookId: string, wasNew: boolean): Promise<void> {
  const id = visit.idNow(bookId);
  const before = visit.before.get(id) ?? (wasNew ? NOT_HERE : null);
  if (!before) return;
  if (!(await putShelfRowsBack(id, visit.before, wasNew))) takeBackLater(visit, id);
  // Unless it is back where it stood at first, an earlier scan has moved it, and rightly.
  const moved = new Map(visit.get().moved);
  if (moved.get(id) === before.location_id) moved.delete(id);
  visit.put({ moved });
}

/** The service has shelved it, and its row is still on its way. Another scan of it counts again. */
function takeBackLater(visit: Visit, id: string): void {
  const before = new Map(visit.before);
  visit.before.set(id, NOT_HERE);
  afterShelfRowLands(id, async () => {
    if (visit.before.get(id) !== NOT_HERE) return;
    await putShelfRowsBack(id, before, true);
    void sync();
  });
}
