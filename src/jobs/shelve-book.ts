import { getMyPerms } from '@/api/access';
import { orSync } from '@/api/or-sync';
import { addToShelf } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { getDb, type Sql } from '@/store/db';
import { bringHome } from '@/store/set-shelving';

import { followSet, noteChildShelfAdds } from './slots';

/** Who may only log readings leaves the shelf as it is. */
export const leavesShelf = async (isToLog: boolean): Promise<boolean> =>
  isToLog && !(await getMyPerms()).inventory;

interface Shelving {
  /** The id under which the book is found on this phone, when it is another one. */
  localId?: string;
  scannedIsbn?: string | null;
  /** What it was scanned or photographed for. */
  intent?: 'checkin';
  /** What has to change together with this phone's shelf. */
  together?: (tx: Sql) => Promise<void>;
}

/** Puts a catalogue book on the family's shelf. When the service fails, nothing has changed here. */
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
