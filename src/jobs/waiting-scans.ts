import { getMyPerms } from '@/api/access';
import { errorText, isFinal } from '@/api/errors';
import { quietly } from '@/lib/in-background';
import { scopeGuard } from '@/lib/scope';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { fileInBatch } from '@/store/set-places';
import { isOnShelf } from '@/store/shelf';
import { shelfRowsOf } from '@/store/shelf-undo';
import { currentStrings } from '@/strings';
import { bookIdNow, sync, waitForSyncIdle } from '@/sync';

import { afterShelfRowLands } from './after-shelf-row';
import { queueLookupAndWatch } from './identify-watch';
import { jobStore, storedRecords } from './job-store';
import { deliverReceipt } from './receipts';
import { askWhichLater, hasLeftSince } from './scan-drafts';
import { resolveScannedIsbn } from './scanned-isbn';
import { noteChildShelfAdds } from './slots';

const EVERY_MS = 20_000;

/** A barcode whose book is to come onto the shelf, until it stands there. */
export interface WaitingScan {
  isbn: string;
  /**
   * Where the scan's batch is put. After a spot, the list also names its photo and its bookcase:
   * the book goes to the first place that still exists.
   */
  places: string[];
  at: number;
}

/**
 * Scans that are being dealt with, by the scanner (even after its page has closed) or in the
 * background: nobody else may begin with them.
 */
const inHand = new WeakSet<WaitingScan>();

const store = jobStore<WaitingScan>({
  key: 'waiting_scans',
  read: (stored) => storedRecords(stored) as unknown as WaitingScan[],
  isLoss: () => true,
  work: { everyMs: EVERY_MS, tick: shelveLeft },
});

export const subscribeWaitingScans = store.subscribe;
export const resumeWaitingScans = store.resume;

/** Call it before anything is done about the scan: the app may end at any moment. */
export async function noteScan(isbn: string, places: string[]): Promise<WaitingScan> {
  const scan = { isbn, places, at: Date.now() };
  inHand.add(scan);
  // When a book is scanned again, the later scan counts, and says where the book goes.
  await store.change((scans) => [...scans.filter((other) => other.isbn !== isbn), scan]);
  return scan;
}

/** To be called once the book stands where it belongs, or the user has been told why it doesn't. */
export const endScan = async (scan: WaitingScan): Promise<void> => void (await store.take(scan));

/** Leaves a scan to the background: the scanner can't go on with it, and hasn't told the user. */
export const leaveScan = (scan: WaitingScan): void => void inHand.delete(scan);

/** Shelves the scans that were left, for instance because the app has ended before their turn. */
async function shelveLeft(live: () => boolean): Promise<void> {
  const left = (await store.list()).filter((scan) => !inHand.has(scan));
  if (left.length === 0) return;
  // By now another phone may have shelved these books, and returned them.
  await sync().catch(() => undefined);
  await waitForSyncIdle();
  for (const scan of left) {
    if (!live()) return;
    if (!(await store.list()).includes(scan)) continue;
    inHand.add(scan);
    await shelve(scan).catch((error) => {
      if (isFinal(error)) return refuse(scan, errorText(error));
      leaveScan(scan);
    });
  }
  void sync();
}

/**
 * Whether the book has left the shelf since the scan, as when another phone has shelved it and the
 * family has returned it.
 */
async function hasLeft(scan: WaitingScan): Promise<boolean> {
  const ids = (await findBooksByScannedIsbn(scan.isbn)).map(({ id }) => id);
  const rows = await shelfRowsOf(ids);
  return ids.some((id) => hasLeftSince(scan, rows.get(id)));
}

async function shelve(scan: WaitingScan): Promise<void> {
  const { isbn, places } = scan;
  const guard = scopeGuard();
  if (await guard(hasLeft(scan))) return endScan(scan);
  const { inventory: mayShelve } = await guard(getMyPerms());
  if (!mayShelve) return refuse(scan, currentStrings().awayBatch.noPerm);

  const { bookId, status, isNew, candidates = [] } = await guard(resolveScannedIsbn(isbn));
  if (status === 'ambiguous') {
    await guard(askWhichLater(isbn, candidates, places));
    return endScan(scan);
  }
  if (status === 'unknown') await quietly('scan', queueLookupAndWatch(bookId, { isbn }));
  if (isNew) await quietly('scan', noteChildShelfAdds.call([bookId]));
  const file = () => fileInBatch(bookIdNow(bookId), places);
  const filed = (await guard(isOnShelf(bookId))) ? file() : afterShelfRowLands(bookId, file);
  void quietly('scan', filed).then(() => endScan(scan));
}

function refuse(scan: WaitingScan, reason: string): Promise<void> {
  const { seriesShelf, nameScan } = currentStrings();
  const detail = `${nameScan.isbn(scan.isbn)} · ${reason}`;
  void deliverReceipt({ title: seriesShelf.failed(1), detail, tone: 'error' });
  return endScan(scan);
}
