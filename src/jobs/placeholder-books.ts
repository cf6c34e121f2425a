import { isDefinitiveMiss, isFinal } from '@/api/errors';
import { claimScannedVolume, retirePlaceholderInto } from '@/api/scanning';
import { isUnidentified } from '@/lib/book-title';
import { currentScopeEpoch, scopeGuard } from '@/lib/scope';
import { getBook } from '@/store/books';
import { getDb } from '@/store/db';
import {
  listReadingLogIdsForBook,
  moveBarcode,
  moveBookNotesAndVocab,
  moveBookRefs,
  moveScanRecords,
} from '@/store/move-records';
import { deleteScanShot } from '@/store/scan-shots';
import { allIdsOf, bookIdIn, bookIdNow, sync, syncFresh } from '@/sync';

import { unwatchTitle } from './identify-watch';
import { jobStore, storedRecords } from './job-store';
import { onSynced } from './on-synced';
import { moveOwedReadings } from './owed-readings';
import { onBooksRenamed } from './renamed-books';
import { dropScanDraftsForBook } from './scan-drafts';

/* A placeholder stands for a scanned barcode until somebody knows the book. */

async function forgetScan(placeholderId: string): Promise<void> {
  await unwatchTitle({ bookId: placeholderId });
  await dropScanDraftsForBook(placeholderId);
  await deleteScanShot(placeholderId).catch(() => undefined);
}

/** The placeholder turns out to be this volume of a set. Null when the service hasn't agreed. */
export async function claimVolumeForPlaceholder(
  placeholderId: string,
  volumeId: string,
): Promise<{ queued: boolean } | null> {
  const guard = scopeGuard();
  await guard(syncFresh().catch(() => null));
  const answer = await guard(
    claimScannedVolume(placeholderId, volumeId).then(
      (claimed) => ({ queued: claimed?.queued === true }),
      () => null,
    ),
  );
  if (!answer) return null;
  await guard(syncFresh().catch(() => null));
  const placeholder = bookIdNow(placeholderId);
  await forgetScan(placeholder);
  await moveOwedReadings(placeholder, volumeId);
  return answer;
}

interface Retirement {
  from: string;
  to: string;
}

/**
 * Placeholders (`from`) and the books that take their place (`to`), kept while the service has yet
 * to hear of that, or while this phone couldn't move the records. Both are tried again after a
 * later sync.
 */
const delayed = jobStore<Retirement>({
  key: 'placeholder_retirements',
  read: (stored) =>
    storedRecords(stored).flatMap(({ from, to }) =>
      typeof from === 'string' && typeof to === 'string' ? { from, to } : [],
    ),
  isLoss: () => true,
});

/** Moves all that the family has recorded, or nothing: what stayed with the placeholder would be lost. */
async function moveEverything(retirement: Retirement): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    const from = await bookIdIn(tx, retirement.from);
    const to = await bookIdIn(tx, retirement.to);
    if (from === to) return;
    await moveScanRecords(from, to, await listReadingLogIdsForBook(from, tx), true, tx);
    await moveBookNotesAndVocab(from, to, tx);
    await moveBookRefs(from, to, tx);
    await moveBarcode(from, to, tx);
  });
}

/**
 * Whether the placeholder has already become a book with a name, for instance on another phone.
 * That book keeps the placeholder's records, unless the service agrees that they are moved.
 */
async function isAnother(bookId: string): Promise<boolean> {
  const book = allIdsOf(bookId).length > 1 ? await getBook(bookId).catch(() => null) : null;
  return book !== null && !isUnidentified(book);
}

/** Gives the real book all that the family has written down for its placeholder. */
export async function retirePlaceholderBook(placeholderId: string, realId: string): Promise<void> {
  const epoch = currentScopeEpoch();
  await forgetScan(bookIdNow(placeholderId));
  if (placeholderId === realId) return;
  await moveOwedReadings(bookIdNow(placeholderId), bookIdNow(realId));
  const answer = await retirePlaceholderInto(placeholderId, realId).then(
    () => 'told',
    // “Not found” may only mean that a book of this phone hasn't reached the service yet.
    (error) => (isFinal(error) && !isDefinitiveMiss(error) ? 'refused' : 'unheard'),
  );
  if (epoch !== currentScopeEpoch()) return;

  // A sync may have given a placeholder that was made offline its final id just now.
  const retirement = { from: bookIdNow(placeholderId), to: bookIdNow(realId) };
  if (retirement.from === retirement.to) return;
  const isKnown = answer !== 'told' && (await isAnother(retirement.from));
  if (isKnown && answer === 'refused') return;
  // If the placeholder has become a named book, only the service can tell whether its records may
  // be moved: it is asked again later.
  const isMoved =
    !isKnown &&
    (await moveEverything(retirement).then(
      () => true,
      (error) => {
        console.warn('[placeholder]', error);
        return false;
      },
    ));
  if (epoch !== currentScopeEpoch()) return;
  if (answer === 'unheard' || !isMoved) await delayed.change((all) => [...all, retirement]);
  void sync();
}

/**
 * Tells the service of a delayed move. False when it refuses: the placeholder may have become
 * another book by now, which keeps its records.
 */
const isStillRight = ({ from, to }: Retirement): Promise<boolean> =>
  retirePlaceholderInto(from, to).then(
    () => true,
    (error) => {
      if (isFinal(error)) return false;
      throw error;
    },
  );

async function moveDelayed(live: () => boolean): Promise<void> {
  for (const retirement of await delayed.list()) {
    const isRight = await isStillRight(retirement);
    if (!live()) return;
    if (isRight) await moveEverything(retirement);
    await delayed.take(retirement);
  }
  void sync();
}

onBooksRenamed((idNow) =>
  delayed.change((all) =>
    all
      .map((one) => ({ from: idNow(one.from), to: idNow(one.to) }))
      // Where the service has made one book of both by itself, there is nothing left to move.
      .filter(({ from, to }) => from !== to),
  ),
);

onSynced(() => void delayed.tick(moveDelayed));
