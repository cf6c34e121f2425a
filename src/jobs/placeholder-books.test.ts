/*
 * Checks how the records of a scanned placeholder reach the book that takes its place, with a real
 * local store on one side and a test service on the other. Each test starts from one synced
 * placeholder that has a reading, a note and a scan shot, and then bends the traffic through
 * `service.between`, which can fail a request, hold back its answer or let it pass. Moves that
 * can't be finished at once wait in the stored `placeholder_retirements` list, so several tests
 * restore the connection, sync, and loop until that list is empty before they look at the tables.
 * The tables are read directly, by the book ids of their undeleted rows.
 */
import { lookupBook, retirePlaceholderInto } from '@/api/scanning';
import { getBookLocation, setBookLocation } from '@/store/book-places';
import { getDb } from '@/store/db';
import { addFamilyNote } from '@/store/family-notes';
import { kvGet } from '@/store/kv';
import { createLocation } from '@/store/locations';
import { addReadingLog } from '@/store/reading-logs';
import { getScanShot, saveScanShot } from '@/store/scan-shots';
import { addLocalBook } from '@/store/scanned-books';
import { shelfBatchSlots, sync, syncFresh, waitForSyncIdle } from '@/sync';

import { insertBook, updateBook } from '../../service/books/catalogue';
import { ENTRIES, idOf, isbnOf } from '../../service/catalogue/books';
import { openPhone } from '../../tests/support/phone';
import { rowsOf } from '../../tests/support/rows';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { claimVolumeForPlaceholder, retirePlaceholderBook } from './placeholder-books';
import { resolveScannedIsbn } from './scanned-isbn';

/** This book is in no book list, so a sync doesn't bring it before a test uses it. */
const stone = idOf('stone');
let service: TestService;
let placeholder: string;

// The placeholder's id is read from the table after the sync, because a sync can replace the id
// that a book got on this phone.
beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await addLocalBook({ isbn: '9799900000018', title: '待识别' });
  await syncFresh();
  placeholder = (await rowsOf<{ id: string }>('books', `isbn = '9799900000018'`))[0]!.id;
  await addReadingLog(placeholder, null, 12);
  await addFamilyNote(placeholder, '还想再读一遍', false);
  await saveScanShot(placeholder, 'frame');
});
// `retirePlaceholderBook` ends with a sync that it doesn't await, so the service may close only
// when that has come to rest.
afterEach(async () => {
  await waitForSyncIdle();
  await service.close();
});

/**
 * Duplicates stay in the result: two readings of one book give its id twice, which is how the
 * tests count them.
 */
const live = async (table: string) =>
  (await rowsOf(table, 'deleted = 0')).map((row) => row.book_id);
/**
 * A matching request fails without `answer` being called, and others pass. Each call replaces the
 * whole rule, so only one path part is refused at a time.
 */
const refuse = (part: string) => {
  service.between = ({ path }, answer) =>
    path.includes(part) ? Promise.reject(new Error('connection reset')) : answer();
};

test('what was read and noted moves to the real book, or stays until it can', async () => {
  refuse('retire-into');
  const db = await getDb();
  // The trigger makes the note's update fail. `moveEverything` has moved the readings by then, so
  // finding them with the placeholder afterwards shows that the transaction was undone as a whole.
  await db.exec(
    `CREATE TRIGGER busy BEFORE UPDATE ON family_notes BEGIN SELECT RAISE(ABORT, 'busy'); END`,
  );
  await retirePlaceholderBook(placeholder, stone);
  expect(await live('reading_logs')).toEqual([placeholder]);
  expect(await live('family_books')).toEqual([placeholder]);

  // The sync left over from the retirement has to end while the trigger still stands, or the
  // delayed move could succeed too early. Later, the first `syncFresh` sets off that move without
  // its result being awaited, hence a second one.
  await waitForSyncIdle();
  await db.exec('DROP TRIGGER busy');
  service.between = null;
  await syncFresh();
  await syncFresh();
  expect(await live('reading_logs')).toEqual([stone]);
  expect(await live('family_notes')).toEqual([stone]);
  expect(await live('family_books')).toEqual([]);
});

test.each(['picked another one', 'typed a title'])(
  'a known book keeps its readings where one parent has said that it is the scanned one, and the other has %s, though no answer comes',
  async (said) => {
    const isbn = '9780140000047';
    const caps = { title: 'Caps', isbn, meta_source: 'openlibrary' };
    const { id: known } = insertBook(service.service, caps);
    await resolveScannedIsbn(isbn);
    await addReadingLog(known);
    await syncFresh();
    // This tells the service directly, as another phone would, so no local records are moved. The
    // sync after it makes the placeholder's id an older id of `known`.
    await retirePlaceholderInto(placeholder, known);
    await syncFresh();
    const isTyped = said === 'typed a title';
    const other = isTyped ? (await addLocalBook({ isbn: null, title: 'Hats' })).id : stone;
    refuse('retire-into');
    await retirePlaceholderBook(placeholder, other);
    // One reading comes from the setup and one was added to `known` above. As the placeholder is
    // now a named book and the service can't be heard, `isAnother` holds back the local move, and
    // the retirement is only stored.
    expect(await live('reading_logs')).toEqual([known, known]);

    await waitForSyncIdle();
    service.between = null;
    await syncFresh();
    // The stored entry goes once the service has answered. If it had agreed, both readings would
    // have moved to `other`.
    while (await delayedAre('[{')) await service.idle();
    await syncFresh();
    expect(await live('reading_logs')).toEqual([known, known]);
  },
);

