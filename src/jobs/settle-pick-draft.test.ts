/*
 * Checks `settlePickDraft` against a test service: what a scan wrote under one book moves to the
 * book the user picks, and the first book leaves the shelf or stays according to who else has put
 * it there. The setup gives `taken` a place, a reading and notes. Some tests build the draft
 * straight from these, others let an offline scan and a later sync produce it. Requests pass
 * through `service.between`, which can make them fail, lose their answers or change them; null
 * lets them through.
 */
import { getBookLocation, setBookLocation } from '@/store/book-places';
import { addFamilyNote } from '@/store/family-notes';
import { createLocation } from '@/store/locations';
import { listNotedIds } from '@/store/move-records';
import { addReadingLog } from '@/store/reading-logs';
import { ensureOnShelf, takeOffShelf } from '@/store/shelf';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { idOf } from '../../service/catalogue/books';
import { openPhone } from '../../tests/support/phone';
import { insert, rowsOf } from '../../tests/support/rows';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { addPendingPickDraft, listScanDrafts, type PickDraft } from './scan-drafts';
import { resolveScannedIsbn } from './scanned-isbn';
import { settlePickDraft } from './settle-pick-draft';

const taken = idOf('ducks');
const right = idOf('receipts');
let service: TestService;
let logId: string;
let notedIds: string[];

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await ensureOnShelf(taken);
  await setBookLocation(taken, await createLocation('Hall', ''));
  logId = await addReadingLog(taken);
  await addFamilyNote(taken, 'right', false);
  // Listed before `former` goes in, so that note's id isn't in the draft. Its early time also
  // keeps it out of what was written since the question, so it has to stay with `taken`.
  notedIds = await listNotedIds(taken);
  const former = { created_at: '2026-01-02 20:00:00', private: 0, dirty: 1 };
  await insert('family_notes', { id: 'former', book_id: taken, body: 'wrong', ...former });
  await syncFresh();
});
afterEach(async () => {
  // `settlePickDraft` starts a sync without waiting for it, so the service may close only once
  // that has ended.
  await waitForSyncIdle();
  await service.close();
});

/**
 * With `shelfWasNew` set, settling also moves what was written under `taken` after the draft was
 * made, beyond the listed ids. `written` means that the reading exists already, so settling logs
 * none and returns a null `logId`.
 */
async function ask(written = true): Promise<PickDraft> {
  const scan = {
    holderId: taken,
    isbn: '979',
    logIds: [logId],
    notedIds,
    shelfWasNew: true,
    written,
  };
  await addPendingPickDraft(scan, { intent: 'checkin' });
  return (await listScanDrafts())[0] as PickDraft;
}
const shelf = async () => (await rowsOf('family_books', 'deleted = 0')).map((row) => row.book_id);
const read = async () => (await rowsOf('reading_logs', 'deleted = 0')).map((row) => row.book_id);

test('no book leaves the shelf before the right one stands there', async () => {
  const draft = await ask();
  // `shelveBook` needs the service before it opens its transaction, so a failure leaves shelf,
  // readings and draft as they were, and the same draft can be settled again below.
  service.between = () => Promise.reject(new Error('Network request failed'));
  await expect(settlePickDraft(draft, right)).rejects.toThrow();
  expect([await shelf(), await read()]).toEqual([[taken], [taken]]);
  expect(await listScanDrafts()).toEqual([draft]);

  service.between = null;
  await Promise.all([addReadingLog(taken), addFamilyNote(taken, 'since', false)]);
  expect(await settlePickDraft(draft, right)).toEqual({
    logged: false,
    logId: null,
    bookId: right,
  });
  await syncFresh();
  expect([await shelf(), await read()]).toEqual([[right], [right, right]]);
  expect(await getBookLocation(right)).toMatchObject({ name: 'Hall' });
  // Of the three notes, the scan's own and `since` have moved, while `former` stays with `taken`.
  const notes = await rowsOf('family_notes');
  expect(notes.map((note) => note.book_id)).toEqual([right, taken, right]);
  expect(await listScanDrafts()).toEqual([]);
});

