/*
 * Checks how scans that were noted but not finished reach the shelf after a restart. `scanned`
 * notes a scan and lets go of it, `startAgain` resumes the store and waits until nothing is left
 * in it, and the tests then look at the book's place, the shelf or the inbox. They cover a missing
 * connection, a repeated scan, slow news from another phone, a barcode of several books and a lost
 * permission.
 */
import { setTimeout as wait } from 'node:timers/promises';

import { waitFor } from '@testing-library/react-native';

import { wipeLocalScope } from '@/api/scope';
import { getCapsuleState } from '@/capsule';
import { getAwayState } from '@/store/away';
import { getBookLocation, setBookLocation } from '@/store/book-places';
import { kvGet } from '@/store/kv';
import { ensureLender } from '@/store/lenders';
import { createLocation } from '@/store/locations';
import { findBookByIsbn } from '@/store/scanned-books';
import { countShelfBooks, ensureOnShelf } from '@/store/shelf';
import { currentStrings } from '@/strings';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf, isbnOf } from '../../service/catalogue/books';
import { openPhone } from '../../tests/support/phone';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { mayOnlyLog, signIn } from '../../tests/support/sign-in';
import { listScanDrafts, type PickDraft } from './scan-drafts';
import { settlePickDraft } from './settle-pick-draft';
import { SCAN_SYNC_WAIT_MS } from './scanned-isbn';
import { endScan, leaveScan, noteScan, resumeWaitingScans } from './waiting-scans';

const thunder = isbnOf(ENTRIES.find(({ key }) => key === 'thunder')!)!;
const unknown = '9799900000018';
let service: TestService;

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await syncFresh();
});
afterEach(async () => {
  // Lifted first, so that a sync still under way isn't held up or refused; only when it has ended
  // may the data and the service go.
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

/** Notes a scan and does no more, as when the app ends before the scan's turn. */
const scanned = async (isbn: string, ...places: string[]) =>
  leaveScan(await noteScan(isbn, places));

/**
 * `shelve` doesn't wait for the filing that ends a scan, so resuming alone proves nothing. The
 * stored list is empty only when every scan has been ended.
 */
async function startAgain(): Promise<void> {
  await resumeWaitingScans();
  await waitFor(async () => expect(await kvGet('waiting_scans')).toBe('[]'));
}

test.each([false, true])('books stand where their batch went, offline: %s', async (isOffline) => {
  const hall = await createLocation('Hall', 'x');
  const { id: library } = await ensureLender('Library');
  // The first place doesn't exist, so the book goes on to `hall`. The barcode below is noted
  // twice, but the later scan replaces the earlier one, which makes two books in all.
  await scanned(thunder, 'spot that is gone', hall);
  await scanned(unknown, library);
  await scanned(unknown, library);
  if (isOffline) service.between = () => Promise.reject(new Error('offline'));
  await startAgain();
  service.between = null;
  await syncFresh();
  // Goes by barcode, since a book shelved offline may have another id after the sync.
  const placeOf = async (isbn: string) =>
    (await getBookLocation((await findBookByIsbn(isbn))!.id))?.id;
  expect([await placeOf(thunder), await placeOf(unknown)]).toEqual([hall, library]);
  expect(await countShelfBooks()).toBe(2);
});

test('a book that is scanned once more stands where its last scan has put it', async () => {
  const [hall, loft] = [await createLocation('Hall', 'x'), await createLocation('Loft', 'x')];
  await scanned(thunder, hall);
  // Replaces the scan for `hall` in the store. Once `endScan` has taken this one too, nothing
  // waits that could move the book back.
  const again = await noteScan(thunder, [loft]);
  await ensureOnShelf(idOf('thunder'));
  await setBookLocation(idOf('thunder'), loft);
  await endScan(again);
  await startAgain();
  expect(await getBookLocation(idOf('thunder'))).toMatchObject({ id: loft });
});

test('a book that another phone has scanned and returned meanwhile stays away, however slow the news', async () => {
  await scanned(thunder);
  const dad = await openPhone(service);
  await dad.signIn('13800000001');
  await dad.shelf.ensureOnShelf(idOf('thunder'));
  await dad.away.markAway(idOf('thunder'), 'returned');
  await dad.syncs();
  service.between = async ({ path }, answer) => {
    // Holds each sync 200 ms longer than `SCAN_SYNC_WAIT_MS`, so a wait of just that length would
    // miss the return. `shelveLeft` waits until the sync is idle before `hasLeft` looks at the
    // shelf.
    if (path === '/sync') await wait(SCAN_SYNC_WAIT_MS + 200);
    return answer();
  };
  await startAgain();
  service.between = null;
  await syncFresh();
  expect(await getAwayState(idOf('thunder'))).toMatchObject({ reason: 'returned' });
  dad.close();
});

test('one barcode of several books is asked about in the inbox, and the book stands with its batch', async () => {
  const hall = await createLocation('Hall', 'x');
  const ids = [idOf('ducks'), idOf('garden')];
  service.service.db.run('UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)', unknown, ...ids);
  await scanned(unknown, hall);
  await startAgain();
  const [draft] = await listScanDrafts();
  expect(draft).toMatchObject({ kind: 'pick', isbn: unknown });
  // The scan ended when the question was asked, so its places have travelled in the draft. Nothing
  // is written yet, so settling shelves the book and files it there.
  await settlePickDraft(draft as PickDraft, ids[1]!);
  expect(await getBookLocation(ids[1]!)).toMatchObject({ id: hall });
});

test('who may not change the shelf any more is told so', async () => {
  await scanned(thunder);
  await mayOnlyLog(service);
  await startAgain();
  // `shelve` refuses before it looks up the barcode, and ends the scan, so no later round tries it
  // again.
  expect(getCapsuleState().inbox[0]!.detail).toContain(currentStrings().awayBatch.noPerm);
  expect(await countShelfBooks()).toBe(0);
});
