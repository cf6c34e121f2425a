import { orSync } from '@/api/or-sync';
import { addToShelf } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { getDb, type Sql } from '@/store/db';
import { bringHome } from '@/store/set-shelving';

import { followSet, noteChildShelfAdds } from './slots';

interface Shelving {
  /** The id under which the book is found on this phone, when it is another one. */
  localId?: string;
  scannedIsbn?: string | null;
  /** What has to change together with this phone's shelf. */
  together?: (tx: Sql) => Promise<void>;
}

/** Puts a catalogue book on the family's shelf. When the service fails, nothing has changed here. */
export async function shelveBook(
  bookId: string,
  { localId = bookId, scannedIsbn, together }: Shelving = {},
): Promise<void> {
  const guard = scopeGuard();
  await guard(orSync(addToShelf(bookId, { scannedIsbn })));
  const db = await guard(getDb());
  await guard(
    db.withTransaction(async (tx) => {
      await bringHome(localId, tx);
      await together?.(tx);
    }),
  );
  followSet.call(localId).catch(() => undefined);
  noteChildShelfAdds.call([localId]).catch(() => undefined);
}