test('the book that was taken for it is confirmed without another word to the service', async () => {
  const draft = await ask();
  service.heard = [];
  await settlePickDraft(draft, taken);
  // Picking the holder of a written draft skips both calls of `shelveBook`. What may remain is the
  // sync that settling starts at its end.
  expect(service.heard.filter((request) => request !== 'POST /sync')).toEqual([]);
  expect([await shelf(), await read()]).toEqual([[taken], [taken]]);
});

type Between = TestService['between'];
/**
 * The service carries out the request, but the phone sees a failure and can't tell it from a
 * request that never arrived.
 */
const lost: Between = (_, answer) => answer().then(() => Promise.reject(new Error('lost')));
/**
 * Renames the first `at_home` of an answer: `"at_home":true` arrives as `"old":1`.
 */
const older: Between = async (_, answer) =>
  answerOf(200, JSON.parse((await (await answer()).text()).replace(/"at_home":\w+/, '"old":1')));

// The first flag says whether this phone had the book on its shelf before, the second whether the
// other parent shelves it before this phone's scan is synced. The last column disturbs the first
// sync after that.
test.each([
  ['the other parent has shelved meanwhile stays there', false, true, null],
  ['the other parent has shelved meanwhile stays there with an older service', false, true, older],
  ['the other parent has brought back stays there', true, true, null],
  ['the other parent has brought back stays there though an answer is lost', true, true, lost],
  ['only this phone had taken off goes again', true, false, null],
  ['was new goes though an answer is lost', false, false, lost],
])('a book that %s', async (_, isKnown, stays, between) => {
  const [theirs, ours] = [right, idOf('stone')];
  const dad = await openPhone(service);
  await dad.signIn('13800000001');
  if (isKnown) await ensureOnShelf(theirs);
  if (stays) await takeOffShelf(theirs);
  await syncFresh();
  const mark = 'UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)';
  service.service.db.run(mark, '9799900000018', theirs, ours);
  service.between = () => Promise.reject(new Error('offline'));
  await takeOffShelf(theirs);
  await addReadingLog((await resolveScannedIsbn('9799900000018')).bookId);
  service.between = null;
  await dad.syncs();
  if (stays) {
    await dad.shelf.ensureOnShelf(theirs);
    await dad.logs.addReadingLog(theirs);
    await dad.syncs();
  }
  dad.close();

  service.between = between;
  await syncFresh();
  service.between = null;
  // The draft is read only after an undisturbed sync, as the one before may have lost its answer.
  await syncFresh();
  const draft = (await listScanDrafts())[0] as PickDraft;
  expect(draft.bookId).toBe(theirs);
  await settlePickDraft(draft, ours);
  // Every book left has one reading: `taken` from the setup, `ours` from the scan and, if it
  // stays, `theirs` from the other phone. So one list serves for both shelf and readings.
  const left = [taken, ours, ...(stays ? [theirs] : [])].sort();
  expect([(await shelf()).sort(), (await read()).sort()]).toEqual([left, left]);
});

test('a book that the other parent took off stays off, though this phone had not heard of it', async () => {
  const [gone, ours] = [right, idOf('stone')];
  await ensureOnShelf(gone);
  await syncFresh();
  const dad = await openPhone(service);
  await dad.signIn('13800000001');
  await dad.syncs();
  await dad.shelf.takeOffShelf(gone);
  await dad.syncs();
  dad.close();

  const mark = 'UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)';
  service.service.db.run(mark, '9799900000018', gone, ours);
  service.between = () => Promise.reject(new Error('offline'));
  // This phone hasn't synced since the other one took `gone` off, so it still has the book on its
  // shelf here. That stale state must not bring the book back.
  await addReadingLog((await resolveScannedIsbn('9799900000018')).bookId);
  service.between = null;
  await syncFresh();
  await settlePickDraft((await listScanDrafts())[0] as PickDraft, ours);
  expect((await shelf()).sort()).toEqual([taken, ours].sort());
});