test('a placeholder that the sync turns into the real book needs no move any more', async () => {
  const db = await getDb();
  // The barcode is that of `stone` itself, so the sync gives the pending book the id of `stone`.
  // The stored move then has the same `from` and `to`, and `onBooksRenamed` drops it.
  const isbn = isbnOf(ENTRIES.find(({ key }) => key === 'stone')!);
  const pending = await addLocalBook({ isbn, title: '待识别' });
  await db.exec(
    `CREATE TRIGGER busy BEFORE UPDATE ON family_books BEGIN SELECT RAISE(ABORT, 'busy'); END`,
  );
  refuse('sync');
  await retirePlaceholderBook(pending.id, stone);
  await waitForSyncIdle();
  await db.exec('DROP TRIGGER busy');
  service.between = null;
  await syncFresh();
  await syncFresh();
  await service.idle();
  expect(await live('family_books')).toContain(stone);
});

test('a placeholder that the service has yet to hear of gives up its readings too', async () => {
  refuse('retire-into');
  const { id } = await addLocalBook({ isbn: '9799900000100', title: '待识别' });
  await addReadingLog(id);
  await retirePlaceholderBook(id, stone);
  service.between = null;
  await syncFresh();
  // The first reading belongs to the placeholder of the setup, and the second was moved on this
  // phone without waiting for the service.
  expect(await live('reading_logs')).toEqual([placeholder, stone]);
  expect(await live('family_books')).toEqual([placeholder]);
});

test('a barcode whose title is typed without a connection stands for that book from then on', async () => {
  service.between = () => Promise.reject(new Error('offline'));
  await setBookLocation(placeholder, await createLocation('Hall', ''));
  const typed = await addLocalBook({ isbn: null, title: 'Hats' });
  // With no answer, the records and the barcode move locally at once, and the retirement is stored
  // so that the service hears of it later.
  await retirePlaceholderBook(placeholder, typed.id);
  service.between = null;
  await syncFresh();
  while (await delayedAre('[{')) await service.idle();
  const scanned = await resolveScannedIsbn('9799900000018');
  expect(scanned).toMatchObject({ title: 'Hats', status: 'resolved' });
  expect(await live('family_books')).toEqual([scanned.bookId]);
  expect(await getBookLocation(scanned.bookId)).toMatchObject({ name: 'Hall' });
});

test.each([
  ['without a connection', false],
  ['before, and was unknown then', true],
])(
  'a book whose title is typed without a connection stands there once, though its barcode has another name: scanned %s',
  async (_, isKnown) => {
    const isbn = isKnown ? '9799900000018' : '9780140000047';
    const name = { title: 'Caps', meta_source: 'openlibrary', family_id: null };
    // Both branches write to the service's own database, so the phone doesn't learn the name
    // “Caps” before it is connected again.
    if (isKnown) updateBook(service.service.db, placeholder, name);
    else insertBook(service.service, { ...name, isbn });
    service.between = () => Promise.reject(new Error('offline'));
    const { bookId } = await resolveScannedIsbn(isbn);
    const typed = await addLocalBook({ isbn: null, title: 'Hats' });
    await retirePlaceholderBook(bookId, typed.id);
    if (!isKnown) expect(await resolveScannedIsbn(isbn)).toMatchObject({ bookId: typed.id });
    expect(await rowsOf('books', `title = '待识别' AND isbn IS NULL`)).toEqual([]);

    service.between = null;
    await syncFresh();
    while (await delayedAre('[{')) await service.idle();
    await syncFresh();
    const scanned = await resolveScannedIsbn(isbn);
    expect(scanned).toMatchObject({ title: 'Hats', isNew: false });
    // When the barcode is a new one, the placeholder of the setup is not involved and stays on the
    // shelf as a second book.
    const others = isKnown ? [] : [placeholder];
    expect(await live('family_books')).toEqual([...others, scanned.bookId]);
  },
);

