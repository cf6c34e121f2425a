import { localDateTime } from '@/lib/day';
import { scopeGuard } from '@/lib/scope';
import { type CatalogueBook, saveSharedBook } from '@/store/catalogue';
import { type Sql } from '@/store/db';
import { listWrittenSince, moveScanRecords } from '@/store/move-records';
import { fileInBatch } from '@/store/set-places';
import { bookIdNow, sync } from '@/sync';

import { logPromised } from './log-owed-readings';
import { moveOwedReadings } from './owed-readings';
import { type PickDraft, removeScanDraft } from './scan-drafts';
import { shelveBook } from './shelve-book';

/** What has come of the user's yes to a draft. */
export interface DraftAcceptResult {
  /** The promised reading was logged just now… */
  logged: boolean;
  /** …under this id. */
  logId: string | null;
  bookId: string;
}

export const acceptResult = (bookId: string, logId: string | null = null): DraftAcceptResult => ({
  logged: logId !== null,
  logId,
  bookId,
});

/**
 * The user has said which of several books with the same barcode was scanned. What the scan wrote
 * for a wrong book moves to the right one. If the right book can't be shelved, nothing moves.
 */
export async function settlePickDraft(
  draft: PickDraft,
  chosenId: string,
  chosenRecord?: CatalogueBook | null,
  staysAway = false,
): Promise<DraftAcceptResult> {
  const guard = scopeGuard();
  const { bookId: holderId, isbn: scannedIsbn, pick, intent } = draft;
  const bookId = chosenRecord ? await guard(saveSharedBook(chosenRecord)) : chosenId;
  const to = { localId: bookId, scannedIsbn, intent };
  if (!pick.written && !staysAway) {
    await shelveBook(chosenId, to);
    await guard(fileInBatch(bookIdNow(bookId), pick.places ?? []));
  } else if (chosenId !== holderId) {
    const { logIds, notedIds = [], shelfWasNew } = pick;
    const together = async (tx: Sql) => {
      // If the wrong book came home with this scan, all that was read and noted under it since is
      // about the right one.
      const asked = localDateTime(new Date(draft.at));
      const later = shelfWasNew ? await listWrittenSince(holderId, asked, tx) : [];
      await moveScanRecords(holderId, bookId, [...logIds, ...notedIds, ...later], shelfWasNew, tx);
    };
    await shelveBook(chosenId, { ...to, together });
  }
  await guard(moveOwedReadings(holderId, bookId));
  const logId = pick.written ? null : await guard(logPromised(draft, bookId));
  await removeScanDraft(draft.id);
  void sync();
  return acceptResult(bookId, logId);
}
