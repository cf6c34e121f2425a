/*
 * Promises a reading for a scanned book that has no name yet, and checks that it is logged once
 * the name is known, whatever happens in between. Each table row supplies one disturbance as a
 * function; the shared test body runs it, then lets time pass, syncs and logs.
 */
import { wipeLocalScope } from '@/api/scope';
import { upsertChild } from '@/store/children';
import { kvGet, kvSet } from '@/store/kv';
import { syncFresh, tellRenamedBooks, waitForSyncIdle } from '@/sync';

import { isbnOf } from '../../service/catalogue/books';
import { unlistedEntries } from '../../service/catalogue/unlisted-entries';
import { setClock } from '../../tests/support/clock';
import { rowsOf } from '../../tests/support/rows';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import {
  dismissAllIdentifyWatches,
  queueLookupAndWatch,
  resumeIdentifyWatch,
  watchIdentify,
} from './identify-watch';
import { logOwedReadings } from './log-owed-readings';
import { nameScannedBook } from './name-scanned-book';
import { oweReading } from './owed-readings';
import { rejectScanDraft } from './reject-draft';
import { addScanDraft, findScanDraft } from './scan-drafts';
import { resolveScannedIsbn } from './scanned-isbn';

const isbn = isbnOf(unlistedEntries[0]!)!;
let service: TestService;
let now: number;
let bookId: string;
let promise: { intent: 'checkin'; childId: string };

beforeEach(async () => {
  now = new Date(2026, 2, 2, 10).getTime();
  // Sets the clock before the service starts, as the service takes its time from `Date.now`.
  passTime(0);
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
  promise = {
    intent: 'checkin',
    childId: await upsertChild({ name: 'Mia', birthday: '2022-02-02' }),
  };
  ({ bookId } = await resolveScannedIsbn(isbn));
});
afterEach(async () => {
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

function passTime(seconds: number): void {
  now += seconds * 1000;
  setClock(new Date(now).toISOString());
}

function suggestTitle(): Promise<string> {
  const about = { author: null, publisher: null, coverUrl: null, photoUri: null, isbn };
  return addScanDraft({ kind: 'name', bookId, title: '?', ...about, ...promise });
}

test.each([
  ['nobody has answered whether the title is right', suggestTitle],
  [
    'the suggested title was refused',
    async () => rejectScanDraft((await findScanDraft(await suggestTitle()))!),
  ],
  [
    'its family was becoming part of another one',
    () => Promise.all([watchIdentify(bookId, promise), wipeLocalScope({ keepWork: true })]),
  ],
  [
    'it has its name before the new family’s children are there',
    async () => {
      await watchIdentify(bookId, promise);
      await syncFresh();
      await wipeLocalScope({ keepWork: true });
      passTime(16);
      // This attempt comes while the wiped phone has no children yet. It must leave the reading
      // owed for the test body to log.
      await logOwedReadings();
    },
  ],
  [
    'a sync had given the book another id since the scan',
    () => {
      // The rename is told before the reading is promised, so moving stored readings can't help:
      // `oweReading` has to look up the present id itself.
      tellRenamedBooks([{ from: 'scanned', to: bookId }]);
      return oweReading('scanned', promise);
    },
  ],
  ['all was marked as read', () => watchIdentify(bookId, promise).then(dismissAllIdentifyWatches)],
  [
    'a parent typed the title',
    async () => {
      await watchIdentify(bookId, promise);
      await nameScannedBook({ scanIsbn: isbn, title: '鼹鼠', author: null });
    },
  ],
  [
    'the search was asked for in a dead spot',
    async () => {
      service.between = () => Promise.reject(new Error('offline'));
      // The lookup fails, but the reading must be owed all the same.
      await expect(queueLookupAndWatch(bookId, { isbn, ...promise })).rejects.toThrow();
      service.between = null;
    },
  ],
])('a promised reading is logged once, although %s', async (_, turn) => {
  const scannedBy = await kvGet('user_id');
  await turn();
  // Somebody else uses the phone when the reading is logged. The row must still name the person
  // who scanned, so `scannedBy` is read beforehand.
  await kvSet('user_id', 'gran');
  // The log is written later than the scan, but `read_at` must stay at 10:00:00, the time of the
  // scan.
  passTime(16);
  await syncFresh();
  await resumeIdentifyWatch();
  await logOwedReadings();
  // The second run must find nothing owed, or there would be two rows.
  await logOwedReadings();
  expect(await rowsOf('reading_logs')).toMatchObject([
    {
      book_id: bookId,
      child_id: promise.childId,
      read_at: '2026-03-02 10:00:00',
      user_id: scannedBy,
    },
  ]);
});

test('a book that was read on two evenings before it had its name is logged for both', async () => {
  // These are 1 March 10:00, 2 March 09:59 and 2 March 10:00. The last two share a day and count
  // as one reading, so two logs are expected.
  for (const scanAt of [now - 86_400_000, now - 60_000, now]) {
    await oweReading(bookId, { ...promise, scanAt });
  }
  passTime(16);
  await syncFresh();
  await resumeIdentifyWatch();
  await logOwedReadings();
  const days = (await rowsOf('reading_logs')).map(({ read_at }) => String(read_at).slice(0, 10));
  expect(days).toEqual(['2026-03-01', '2026-03-02']);
});
