/*
 * Plays visits to the scan page without its screen: a test opens a visit, feeds it barcodes or
 * typed titles, and reads the outcome from the visit's state, the phone's database and the
 * service's. The tests share one scanning family, whose service they can change directly and whose
 * answers they can hold or refuse through `between`. What is written on one side reaches the other
 * with a sync, so the order of writing, syncing and scanning matters. Filing may go on after a
 * scan returns, hence the waits on `chain`, `underWay` and `waitFor`.
 */
import { waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';

import { getCapsuleState } from '@/capsule';
import { isWatchingIdentify } from '@/jobs/identify-watch';
import { listScanDrafts } from '@/jobs/scan-drafts';
import { resumeWaitingScans } from '@/jobs/waiting-scans';
import { cache } from '@/platform/files';
import { getAwayState, markAway, restoreFromAway } from '@/store/away';
import { getBookLocation, getEffectiveBookLocation, setBookLocation } from '@/store/book-places';
import { getDb } from '@/store/db';
import { kvGet } from '@/store/kv';
import { ensureLender } from '@/store/lenders';
import { createLocation, createSpot } from '@/store/locations';
import { findBookByIsbn } from '@/store/scanned-books';
import { getShelfSetId } from '@/store/set-shelving';
import { countShelfBooks, isOnShelf, takeOffShelf } from '@/store/shelf';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

import { updateBook } from '../../../service/books/catalogue';
import { ENTRIES, idOf, isbnOf } from '../../../service/catalogue/books';
import { queriesOf, scansOf, type Statement } from '../../../tests/bench/queries';
import { largeFamily, storeRows } from '../../../tests/support/large-family';
import { coverPhoto } from '../../../tests/support/photos';
import { openPhone } from '../../../tests/support/phone';
import { opened } from '../../../tests/support/router';
import { insert } from '../../../tests/support/rows';
import { scanningFamily, type ScanVisit } from '../../../tests/support/scan-visit';
import { startNotThis } from '../correct/not-this';
import { chooseSameIsbn, leaveSameIsbn } from '../correct/same-isbn';
import { namelessIsbn, submitTitle } from '../correct/typed-title';
import { skipPlace } from '../places/ask-place';
import { isAnyBorrowed, undoMoves } from '../places/file-book';
import { setCapture } from '../visit/capture';
import { closeScan } from '../visit/leave';
import { setMode } from '../visit/modes';
import { noteBefore } from '../visit/take-back';
import { handleBarcode } from './handle-barcode';
import { typeTitle } from './unknown-scan';

jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

/**
 * The key must name a catalogue entry that has an ISBN; the assertions only silence the type
 * checker.
 */
const isbn = (key: string) => isbnOf(ENTRIES.find((entry) => entry.key === key)!)!;
const [thunder, moss, lamps] = ['thunder', 'moss', 'lamps'].map(idOf) as [string, string, string];
/**
 * A whole bookcase: its `shelfId` is its own id, unlike that of a spot, which points to the
 * bookcase around it. Tests with a lender override `kind`.
 */
const place = (id: string) => ({ id, name: id, kind: 'home' as const, thumb: null, shelfId: id });
const twoPlaces = async () =>
  [await createLocation('A', 'x'), await createLocation('B', 'x')] as const;

const family = scanningFamily();
const unclear = '9799900000018';
/**
 * The service then knows two books with the same barcode, so a scan of it can't be settled without
 * asking. The first parameter fills SET, the other two fill IN.
 */
const shareBarcode = () =>
  family.service.service.db.run(
    'UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)',
    ...[unclear, moss, lamps],
  );

test('a batch ends on the shelf, with what nobody knows and what was scanned offline', async () => {
  const { visit, scan } = await family.open({ mode: 'inventory' });
  await scan(isbn('thunder'));
  await scan('9799900000018');
  // From here on requests fail, so the next two scans have to be counted without an answer.
  // `pending: 0` below shows that they don't wait for the connection.
  family.service.between = () => Promise.reject(new Error('offline'));
  await scan(isbn('moss'));
  await scan('9799900000025');
  expect(visit.get()).toMatchObject({ scanned: 4, pending: 0, last: { title: '待识别' } });
  // The connection must be back before the sync, or the books scanned offline would not reach the
  // service's table that is read next.
  family.service.between = null;
  await syncFresh();
  const shelved = family.service.service.db.all(
    `SELECT book_id FROM rows WHERE tab = 'family_books'`,
  );
  // One known book, one unknown and two scanned offline make four rows.
  expect(shelved).toHaveLength(4);
});

test('a batch outlasts the app, from each scan until its book stands there or is asked about', async () => {
  const { visit } = await family.open({ mode: 'inventory' });
  const [shelf] = await twoPlaces();
  const first = isbn('thunder');
  shareBarcode();
  // A promise runs its executor at once, so `answerAll` is already the real resolver when
  // `between` starts to hold answers back.
  let answerAll = () => {};
  const held = new Promise<void>((resolve) => (answerAll = resolve));
  family.service.between = (_, answer) => held.then(answer);
  visit.put({ place: place(shelf) });
  for (const code of [first, unclear]) {
    // `handleBarcode` is called directly, with the lock opened by hand, so that both codes are
    // taken while the service is still silent.
    visit.code.locked = false;
    await handleBarcode(visit, code);
  }
  const waiting = async () => JSON.parse((await kvGet('waiting_scans'))!);
  const places = [shelf, shelf];
  // Both scans must be stored before any answer has come, together with the place chosen for them;
  // otherwise closing the app now would lose them.
  await waitFor(async () =>
    expect(await waiting()).toMatchObject([
      { isbn: first, places },
      { isbn: unclear, places },
    ]),
  );
  answerAll();
  await visit.chain;
  // The first book is filed and drops out of the list. The second stays, because nobody has said
  // yet which of the two books it is.
  expect(await waiting()).toMatchObject([{ isbn: unclear }]);
  // Leaving the question open turns the scan into a draft to pick from later, and only that ends
  // its waiting.
  await leaveSameIsbn(visit);
  await waitFor(async () => expect(await waiting()).toEqual([]));
  expect(await listScanDrafts()).toMatchObject([{ kind: 'pick', isbn: unclear }]);
});

test.each([
  [
    'somebody says which one it is, and the service takes its time',
    async ({ visit }: ScanVisit) => {
      let answerAll = () => {};
      const held = new Promise<void>((resolve) => (answerAll = resolve));
      family.service.between = (_, answer) => held.then(answer);
      // Not awaited here: the service's answer is held until `answerAll` is called below, so
      // waiting now would block the test.
      const choosing = chooseSameIsbn(visit, visit.get().sheets.sameIsbn!.candidates[0]!);
      await waitFor(() => expect(visit.get().busy).not.toBeNull());
      // The choice is made but not yet filed, so the scan must still be stored at this moment.
      expect(await kvGet('waiting_scans')).toContain(unclear);
      answerAll();
      await choosing;
    },
  ],
  [
    'a notice leads to another page',
    async ({ leave }: ScanVisit) => {
      leave();
      // Leaving closes the page with its question unanswered. Resuming finds the stored scan and
      // makes a draft of it.
      await resumeWaitingScans();
      expect(await listScanDrafts()).toMatchObject([{ kind: 'pick', isbn: unclear }]);
    },
  ],
])('a scan that may mean two books is kept while %s', async (_, goOn) => {
  const open = await family.open({ mode: 'inventory' });
  shareBarcode();
  await open.scan(unclear);
  await goOn(open);
  // The list is kept as JSON text, so a finished list reads as empty brackets rather than as a
  // missing value.
  expect(await kvGet('waiting_scans')).toBe('[]');
});

test('a book that the family has is found without the service, and without reading the shelf', async () => {
  const library = largeFamily({ books: 300, readings: 300, lists: 1, children: 1 });
  await storeRows(await getDb(), library);
  const book = library.books![0]!;
  let answerAll = () => {};
  const held = new Promise<void>((resolve) => (answerAll = resolve));
  // The answers stay held during both scans, so whatever is found must come from the phone's own
  // rows.
  family.service.between = (_, answer) => held.then(answer);
  const found: unknown[] = [];
  const queries: Statement[] = [];
  for (const mode of ['inventory', 'checkin'] as const) {
    const { visit, scan } = await family.open({ mode });
    queries.push(...(await queriesOf(() => scan(book.isbn as string))));
    // A batch reports the book as its last scan, while a check-in shows it in a sheet; whichever
    // is there gives the id.
    found.push(visit.get().last?.bookId ?? visit.get().sheets.checkin?.book.id);
  }
  // Let go before the checks, so that a failing one doesn't leave requests hanging.
  answerAll();
  expect(found).toEqual([book.id, book.id]);
  // The statements of both modes are examined together; an empty list means that none of them
  // reads through a whole table.
  expect((await Promise.all(queries.map(scansOf))).flat()).toEqual([]);
});

describe('where nobody reads covers', () => {
  const { byHand } = currentStrings();
  const unknown = '9799900000018';
  // The first scan adds the book. Then the service is made to have given up on it, and the second
  // scan meets a book known to have no title, which brings up the banner.
  const scanTwice = async ({ visit, scan }: ScanVisit) => {
    await scan(unknown);
    const { db } = family.service.service;
    const { id } = (await findBookByIsbn(unknown))!;
    // The service has looked for the book and found nothing.
    db.run('DELETE FROM later');
    updateBook(db, id, { ai_status: 'none' });
    // The phone learns with this sync that the search has ended; without it, the second scan would
    // still see a book being looked up.
    await syncFresh();
    await scan(unknown);
    return visit.get().banner!;
  };
  beforeEach(async () => {
    // Switched before the sync, so that the phone has heard from the changed service by the time a
    // test opens the page.
    family.service.service.dev = false;
    await syncFresh();
  });

  test('a book that no catalogue knows gets its title by hand, and keeps its barcode', async () => {
    const open = await family.open({ mode: 'inventory' });
    const { text, action } = await scanTwice(open);
    expect(text).toBe(byHand.unknown);
    // The same barcode was scanned twice, yet it is one book in the count.
    expect(open.visit.get().scanned).toBe(1);
    action!.onPress();
    await submitTitle(open.visit, '小熊的一天');
    expect(await findBookByIsbn(unknown)).toMatchObject({ title: '小熊的一天' });
    // This service has no language model: it can't read covers, and doesn't evaluate books. So the
    // app waits for nothing more.
    const { id: bookId } = (await findBookByIsbn(unknown))!;
    await waitFor(async () => expect(await isWatchingIdentify(bookId)).toBe(false));
    await waitFor(() => expect(getCapsuleState().tasks).toEqual([]), { timeout: 3000 });

    // The parent says that it was another book, and is asked for the right title.
    open.visit.put({ place: place('shelf') });
    const notThis = { bookId, isbn: unknown, mode: 'inventory', draftId: null } as const;
    await startNotThis(open.visit, notThis, { place: place('shelf') });
    // The naming sheet carries the correction along, so the title typed next belongs to it, and
    // the capture stays on barcodes instead of asking for a cover.
    expect(open.visit.get()).toMatchObject({ capture: 'barcode', sheets: { naming: { notThis } } });
  });

  test('without a camera, one ISBN after another can be typed instead of a title', async () => {
    const { visit } = await family.open({ mode: 'inventory' });
    typeTitle(visit);
    // The second ISBN is typed with a label and a hyphen: a leading 979 becomes "ISBN 979-". It
    // must still be read as the same number.
    for (const typed of [isbn('moss'), isbn('thunder').replace(/^979/, 'ISBN 979-')]) {
      await submitTitle(visit, typed);
    }
    await visit.chain;
    expect(visit.get()).toMatchObject({ scanned: 2, last: { bookId: thunder } });

    // The barcode for the price of a Japanese book becomes no book with that title.
    await submitTitle(visit, '1928771009000');
    // The page goes on asking, so the number was taken neither as a title nor as a finished entry.
    expect(visit.isAsking).toBe(true);
  });

  test.each([
    ['nobody knows', '9780333710937'],
    ['is still looked up', unknown],
  ])('without a camera, the title after an ISBN that %s is its book’s', async (_, code) => {
    const { visit } = await family.open({ mode: 'inventory' });
    // Only the second row has a service that goes on looking; in the first row the search can end
    // without a result.
    family.service.service.dev = code === unknown;
    typeTitle(visit);
    await submitTitle(visit, code);
    // The sheet remembers the ISBN that has no title yet, which is how the next typed text finds
    // its book.
    expect(namelessIsbn(visit.get(), visit.get().sheets.naming!)).toBe(code);
    await submitTitle(visit, '小熊的一天');
    await visit.chain;
    expect(await findBookByIsbn(code)).toMatchObject({ title: '小熊的一天' });
    // The ISBN and the title were two entries but are one book, so the count is 1 and not 2.
    expect(visit.get().scanned).toBe(1);
  });

  test('the title after an ISBN is its book’s, also if the page closes before that is filed', async () => {
    const { visit, leave } = await family.open({ mode: 'inventory' });
    let answerAll = () => {};
    const held = new Promise<void>((resolve) => (answerAll = resolve));
    family.service.between = (_, answer) => held.then(answer);
    typeTitle(visit);
    // This returns although the service's answers are held: typing on must not wait for the
    // lookup.
    await submitTitle(visit, unknown);
    // Kept as a promise, so that the page can close while the title is still on its way; the
    // answer is released only after that.
    const naming = submitTitle(visit, '小熊的一天');
    leave();
    answerAll();
    await naming;
    expect(await findBookByIsbn(unknown)).toMatchObject({ title: '小熊的一天' });
  });

  test('a book that is typed in belongs to whom its batch is borrowed from', async () => {
    const { id: library } = await ensureLender('Library');
    const { visit } = await family.open({ mode: 'inventory' });
    visit.put({ place: { ...place(library), kind: 'lender' } });
    typeTitle(visit);
    await submitTitle(visit, '小熊的一天');
    expect(await getBookLocation(visit.get().last!.bookId!)).toMatchObject({ id: library });

    // The books that follow are not borrowed, but the family's own.
    skipPlace(visit);
    typeTitle(visit);
    await submitTitle(visit, '小熊的一夜');
    expect(await getBookLocation(visit.get().last!.bookId!)).toBeNull();
    visit.put({ place: place('shelf') });
    skipPlace(visit);
    expect(visit.get().place).toMatchObject({ id: 'shelf' });
  });

  test('a child leaves the title to its parents', async () => {
    const open = await family.open({ mode: 'inventory' });
    // The other permissions are kept, so that being a child is the sole difference from the first
    // test of this group.
    open.visit.put({ access: { ...open.visit.get().access, isChild: true } });
    expect(await scanTwice(open)).toEqual({ text: byHand.unknownForChild, action: null });
  });
});

test('a barcode that stays in view, or lies there under a sheet, is one sighting', async () => {
  const { visit, scan } = await family.open({ mode: 'checkin' });
  await scan(isbn('thunder'));
  expect(visit.get().sheets.checkin?.book.id).toBe(thunder);
  visit.code.locked = false;
  // The barcode now seems to have been handled a minute ago. The sighting that follows renews this
  // time, because the sheet still lies over the barcode.
  visit.code.handled[0]!.at -= 60_000;
  await handleBarcode(visit, isbn('thunder'));
  visit.put({ sheets: { ...visit.get().sheets, checkin: null } });
  // With the sheet just closed, the time is a moment old and the book isn't offered again. Had it
  // not been renewed, it would be 60 seconds old and open the sheet.
  await handleBarcode(visit, isbn('thunder'));
  expect(visit.get().sheets.checkin).toBeNull();
  // After 2.5 seconds out of view, the same barcode counts as a new sighting.
  visit.code.handled[0]!.at -= 2500;
  await handleBarcode(visit, isbn('thunder'));
  expect(visit.get().sheets.checkin?.book.id).toBe(thunder);
});

test('only of a book that nobody knows does the camera’s photo stay', async () => {
  const { visit, scan } = await family.open({ mode: 'inventory' });
  const codes = [isbn('baleine'), '9799900000018'];
  const photos = codes.map((code) => `Camera/${code}.jpg`);
  for (const [at, code] of codes.entries()) {
    // Both codes get the same picture, so what happens to a photo can depend only on whether its
    // book is known.
    await cache.write(photos[at]!, await coverPhoto('thunder'));
    const uri = await cache.uri(photos[at]!);
    visit.views.camera = () => ({ takePictureAsync: async () => ({ uri }) }) as never;
    await scan(code);
  }
  // The deletion may come after the scan has returned, so it is waited for before checking that
  // the other photo is still there.
  await waitFor(async () => expect(await cache.uri(photos[0]!)).toBeNull());
  expect(await cache.uri(photos[1]!)).not.toBeNull();
});

test('a scanned book goes to the place that was chosen then, whatever is chosen since', async () => {
  const [first, second] = await twoPlaces();
  const { visit, scan } = await family.open({ mode: 'inventory' });
  visit.put({ place: place(first) });
  // Changes the place and the mode at the first moment when the scan is taken but not yet filed.
  const stop = visit.state.subscribe(() => {
    if (visit.get().pending === 0) return;
    // Must come before the change: `put` informs subscribers while the scan is still pending, and
    // this one would call itself again and again.
    stop();
    visit.put({ place: place(second) });
    setMode(visit, 'read');
  });
  await scan(isbn('thunder'));
  expect(await getBookLocation(thunder)).toMatchObject({ id: first });
});

test('where the batch goes is asked again once its bookcase is given up, not for a spot', async () => {
  const hall = await createLocation('Hall', 'x');
  const spot = await createSpot(hall, { x: 0, y: 0, w: 1, h: 0.5 });
  const dad = await openPhone(family.service);
  // The bookcase and its spot have to be on the service before the other phone can receive and
  // delete them.
  await syncFresh();
  await dad.signIn('13800000001');
  const { visit, scan } = await family.open({ mode: 'inventory' });
  const place = { id: spot, name: 'Hall › 1', thumb: null, photoKey: hall, shelfId: hall };
  visit.put({ place: { ...place, kind: 'home' } });
  // The other phone fetches the place, deletes it and uploads that, then this phone fetches the
  // deletion. The prompt is cleared last, so that one seen afterwards comes from this scan.
  const scanAfter = async (id: string, key: string) => {
    await dad.syncs();
    await dad.places.deleteLocation(id);
    await dad.syncs();
    await syncFresh();
    visit.put({ placePrompt: null });
    await scan(isbn(key));
    return visit.get();
  };
  expect((await scanAfter(spot, 'thunder')).placePrompt).toBeNull();
  // The spot is gone but its bookcase still stands, so the book goes there through `shelfId` and
  // nothing is asked.
  expect(await getBookLocation(thunder)).toMatchObject({ id: hall });
  const { shelved } = currentStrings().scan;
  const asked = { place: null, placePrompt: 'loc', last: { sub: shelved } };
  expect(await scanAfter(hall, 'moss')).toMatchObject(asked);
  const id = await createLocation('Bedroom', 'x');
  // The book scanned without a place is still waiting for one: choosing the new bookcase files it
  // there, too.
  visit.put({ place: { ...place, kind: 'home', id } });
  await Promise.all(visit.underWay);
  expect(await getBookLocation(moss)).toMatchObject({ id });
  dad.close();
});

test('a gift box takes in a book that stands there by itself, and lets go of it when it was another one', async () => {
  const came = { created_at: '2024-05-01 10:00:00', dirty: 1 };
  // The book stands on the shelf as a row of its own before the box that contains it is scanned.
  await insert('family_books', { id: 'moss', book_id: moss, ...came });
  await syncFresh();
  const { visit, scan } = await family.open({ mode: 'inventory' });
  const [bookId, code] = [idOf('giggle-box'), isbn('giggle-box')];
  await scan(code);
  expect(await getShelfSetId(moss)).toBe(bookId);
  const notThis = { bookId, isbn: code, mode: 'inventory', draftId: null } as const;
  await startNotThis(visit, notThis, { taken: { bookId, wasNew: true }, place: null });
  // The box came with this scan, so it leaves again. The one book left is the one that was there
  // before, now without a set.
  expect([await countShelfBooks(), await getShelfSetId(moss)]).toEqual([1, null]);
});

describe('books that the family knew before', () => {
  let library: string;
  let places: readonly [string, string];
  const correct = async ({ visit }: ScanVisit, key: string) => {
    // Read before the correction starts, which may replace the last scan. A missing `wasNew` means
    // that the family had the book already.
    const { wasNew = false } = visit.get().last!;
    const bookId = idOf(key);
    const notThis = { bookId, isbn: isbn(key), mode: 'inventory', draftId: null } as const;
    await startNotThis(visit, notThis, { taken: { bookId, wasNew }, place: null });
    // Back to barcodes, so that a test can scan the next book right after a correction.
    setCapture(visit, 'barcode');
  };
  beforeEach(async () => {
    const { scan, leave } = await family.open({ mode: 'inventory' });
    for (const key of ['thunder', 'moss']) await scan(isbn(key));
    // This visit ends before the books get their places, so a test's own visit begins with these
    // as the state to return to.
    leave();
    places = await twoPlaces();
    library = (await ensureLender('Library')).id;
    await setBookLocation(thunder, places[0]);
    await markAway(moss, 'returned', library);
  });

  test('stand, or are away, as before when the scan was of another one', async () => {
    const before = await getAwayState(moss);
    const open = await family.open({ mode: 'inventory' });
    open.visit.put({ place: place(places[1]) });
    // One book stands elsewhere, one is away and one is new to the family, so a correction has to
    // move back, send away and remove.
    for (const key of ['thunder', 'moss', 'lamps']) {
      await open.scan(isbn(key));
      await correct(open, key);
    }
    expect(await getBookLocation(thunder)).toMatchObject({ id: places[0] });
    expect(await getAwayState(moss)).toEqual(before);
    expect(await isOnShelf(lamps)).toBe(false);
    expect(open.visit.get().moved.size).toBe(0);
  });

  test('of which the family’s copy has a barcode of its own are added again, or go back', async () => {
    const code = '9799900000032';
    const printed = { field: 'printed_isbn', value: code };
    await insert('family_book_facts', { id: 'fact', book_id: moss, ...printed, dirty: 1 });
    await syncFresh();
    const before = await getAwayState(moss);
    const open = await family.open({ mode: 'inventory' });
    await open.scan(code);
    // The family's own fact leads from this barcode to the book. As that was away, it is reported
    // as shelved again and not as moved.
    expect(open.visit.get().last).toMatchObject({
      bookId: moss,
      sub: currentStrings().scan.shelved,
    });
    await correct(open, 'moss');
    expect(await getAwayState(moss)).toEqual(before);
  });

  test('stay when their set was scanned wrongly, which leaves with what came with it', async () => {
    const atHome = await countShelfBooks();
    const open = await family.open({ mode: 'inventory' });
    open.visit.put({ place: place(places[0]) });
    for (const key of ['flap-hat', 'flaps']) await open.scan(isbn(key));
    // The single book counts as one of the six: the box adds itself and the four others that were
    // missing.
    expect(await countShelfBooks()).toBe(atHome + 6);
    // Notes this book as it stands now, as if it had been there before the box was scanned, so the
    // correction must spare it.
    await noteBefore(open.visit, [idOf('flap-bowl')]);
    await correct(open, 'flaps');
    expect(await isOnShelf(idOf('flaps'))).toBe(false);
    // Of the six, four leave. The book scanned by itself and the one just noted remain, now with
    // the place as their own.
    expect(await countShelfBooks()).toBe(atHome + 2);
    for (const key of ['flap-hat', 'flap-bowl']) {
      expect(await getBookLocation(idOf(key))).toMatchObject({ id: places[0] });
    }
    await open.scan(isbn('flaps'));
    expect(await countShelfBooks()).toBe(atHome + 6);
  });

  test('of a borrowed box come back with it, and leave with it when it was another one', async () => {
    const open = await family.open({ mode: 'inventory' });
    await open.scan(isbn('flaps'));
    const atHome = await countShelfBooks();
    await takeOffShelf(idOf('flap-hat'));
    // Dates the removal well before the box goes back, so this book can't be mistaken for one that
    // left together with it.
    await (
      await getDb()
    ).run(`UPDATE family_books SET away_at = '2024-05-01 10:00:00' WHERE deleted`);
    await markAway(idOf('flap-bowl'), 'lost');
    await markAway(idOf('flaps'), 'returned', library);
    await open.scan(isbn('flaps'));
    // Four of the six come back. The book taken off earlier and the lost one did not leave with
    // the box, so they stay away.
    expect(await countShelfBooks()).toBe(atHome - 2);
    await correct(open, 'flaps');
    expect(await countShelfBooks()).toBe(atHome - 6);
    expect(await getAwayState(idOf('flap-socks'))).toMatchObject({ reason: 'returned' });
    // The order matters: the box is first brought home and then taken off, so it ends up removed
    // by hand instead of returned.
    for (const leave of [restoreFromAway, takeOffShelf]) await leave(idOf('flaps'));
    await open.scan(isbn('flaps'));
    expect(await countShelfBooks()).toBe(atHome - 2);

    await markAway(idOf('flaps'), 'returned', library);
    for (const key of ['flap-hat', 'flaps']) await open.scan(isbn(key));
    await correct(open, 'flaps');
    // Scanned by itself before the box, this book is not given the lender's place when the box
    // goes away again.
    expect(await getEffectiveBookLocation(idOf('flap-hat'))).toBeNull();
  });

  test('stay the family’s own when a box is borrowed that has them, too', async () => {
    const { visit, scan } = await family.open({ mode: 'inventory' });
    await scan(isbn('flap-hat'));
    await setBookLocation(idOf('flap-hat'), places[0]);
    visit.put({ place: { ...place(library), kind: 'lender' } });
    await scan(isbn('flaps'));
    const stands = ['flap-hat', 'flap-socks'].map(idOf).map(getEffectiveBookLocation);
    // The family's own book keeps its bookcase, while one that came with the box is where the box
    // is: at the lender.
    expect((await Promise.all(stands)).map((one) => one?.location.id)).toEqual([
      places[0],
      library,
    ]);
  });

  test('of a box that went back without them come with it, as often as it is scanned', async () => {
    const [created_at, away_at] = ['2024-04-01 10:00:00', '2024-05-01 10:00:00'];
    // Only the box has a row, already deleted and returned; its books have none, so a scan can't
    // restore them from rows of their own.
    const gone = { created_at, away_at, away_reason: 'returned', deleted: 1, dirty: 1 };
    await insert('family_books', { id: 'box', book_id: idOf('flaps'), ...gone });
    await syncFresh();
    const atHome = await countShelfBooks();
    const open = await family.open({ mode: 'inventory' });
    await open.scan(isbn('flaps'));
    await syncFresh();
    await correct(open, 'flaps');
    expect(await countShelfBooks()).toBe(atHome);
    await open.scan(isbn('flaps'));
    // The correction in between must not use up what the scan relies on: the box and its five
    // books come a second time.
    expect(await countShelfBooks()).toBe(atHome + 6);
  });

  test('keep what an earlier scan has rightly changed', async () => {
    const open = await family.open({ mode: 'inventory' });
    open.visit.put({ place: place(places[1]) });
    for (const key of ['thunder', 'moss']) await open.scan(isbn(key));
    // The second round starts from the new place, so its corrections lead back there and not to
    // where the books stood before the visit.
    for (const key of ['thunder', 'moss']) {
      await open.scan(isbn(key));
      await correct(open, key);
      expect(await getBookLocation(idOf(key))).toMatchObject({ id: places[1] });
    }
    // The first round's moves are still listed, in the order of scanning, so they can still be
    // undone.
    expect([...open.visit.get().moved.keys()]).toEqual([thunder, moss]);
  });

  test('stand with their set again when the move is undone', async () => {
    const { visit, scan } = await family.open({ mode: 'inventory' });
    for (const key of ['flaps', 'flap-hat']) await scan(isbn(key));
    // The box and one of its books get a place of their own; the other book has none and stands
    // where the box stands.
    for (const key of ['flaps', 'flap-socks']) await setBookLocation(idOf(key), places[0]);
    visit.put({ place: place(places[1]) });
    for (const key of ['flap-hat', 'flaps']) await scan(isbn(key));
    expect(visit.get().last?.sub).toContain('A');
    const whereIs = async (key: string) => (await getEffectiveBookLocation(idOf(key)))?.location.id;
    expect(await whereIs('flap-socks')).toBe(places[1]);
    await undoMoves(visit);
    // Undoing must not pin this book to the old place: it follows its box again, as it did before.
    expect(await getEffectiveBookLocation(idOf('flap-hat'))).toMatchObject({ inherited: true });
    for (const key of ['flap-hat', 'flap-socks']) expect(await whereIs(key)).toBe(places[0]);
  });

  test('get their place back when the move is undone, and stay at home', async () => {
    const { visit, scan } = await family.open({ mode: 'inventory' });
    visit.put({ place: place(places[1]) });
    for (const key of ['thunder', 'moss', 'lamps']) await scan(isbn(key));
    // The third book is new and had no earlier place, so there is no move to undo and it stays
    // where it was put.
    expect([...visit.get().moved.keys()]).toEqual([thunder, moss]);
    await undoMoves(visit);
    expect(await getBookLocation(thunder)).toMatchObject({ id: places[0] });
    expect(await getBookLocation(moss)).toMatchObject({ id: library });
    expect(await getBookLocation(lamps)).toMatchObject({ id: places[1] });
  });

  test('are told to have moved, and the page closes only when it is in front', async () => {
    const { visit, scan } = await family.open({ mode: 'inventory' });
    visit.put({ place: place(places[1]) });
    await scan(isbn('thunder'));
    expect(visit.get().last?.sub).toContain('A');
    expect([...visit.get().moved.keys()]).toEqual([thunder]);
    expect(await isAnyBorrowed(visit)).toBe(false);
    visit.put({ place: { ...place(library), kind: 'lender' } });
    await scan(isbn('thunder'));
    // The lender is no longer the chosen place, so the answer below has to come from the books
    // scanned in this visit.
    skipPlace(visit);
    expect(await isAnyBorrowed(visit)).toBe(true);
    // Presses the first button as soon as the question appears, so closing goes on without anybody
    // there.
    const asked = jest.spyOn(Alert, 'alert').mockImplementation((...[, , buttons]) => {
      buttons![0]!.onPress!();
    });
    // A parent in a hurry taps the way out twice.
    await closeScan(visit);
    visit.put({ moved: new Map([[thunder, null]]) });
    await Promise.all([closeScan(visit), closeScan(visit)]);
    // One question for the first closing and one for the two that ran together, which makes two
    // and not three.
    expect(asked).toHaveBeenCalledTimes(2);
    asked.mockRestore();
    // Forgets the navigation of the closings above, so that what is recorded from here on belongs
    // to the page in the background.
    opened.length = 0;
    visit.focused = false;
    await closeScan(visit);
    expect(opened).toEqual([]);
    visit.focused = true;
    // Closing was put off while the page was not in front, and this callback catches up on it. If
    // none had been left, nothing would open and the last check would fail.
    visit.onReturn?.();
    expect(opened).toEqual(['back']);
  });
});
