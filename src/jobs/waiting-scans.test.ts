import { waitFor } from '@testing-library/react-native';

import { wipeLocalScope } from '@/api/scope';
import { getCapsuleState } from '@/capsule';
import { markAway } from '@/store/away';
import { getBookLocation } from '@/store/book-places';
import { kvGet } from '@/store/kv';
import { ensureLender } from '@/store/lenders';
import { createLocation } from '@/store/locations';
import { findBookByIsbn } from '@/store/scanned-books';
import { countShelfBooks, ensureOnShelf, isOnShelf } from '@/store/shelf';
import { currentStrings } from '@/strings';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf, isbnOf } from '../../service/catalogue/books';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { mayOnlyLog, signIn } from '../../tests/support/sign-in';
import { listScanDrafts } from './scan-drafts';
import { leaveScan, noteScan, resumeWaitingScans } from './waiting-scans';

const thunder = isbnOf(ENTRIES.find(({ key }) => key === 'thunder')!)!;
const unknown = '9799900000018';
let service: TestService;

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await syncFresh();
});
afterEach(async () => {
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

/** The app has ended before the scan's turn. */
const scanned = async (isbn: string, ...places: string[]) =>
  leaveScan(await noteScan(isbn, places));

async function startAgain(): Promise<void> {
  await resumeWaitingScans();
  await waitFor(async () => expect(await kvGet('waiting_scans')).toBe('[]'));
}

test.each([false, true])('books stand where their batch went, offline: %s', async (isOffline) => {
  const hall = await createLocation('Hall', 'x');
  const { id: library } = await ensureLender('Library');
  await scanned(thunder, 'spot that is gone', hall);
  await scanned(unknown, library);
  await scanned(unknown, library);
  if (isOffline) service.between = () => Promise.reject(new Error('offline'));
  await startAgain();
  service.between = null;
  await syncFresh();
  const placeOf = async (isbn: string) =>
    (await getBookLocation((await findBookByIsbn(isbn))!.id))?.id;
  expect([await placeOf(thunder), await placeOf(unknown)]).toEqual([hall, library]);
  expect(await countShelfBooks()).toBe(2);
});

test('a book that has come home and gone back meanwhile stays away', async () => {
  await scanned(thunder);
  await ensureOnShelf(idOf('thunder'));
  await markAway(idOf('thunder'), 'returned');
  await startAgain();
  expect(await isOnShelf(idOf('thunder'))).toBe(false);
});

test('one barcode of several books is asked about in the inbox', async () => {
  const ids = [idOf('ducks'), idOf('garden')];
  service.service.db.run('UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)', unknown, ...ids);
  await scanned(unknown);
  await startAgain();
  expect(await listScanDrafts()).toMatchObject([{ kind: 'pick', isbn: unknown }]);
});

test('who may not change the shelf any more is told so', async () => {
  await scanned(thunder);
  await mayOnlyLog(service);
  await startAgain();
  expect(getCapsuleState().inbox[0]!.detail).toContain(currentStrings().awayBatch.noPerm);
  expect(await countShelfBooks()).toBe(0);
});