test('a barcode whose title two parents have typed is one book, and nothing is left of it', async () => {
  const isbn = '9799900000100';
  const dad = await openPhone(service);
  await dad.signIn('13800000001');
  await dad.books.addLocalBook({ isbn, title: 'Hat' });
  await dad.syncs();
  dad.close();
  service.between = () => Promise.reject(new Error('offline'));
  const { bookId } = await resolveScannedIsbn(isbn);
  const typed = await addLocalBook({ isbn: null, title: 'Hats' });
  await retirePlaceholderBook(bookId, typed.id);
  service.between = null;
  await syncFresh();
  while (await delayedAre('[{')) await service.idle();
  await syncFresh();
  // The pattern fits both “Hat” and “Hats”, and the match also compares lengths, so a second book
  // under either title would fail here.
  expect(await rowsOf('books', `title LIKE 'Hat%'`)).toMatchObject([{ isbn }]);
});

test('a book whose title is typed before its scan has been answered keeps both', async () => {
  const isbn = '9799900000117';
  const { id } = await addLocalBook({ isbn, title: '待识别' });
  // The hook removes itself first, so that the requests of the retirement inside it pass. The
  // service has already answered the scan, but the phone gets that answer only after the title has
  // been typed.
  service.between = async (_, answer) => {
    service.between = null;
    const late = await answer();
    const typed = await addLocalBook({ isbn: null, title: 'Hats' });
    await retirePlaceholderBook(id, typed.id);
    return late;
  };
  await syncFresh();
  await syncFresh();
  const scanned = await resolveScannedIsbn(isbn);
  expect(scanned).toMatchObject({ title: 'Hats', isNew: false });
  expect(await live('family_books')).toEqual([placeholder, scanned.bookId]);
});

test('a title that is told before it has its barcode makes no second book, though no answer comes', async () => {
  const isbn = '9799900000117';
  // A sync reaches the service and loses its answer. Other requests wait until the sync is over
  // and then fail, so the service has the title before it hears of the retirement.
  service.between = async ({ path }, answer) => {
    await (path === '/sync' ? answer() : waitForSyncIdle());
    throw new Error('connection reset');
  };
  const { id } = await addLocalBook({ isbn, title: '待识别' });
  const typed = await addLocalBook({ isbn: null, title: 'Hats' });
  void sync();
  await retirePlaceholderBook(id, typed.id);
  await waitForSyncIdle();
  service.between = null;
  await syncFresh();
  while (await delayedAre('[{')) await service.idle();
  expect(await lookupBook(isbn)).toMatchObject({ status: 'ready', book: { title: 'Hats' } });
});

/**
 * Looks at the raw stored text: `[{` means that at least one retirement is waiting. An empty list
 * or a missing entry ends the loops that use this.
 */
const delayedAre = async (text: string) =>
  (await kvGet('placeholder_retirements'))?.startsWith(text);

test.each(['placeholder', 'real book'])(
  'the move meets the sync that names the %s',
  async (which) => {
    const isbn = '9799900000117';
    const { id } = await addLocalBook({ isbn, title: 'Hats' });
    const isReal = which === 'real book';
    if (!isReal) await addReadingLog(id);
    // The move begins when the sync has stored the book's new id, but the app hasn't heard of it yet.
    const move = () =>
      isReal ? retirePlaceholderBook(placeholder, id) : retirePlaceholderBook(id, stone);
    shelfBatchSlots.rekeyShelfBatches.fill(move);
    await syncFresh();
    // An empty function takes the slot again, or later syncs would begin the move once more.
    shelfBatchSlots.rekeyShelfBatches.fill(async () => undefined);
    // The id is looked up by barcode, since the sync has replaced the one that `addLocalBook`
    // returned.
    const [made] = await rowsOf<{ id: string }>('books', `isbn = '${isbn}'`);
    expect(await live('reading_logs')).toEqual(isReal ? [made!.id] : [placeholder, stone]);
    expect(await live('family_books')).toEqual([isReal ? made!.id : placeholder]);
  },
);

test('a volume is claimed by the service, which may refuse', async () => {
  refuse('claim-volume');
  expect(await claimVolumeForPlaceholder(placeholder, stone)).toBeNull();
  // The scan is forgotten only after the service has agreed, so a failed claim leaves the shot in
  // place.
  expect(await getScanShot(placeholder)).toBe('frame');

  service.between = null;
  // The connection works now, but `stone` is not accepted as a volume. A refusal gives null just
  // as a lost connection does.
  expect(await claimVolumeForPlaceholder(placeholder, stone)).toBeNull();
  const [volume] = await claimable();
  expect(await claimVolumeForPlaceholder(placeholder, volume!)).toEqual({ queued: false });
  expect(await live('reading_logs')).toEqual([volume]);
  expect(await live('family_books')).toEqual([volume]);
  expect(await getScanShot(placeholder)).toBeNull();
});

/**
 * Reads the service's database, not the phone's.
 */
const claimable = async () =>
  service.service.db
    .all<{ id: string }>(`SELECT id FROM books WHERE kind = 'volume' AND ai_status = 'done'`)
    .map(({ id }) => id);
