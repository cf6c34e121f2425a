/*
 * Drives whole visits of the scan page, from photo to shelf, against a service whose database the
 * tests can change directly. `family.open` starts a visit, `shoot` and `scan` feed it, and the
 * assertions read the visit's state, the phone's own store and the capsule. Results of reading a
 * cover are mostly handed straight to `onCoverResult` or `failShot`, so a test decides when an
 * answer comes and what it says. `family.service.between` sits between a request and its answer,
 * and is used to cut the connection, hold requests back or replace answers. Order matters
 * throughout: many cases differ only in whether a photo, a name or the closing of the page comes
 * first.
 */
import { waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { bookPreview } from '@/api/books';
import { ApiError } from '@/api/errors';
import { lookupBook } from '@/api/scanning';
import { getCapsuleState } from '@/capsule';
import { listCoverTasks } from '@/jobs/cover-jobs';
import { resumeCoversInHand } from '@/jobs/covers-in-hand';
import { listScanDrafts } from '@/jobs/scan-drafts';
import { pickPhotos } from '@/platform/picker';
import { getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { getDb } from '@/store/db';
import { kvGet } from '@/store/kv';
import { countShelfBooks, isOnShelf } from '@/store/shelf';
import { strings } from '@/strings';
import { syncFresh } from '@/sync';

import { updateBook } from '../../../service/books/catalogue';
import { ENTRIES, idOf } from '../../../service/catalogue/books';
import { coverPhoto, photoFile, plainPhoto } from '../../../tests/support/photos';
import { opened } from '../../../tests/support/router';
import { rowsOf } from '../../../tests/support/rows';
import { scanningFamily, type ScanVisit } from '../../../tests/support/scan-visit';
import { answerOf } from '../../../tests/support/service';
import { shootCoverFor } from '../barcode/unknown-scan';
import { pickMatchedBook } from '../lookup/choose-match';
import { readLookup } from '../lookup/lookup-job';
import { openShot } from '../screen/open-shot';
import { setCapture } from '../visit/capture';
import { closeScan } from '../visit/leave';
import { addShot, countNameless, patchShot } from '../visit/queue';
import { closeSheet, openSheet } from '../visit/sheets';
import { acceptCandidate, createTyped, pickMatch, rejectCandidate } from './confirm';
import { failShot, onCoverResult } from './cover-job';
import { shootCovers } from './cover-queue';

jest.mock('@/platform/picker');
jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

const unknown = '9799900000018';
const [thunder, moss] = ['thunder', 'moss'].map(idOf) as [string, string];
const titleOf = async (id: string) => (await getBook(id))?.title;

const family = scanningFamily();

/** Scans a barcode whose book the service has not found. A card waits for its cover or title. */
async function scanUnknown({ scan }: ScanVisit): Promise<string> {
  await scan(unknown);
  // The first scan has made the service's row for this barcode. With `ai_status` set to 'none' and
  // `later` emptied, the second scan finds a book without a name and no work still queued for it,
  // which leaves the card 'unresolved'.
  family.service.service.db.run(`UPDATE books SET ai_status = 'none' WHERE isbn = ?`, unknown);
  family.service.service.db.run('DELETE FROM later');
  await scan(unknown);
  return (await rowsOf<{ id: string }>('books', `isbn = '${unknown}'`))[0]!.id;
}
const confirm = async ({ visit }: ScanVisit, at: number) => {
  // `at` counts covers only, in the order in which they were taken. The card of a scanned barcode
  // also stands in `shots`, so a plain index would be off by one as soon as a scan came first.
  openShot(visit, visit.get().shots.filter(({ kind }) => kind === 'cover')[at]!);
  await pickMatch(visit, visit.get().sheets.matches!.candidates[0]!);
};

test('a cover names only the barcode that it was taken for', async () => {
  const open = await family.open({ mode: 'inventory' });
  const { visit } = open;
  const waiting = await scanUnknown(open);
  expect(visit.get()).toMatchObject({ shots: [{ status: 'unresolved' }] });

  // `enqueue` copies the visit's placeholder into the shot when the photo comes in. This photo
  // comes before `shootCoverFor`, so it carries none, and confirming it later shelves thunder
  // without touching the scanned book, although that one is waiting by then.
  await open.shoot(coverPhoto('thunder'));
  shootCoverFor(visit, waiting);
  await confirm(open, 0);
  expect(await isOnShelf(thunder)).toBe(true);
  expect(await titleOf(waiting)).toBe('待识别');

  // The parent changes their mind, and later photographs another book.
  setCapture(visit, 'barcode');
  await open.shoot(coverPhoto('moss'));
  // Index 1 is moss: thunder's cover is still in the list as number 0, though it is done. Going
  // back to barcodes has ended the wait for a cover, so moss is shelved beside the unnamed book
  // and doesn't replace it.
  await confirm(open, 1);
  expect(await isOnShelf(moss)).toBe(true);
  expect(await isOnShelf(waiting)).toBe(true);

  shootCoverFor(visit, waiting);
  await open.shoot(coverPhoto('whale'));
  // A camera photo taken for a placeholder goes onto the scan's own card if that is 'unresolved'
  // or 'failed'. So the shot to look for is still of kind 'scan', now with `coverShot` set, and no
  // further cover is added.
  const scan = visit.get().shots.find(({ kind }) => kind === 'scan')!;
  expect(scan).toMatchObject({ status: 'confirm_match', coverShot: true });
  openShot(visit, scan);
  await pickMatch(visit, visit.get().sheets.matches!.candidates[0]!);
  expect(await titleOf(waiting)).toBe(ENTRIES.find(({ key }) => key === 'whale')!.title);
  expect(countNameless(visit.get().shots)).toBe(0);
});

test('of covers that are picked together only the first is the scanned book’s', async () => {
  const open = await family.open({ mode: 'inventory' });
  const { visit } = open;
  const waiting = await scanUnknown(open);
  shootCoverFor(visit, waiting);
  const asked: unknown[] = [];
  family.service.between = ({ path, body }, answer) => {
    if (path.endsWith('/identify-cover')) asked.push((body as { for_book_id: string }).for_book_id);
    return answer();
  };
  // Plain photos match nothing in the catalogue, so `matchShot` passes them on to `readCover`,
  // which is what sends the request that is recorded here.
  const uris = await Promise.all([1, 2, 3].map(() => photoFile(plainPhoto())));
  const photos = uris.map((uri) => ({ uri, width: 300, height: 400 }));
  jest.mocked(pickPhotos).mockResolvedValue({ kind: 'ok', photos });
  await shootCovers(visit, 'library');
  // `enqueue` clears the placeholder after the first photo, so the second and third carry null.
  // The order of the requests is certain because `workOff` takes the queued shots one after
  // another.
  await waitFor(() => expect(asked).toEqual([waiting, null, null]));
});

test('a scanned book whose cover was read wrongly is photographed again, and stands there once', async () => {
  const open = await family.open({ mode: 'inventory' });
  const { visit } = open;
  const waiting = await scanUnknown(open);
  const read = async (title: string) => {
    await open.shoot(plainPhoto());
    // The result names the waiting book itself and proposes a title for it, so accepting it gives
    // that book a name instead of putting another in its place. The low confidence makes the page
    // ask first, which gives the test something to reject.
    const result = { book_id: waiting, confidence: 'low', proposal: { title } };
    await onCoverResult(visit, visit.get().shots[0]!.id, { kind: 'done', result });
    // The parent goes on scanning.
    setCapture(visit, 'barcode');
    openShot(visit, visit.get().shots[0]!);
  };
  shootCoverFor(visit, waiting);
  await read('Cats');
  await rejectCandidate(visit, false);
  expect(visit.get().capture).toBe('cover');
  await read('Hats');
  await acceptCandidate(visit);
  // `toMatchObject` also compares the length of an array, so this proves that both photos went
  // onto the scan's one card. A retake that had lost its placeholder would have left a second shot
  // here.
  expect(visit.get().shots).toMatchObject([{ status: 'done' }]);
  expect([await countShelfBooks(), await titleOf(waiting)]).toEqual([1, 'Hats']);
});

test('a cover that is photographed again stays its own, also while a scanned book waits for one', async () => {
  const open = await family.open({ mode: 'inventory' });
  const { visit } = open;
  const waiting = await scanUnknown(open);
  setCapture(visit, 'cover');
  await open.shoot(coverPhoto('moss'));
  shootCoverFor(visit, waiting);
  const [book, { id: shotId }] = [(await getBook(waiting))!, visit.get().shots.at(-1)!];
  // The sheet belongs to the moss cover, while the visit's placeholder is already the scanned
  // book. Rejecting must go by the shot in the sheet: if the placeholder were left in force, the
  // next photo of moss would be taken as the cover of the scanned book.
  openSheet(visit, 'candidate', { shotId, book, confidence: 'low', proposal: null });
  await rejectCandidate(visit, false);
  await open.shoot(coverPhoto('moss'));
  expect(visit.get().shots.at(-1)).toMatchObject({ kind: 'cover', placeholderId: null });
});

test('a scanned book that gets its name before its cover is read stays the only one', async () => {
  const open = await family.open({ mode: 'inventory' });
  const { visit } = open;
  await open.scan(unknown);
  const { db } = family.service.service;
  const { id } = db.get<{ id: string }>('SELECT id FROM books WHERE isbn = ?', unknown)!;
  const read = { kind: 'done', result: { book_id: moss, confidence: 'high' } } as const;
  // The name can overtake the photo in two ways. In the first round the reading arrives after the
  // name and points to moss; in the second the shot already waits for an answer as 'confirm_deep',
  // and the sync alone has to settle it. Either way the shot ends under the scanned book's own
  // name.
  for (const hears of ['the photo', 'the chip']) {
    shootCoverFor(visit, id);
    await open.shoot(plainPhoto());
    const shot = visit.get().shots.at(-1)!;
    if (hears === 'the chip') patchShot(visit, shot.id, { status: 'confirm_deep' });
    updateBook(db, id, { title: hears });
    await syncFresh();
    if (hears === 'the photo') await onCoverResult(visit, shot.id, read);
    await waitFor(() =>
      expect(visit.get().shots.at(-1)).toMatchObject({ status: 'done', doneLabel: hears }),
    );
    // Taking the name away again lets the second round start from the same nameless book.
    updateBook(db, id, { title: '待识别' });
    await syncFresh();
  }
  // Moss was reported with high confidence, yet it must not be shelved, because the scanned book
  // was already known when that answer came. One book on the shelf after both rounds shows that it
  // was dropped.
  expect(await countShelfBooks()).toBe(1);
});

test('a book that was photographed to log it is asked about also when its name comes by itself', async () => {
  const open = await family.open({ mode: 'checkin' });
  const { visit } = open;
  await open.scan(unknown);
  const { id } = visit.get().sheets.checkin!.book;
  await closeSheet(visit, 'checkin');
  shootCoverFor(visit, id);
  await open.shoot(plainPhoto());
  updateBook(family.service.service.db, id, { title: 'Cats' });
  await syncFresh();
  const read = { kind: 'done', result: { book_id: moss, confidence: 'high' } } as const;
  await onCoverResult(visit, visit.get().shots[0]!.id, read);
  // The check-in has to open for the scanned book under its new name. The late answer speaks of
  // moss, and asking about that one would log a reading of the wrong book.
  await waitFor(() => expect(visit.get().sheets.checkin?.book).toMatchObject({ title: 'Cats' }));
});

test('an address names a book to be identified, but none that has its title', async () => {
  const first = await family.open({ mode: 'inventory' });
  const waiting = await scanUnknown(first);
  first.leave();
  const purpose = { mode: 'inventory', shoot: 'cover', purpose: 'identify' };
  expect((await family.open({ ...purpose, retire: waiting })).visit).toMatchObject({
    identifies: true,
    retire: waiting,
  });
  const named = await family.open({ ...purpose, retire: thunder });
  expect(named.visit).toMatchObject({ identifies: false, retire: null });
});

test('once one photo has named the book, nothing more is told of the others', async () => {
  const first = await family.open({ mode: 'inventory' });
  const retire = await scanUnknown(first);
  first.leave();
  await family.service.idle();
  const { visit, shoot } = await family.open({ shoot: 'cover', purpose: 'identify', retire });
  // On a page that identifies a book, `enqueue` leaves the placeholder in force, so both photos
  // are meant for the same book. This one can only be read slowly and is still open when the
  // second one names the book; its shot and its stored task must then go too.
  await shoot(plainPhoto());
  await shoot(coverPhoto('thunder'));
  openShot(visit, visit.get().shots[1]!);
  await pickMatch(visit, visit.get().sheets.matches!.candidates[0]!);
  expect(await titleOf(retire)).toBe(ENTRIES.find(({ key }) => key === 'thunder')!.title);
  expect(await listCoverTasks()).toEqual([]);
  expect(visit.get().shots).toEqual([]);
});

test('a picked book whose answer was lost comes onto the shelf with the sync that follows', async () => {
  const open = await family.open({ mode: 'inventory' });
  await open.shoot(coverPhoto('thunder'));
  // The service answers first and the error is thrown afterwards, so the book is on its shelf
  // while the phone believes that the request has failed. The shot therefore goes back to
  // 'confirm_match' and nothing is counted, until a sync brings the book.
  family.service.between = async ({ path }, answer) => {
    const given = await answer();
    if (path.endsWith('/shelf')) throw new Error('connection reset');
    return given;
  };
  await confirm(open, 0);
  expect(open.visit.get()).toMatchObject({ scanned: 0, shots: [{ status: 'confirm_match' }] });
  await waitFor(async () => expect(await isOnShelf(thunder)).toBe(true));
});

test('a book that could not be put on the shelf is not told as added', async () => {
  const { visit, shoot } = await family.open({ mode: 'inventory' });
  await shoot(coverPhoto('thunder'));
  const { book } = await bookPreview(thunder);
  const found = { book_id: thunder, book, title: book.title, confidence: 'high' };
  const db = await getDb();
  // The trigger lives in the phone's own database and aborts each insert into `family_books`. A
  // high confidence would otherwise shelve the book without a question; now the shot has to stay
  // at 'confirm_deep' with `scanned` at 0, so that the user can accept it again.
  await db.run(`CREATE TEMP TRIGGER full BEFORE INSERT ON family_books
    BEGIN SELECT RAISE(ABORT, 'nothing was written'); END`);
  await onCoverResult(visit, visit.get().shots[0]!.id, { kind: 'done', result: found });
  expect(visit.get()).toMatchObject({ scanned: 0, shots: [{ status: 'confirm_deep' }] });
  expect(visit.get().banner?.text).toContain('nothing was written');

  await db.run('DROP TRIGGER full');
  openShot(visit, visit.get().shots[0]!);
  await acceptCandidate(visit);
  expect(visit.get()).toMatchObject({ scanned: 1, shots: [{ status: 'done' }] });
  expect(await isOnShelf(thunder)).toBe(true);
});

test.each([
  ['this phone', true],
  ['another one', false],
])(
  'a photographed book whose barcode %s has only looked up gets its name and its place on the shelf',
  async (_, isHere) => {
    const { visit, shoot } = await family.open({ mode: 'inventory' });
    const { book } = await lookupBook(unknown);
    // `lookupBook` alone leaves the book unsaved on this phone, which is the case of another phone
    // having looked it up. Saving it covers the case in which this phone already knows the book,
    // but has it on no shelf.
    if (isHere) await saveSharedBook(book!);
    await shoot(plainPhoto());
    const proposal = { title: 'Hats' };
    const result = { book_id: book!.id, confidence: 'high', proposal };
    await onCoverResult(visit, visit.get().shots[0]!.id, { kind: 'done', result });
    expect(visit.get()).toMatchObject({ scanned: 1, shots: [{ status: 'done' }] });
    await syncFresh();
    expect([await titleOf(book!.id), await isOnShelf(book!.id)]).toEqual(['Hats', true]);
  },
);

test('a cover that is recognised just as the page closes is asked about in the inbox', async () => {
  const { visit, shoot, leave } = await family.open({ mode: 'inventory' });
  await shoot(plainPhoto());
  const { book } = await bookPreview(thunder);
  const result = { book_id: thunder, book, confidence: 'low' };
  // The call is deliberately not awaited before `leave()`, so that the page closes while the
  // result is being taken in. With an await here the page would still be open and would ask the
  // question itself.
  const taken = onCoverResult(visit, visit.get().shots[0]!.id, { kind: 'done', result });
  leave();
  expect(await taken).toBe(false);
});

test('the photo of a book that was named without a connection becomes its cover later', async () => {
  const { visit, shoot } = await family.open({ mode: 'inventory' });
  await shoot(coverPhoto('thunder'));
  const cut = jest.fn(() => Promise.reject(new Error('offline')));
  family.service.between = cut;
  // The resolved promise stands for a sheet that has already gone, so nothing waits for it.
  await createTyped(visit, 'Hats', visit.get().shots[0]!.id, Promise.resolve());
  await waitFor(() => expect(cut).toHaveBeenCalled());
  // `keepCoverSample` signs up for a later sync only once its own request has failed. The pause
  // gives that failure time to happen before the connection returns; otherwise the photo might
  // simply go through at the first try.
  await new Promise((resolve) => setTimeout(resolve, 300));
  family.service.between = null;
  await syncFresh();
  const cover = () =>
    family.service.service.db.get<{ url: string | null }>(
      `SELECT data ->> 'cover_url' AS url FROM rows JOIN books b ON b.id = book_id
       WHERE title = 'Hats'`,
    )?.url;
  await waitFor(() => expect(cover()).toBeTruthy());
});

test('what is unfinished when the page goes waits in the inbox, and only what is sent is told', async () => {
  const open = await family.open({ mode: 'inventory' });
  await scanUnknown(open);
  await open.shoot(coverPhoto('thunder'));
  family.service.between = ({ path }, answer) =>
    path.endsWith('/lookup-later') ? Promise.resolve(answerOf(404)) : answer();
  open.leave();
  await family.service.answered(`POST /books/${open.visit.get().shots[0]!.bookId}/lookup-later`);
  await family.service.idle();
  expect(await listScanDrafts()).toMatchObject([{ kind: 'shelf', bookId: thunder }]);
  const told = getCapsuleState().inbox.map(({ title }) => title);
  // Two things are unfinished, but the 404 means that the scanned barcode was not handed over. The
  // notice for one handed-over book must therefore not appear, while the recognised cover still
  // gets its draft.
  expect(told).not.toContain(strings('zh').capsule.scanHandoff(1));
});

test('what was photographed is stored before the page goes, also what is still being compared', async () => {
  const { visit, shoot } = await family.open({ mode: 'checkin' });
  setCapture(visit, 'cover');
  const { childId } = visit.get();
  await shoot(coverPhoto('thunder'));
  await shoot(coverPhoto('whale'));
  await shoot(plainPhoto());
  await waitFor(() => expect(visit.get().shots[2]!.jobId).toBeTruthy());
  const { jobId } = visit.get().shots[2]!;
  // The service goes on reading this photo, however slow the machine is.
  family.service.service.db.run('UPDATE later SET due = due + 3600000');
  // No child is chosen any more. The covers that were photographed before keep theirs.
  visit.put({ childId: null });
  // This shot has a photo but no job yet, as if it were still being compared. Its stored task must
  // keep the photo's address, whereas the plain photo's task is found again by its `jobId`.
  const uri = await photoFile(coverPhoto('moss'));
  addShot(visit, { id: 'compared', kind: 'cover', uri });
  // A parent in a hurry taps the way out twice.
  const left = Promise.all([closeScan(visit), closeScan(visit)]);
  // Nothing may navigate before the covers are stored, so `opened` is still empty right after the
  // two calls. Afterwards it holds a single 'back', however often the way out was tapped.
  expect(opened).toEqual([]);
  await left;
  expect(opened).toEqual(['back']);
  // The drafts come newest first, so whale stands before thunder. Their `childId` is the one that
  // `enqueue` noted with each photo, not the null that the visit holds by now.
  const found = [idOf('whale'), thunder].map((bookId) => ({ bookId, intent: 'checkin', childId }));
  expect(await listScanDrafts()).toMatchObject(found);
  expect(await listCoverTasks()).toMatchObject([{ id: 'compared', photoUri: uri }, { jobId }]);

  // The connection breaks, and is back at once. A sync is noticed only if it comes in another
  // second than the one before.
  await syncFresh();
  await new Promise((resolve) => setTimeout(resolve, 1000));
  failShot(visit, 'compared', new ApiError(0, ''), '/scan');
  await waitFor(async () =>
    expect(await listScanDrafts()).toMatchObject([{ bookId: moss }, ...found]),
  );

  // A photo that was still being made smaller when the page went.
  let goOn = () => {};
  const held = new Promise<void>((resolve) => (goOn = resolve));
  family.service.between = (_, answer) => held.then(answer);
  const late = shoot(coverPhoto('ducks'));
  try {
    // The page is already closing when this photo reaches `enqueue`, which then stores the task
    // itself. With all requests held the task has no job yet, hence the empty `jobId`.
    await waitFor(async () =>
      expect(await listCoverTasks()).toMatchObject([{ jobId: '' }, { jobId }]),
    );
    // The proxy that has refused this photo would refuse it again, so the app gives it up.
    failShot(visit, visit.get().shots.at(-1)!.id, new ApiError(0, '', 'stranger'), '/scan');
    await waitFor(async () => expect(await listCoverTasks()).toMatchObject([{ jobId }]));
  } finally {
    // The requests are let go even if an assertion fails, since `late` could otherwise never
    // settle and would run on into the next test.
    goOn();
    await late;
  }
});

test('a cover photographed in a dead spot is sent once there is a connection, a refused one never', async () => {
  const { visit, leave } = await family.open({ mode: 'checkin' });
  family.service.between = () => Promise.reject(new Error('offline'));
  // Status 0 means that no answer came, so thunder is kept and sent later. A 400 is the service's
  // refusal, and moss is given up. Of two covers one is left, which is why the notice counts 1.
  for (const [cover, status] of [
    ['moss', 400],
    ['thunder', 0],
  ] as const) {
    const uri = await photoFile(coverPhoto(cover));
    addShot(visit, { id: cover, kind: 'cover', uri, status: 'deep', intent: 'checkin' });
    failShot(visit, cover, new ApiError(status, ''), '/scan');
  }
  leave();
  const { scanHandoff } = strings('zh').capsule;
  await waitFor(() => expect(getCapsuleState().notice?.title).toBe(scanHandoff(1)));
  family.service.between = null;
  await syncFresh();
  await waitFor(async () =>
    expect(await listScanDrafts()).toMatchObject([{ bookId: thunder, intent: 'checkin' }]),
  );
  expect(await listCoverTasks()).toEqual([]);
});

test('covers on a page’s chips outlast an app that ends unseen, and owe no reading twice', async () => {
  const { visit, shoot, leave } = await family.open({ mode: 'checkin' });
  await shoot(coverPhoto('thunder'));
  AppState.currentState = 'background';
  try {
    // The next book was also logged by its barcode.
    visit.put({ logged: new Set([moss]) });
    await shoot(coverPhoto('moss'));
    await resumeCoversInHand();
    const found = (await listScanDrafts()).map(({ bookId, intent }) => [bookId, intent]);
    expect(found).toEqual([
      [moss, undefined],
      [thunder, 'checkin'],
    ]);

    // A page that closes while the app is in the background leaves its covers to the inbox.
    const kept = () => kvGet('covers_in_hand');
    // The same shots in a new array count as a change of the visit. Waiting until the covers are
    // in the store again makes sure that the '[]' after leaving comes from the closing page and
    // isn't left over from before.
    visit.put({ shots: [...visit.get().shots] });
    await waitFor(async () => expect(await kept()).toContain('photoUri'));
    leave();
    await waitFor(async () => expect(await kept()).toBe('[]'));
  } finally {
    // `AppState` is shared by the tests in this file, so it is put back even after a failure.
    AppState.currentState = 'active';
  }
});

test('covers that could not be read are told on the way out, unless they are in sight', async () => {
  const { visit, leave } = await family.open({ mode: 'inventory' });
  for (let at = 0; at < 12; at++) {
    addShot(visit, {
      id: `${at}`,
      kind: 'cover',
      status: 'failed',
      error: `${at}`,
      lookup: at < 1,
    });
  }
  leave();
  const { coverJobFailedMany } = strings('zh').capsule;
  // Every error text is the shot's own number, so the detail '1' tells which of the twelve is
  // quoted: shot 1, not the lookup, which is shot 0. The count of 2 shows that the other failures
  // are left out.
  await waitFor(() =>
    expect(getCapsuleState().notice).toMatchObject({ title: coverJobFailedMany(2), detail: '1' }),
  );
});

test('a lookup that was confirmed comes back with its result when the service fails', async () => {
  const open = await family.open({ mode: 'read', shoot: 'cover' });
  const { visit } = open;
  await open.shoot(coverPhoto('thunder'));
  const [candidate] = visit.get().sheets.lookupCands!.candidates;
  family.service.between = () => Promise.reject(new Error('offline'));
  await pickMatchedBook(visit, candidate!);
  // The failed confirmation must give the candidates back: the shot returns to 'confirm_match' and
  // no page opens, so the same candidate can be picked again below.
  expect(visit.get().shots).toMatchObject([{ status: 'confirm_match' }]);
  expect(opened).toEqual([]);

  family.service.between = null;
  await pickMatchedBook(visit, candidate!);
  expect(opened).toMatchObject([{ pathname: '/book/[id]', params: { id: thunder } }]);
  expect(await listScanDrafts()).toEqual([]);
});

test('a lookup whose photo nobody has read says why', async () => {
  const { visit, shoot } = await family.open({ mode: 'read', shoot: 'cover' });
  family.service.between = () => Promise.resolve(answerOf(503));
  await shoot(coverPhoto('thunder'));
  await waitFor(() => expect(visit.get().shots[0]!.status).toBe('failed'));
  openShot(visit, visit.get().shots[0]!);
  expect(visit.get().sheets.found!.unsent).toBe(strings('zh').errors.requestFailed(503));
});

test('a cover that the catalogue does not show is read while the parent goes on', async () => {
  const open = await family.open({ mode: 'read', shoot: 'cover' });
  await open.shoot(plainPhoto());
  // The page goes back by itself once the photo has been handed on to be read, so the test polls
  // for the first navigation. Only Jest's time limit ends this loop if none comes.
  while (opened.length === 0) await new Promise((resolve) => setTimeout(resolve, 5));
  expect(opened).toEqual(['back']);
  expect(getCapsuleState().tasks).toHaveLength(1);
});

test('a second photo that has to be read leaves open what the first one has found', async () => {
  const { visit, shoot } = await family.open({ mode: 'read', shoot: 'cover' });
  await shoot(coverPhoto('thunder'));
  const base64 = await plainPhoto();
  const second = addShot(visit, { id: 'second', kind: 'cover', lookup: true, base64 });
  await readLookup(visit, second.id, null);
  // A lone photo that has to be read sends the page back, as in the test before. Here the first
  // photo's candidates are still open, and leaving would take the question away before it was
  // answered.
  expect(visit.get().sheets.lookupCands).not.toBeNull();
  expect(opened).toEqual([]);
});
