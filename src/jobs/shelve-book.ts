import { getMyPerms } from '@/api/access';
import { orSync } from '@/api/or-sync';
import { addToShelf } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { getDb, type Sql } from '@/store/db';
import { bringHome } from '@/store/set-shelving';

import { followSet, noteChildShelfAdds } from './slots';

/**
 * Whether a scan leaves the shelf as it is: it was made to log a reading, by a user who may not
 * change the shelf.
 */
export const leavesShelf = async (isToLog: boolean): Promise<boolean> =>
  isToLog && !(await getMyPerms()).inventory;

interface Shelving {
  /** The book's id on this phone, when it differs from the service's. */
  localId?: string;
  scannedIsbn?: string | null;
  /** Set when the book was scanned or photographed to log a reading. */
  intent?: 'checkin';
  /** What has to change together with this phone's shelf. */
  together?: (tx: Sql) => Promise<void>;
}

/** Puts a catalogue book on the family's shelf. If that fails, this phone's shelf stays as it is. */
export async function shelveBook(
  bookId: string,
  { localId = bookId, scannedIsbn, intent, together }: Shelving = {},
): Promise<void> {
  const guard = scopeGuard();
  const stays = await guard(leavesShelf(intent === 'checkin'));
  if (!stays) await guard(orSync(addToShelf(bookId, { scannedIsbn })));
  const db = await guard(getDb());
  await guard(
    db.withTransaction(async (tx) => {
      if (!stays) await bringHome(localId, tx);
      await together?.(tx);
    }),
  );
  if (stays) return;
  followSet.call(localId).catch(() => undefined);
  noteChildShelfAdds.call([localId]).catch(() => undefined);
}
