import { getDb } from '@/store/db';
import { moveScanRecords } from '@/store/move-records';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { putShelfRowBack, shelfRowsOf } from '@/store/shelf-undo';

import { type Visit } from './visit';

/** Notes how books stand now, before this visit changes that. */
export async function noteBefore(visit: Visit, ids: string[]): Promise<void> {
  const rows = await shelfRowsOf(ids);
  for (const id of ids) if (!visit.before.has(id)) visit.before.set(id, rows.get(id) ?? null);
}

/** The same for all that a barcode may mean. */
export const noteScanBefore = async (visit: Visit, isbn: string): Promise<void> =>
  noteBefore(
    visit,
    (await findBooksByScannedIsbn(isbn)).map(({ id }) => id),
  );

/** It was another book: this one stands, or is away, as it was before this visit. */
export async function takeScanBack(visit: Visit, bookId: string, wasNew: boolean): Promise<void> {
  const id = visit.idNow(bookId);
  const before = [...visit.before].find(([noted]) => visit.idNow(noted) === id)?.[1];
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    if (before) await putShelfRowBack(id, before, tx);
    else if (wasNew) await moveScanRecords(id, id, [], true, tx);
  });
  const moved = new Map(visit.get().moved);
  if (moved.delete(id)) visit.put({ moved });
}
