/*
 * Scans barcodes against a service that is started afresh for each test, then checks what the scan
 * returns and what the phone's tables hold. Tests set `service.between` to stand between a request
 * and its answer: it can refuse the request, lose the answer after the service has done its work,
 * or change something while the answer is on its way. Setting it to null lets requests through
 * again. A scan may leave syncs and watches running, so tests call `syncFresh` before they look at
 * what both sides have agreed on.
 */
import { bookPreview } from '@/api/books';
import { confirmVolumes } from '@/api/catalogue-sets';
import { addToShelf, adoptBook, scanIsbn } from '@/api/scanning';
import { setToken } from '@/api/token';
import { moveScopeEpoch } from '@/lib/scope';
import { markAway } from '@/store/away';
import { getEffectiveBookLocation } from '@/store/book-places';
import { getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { getDb } from '@/store/db';
import { ensureLender } from '@/store/lenders';
import { addLocalBook } from '@/store/scanned-books';
import { listVolumes } from '@/store/sets';
import { countShelfBooks, isOnShelf } from '@/store/shelf';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { insertBook, updateBook } from '../../service/books/catalogue';
import { ENTRIES, idOf, isbnOf } from '../../service/catalogue/books';
import { passTimeUntil } from '../../tests/support/clock';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { dismissAllIdentifyWatches } from './identify-watch';
import { resolveScannedIsbn } from './scanned-isbn';

const isbnOfBook = (key: string) => isbnOf(ENTRIES.find((entry) => entry.key === key)!);
/**
 * Tests rely on no book having this barcode at the start: one writes it into two books itself, and
 * others expect a new book to be filed under it.
 */
const unknown = '9799900000018';
let service: TestService;

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
});
afterEach(async () => {
  // A scan without a name leaves a watch behind that outlives the call. The service is closed
  // last, because a sync that is still running needs it.
  await dismissAllIdentifyWatches();
  await waitForSyncIdle();
  await service.close();
});

/**
 * Refuses each request before the service sees it, until `service.between` is set again. The error
 * isn't one that the user must be told of, so a scan goes on without the service.
 */
const offline = () => void (service.between = () => Promise.reject(new Error('offline')));

test('a known book comes onto the shelf, and needs no service the next time', async () => {
  const duck = { bookId: idOf('ducks'), title: '一百只鸭子过马路', status: 'resolved' };
  expect(await resolveScannedIsbn(isbnOfBook('ducks'))).toEqual({ ...duck, isNew: true });
  offline();
  // Answered by `knownHere` from the phone's own store. The book is on the shelf by now, so
  // `isNew` turns false.
  expect(await resolveScannedIsbn(isbnOfBook('ducks'))).toEqual({ ...duck, isNew: false });
  expect(await isOnShelf(duck.bookId)).toBe(true);
});

test('several books with one barcode are offered, with the service and without it', async () => {
  const ids = [idOf('ducks'), idOf('garden')];
  const mark = 'UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)';
  // Changes the service's database only, so the phone can learn of the shared barcode from the
  // answer alone.
  service.service.db.run(mark, unknown, ...ids);
  const online = await resolveScannedIsbn(unknown);
  // Both sides are sorted, since the order of the candidates doesn't matter here.
  expect(online.candidates!.map(({ payload }) => payload!.id).sort()).toEqual(ids.sort());

  await insertBooks(
    { id: 'a', printed_isbn: '978' },
    { id: 'b', printed_isbn: '978', shelved: true },
  );
  offline();
  // The candidates come from the phone's own rows this time, so there is no service record to put
  // into `payload`.
  expect(await resolveScannedIsbn('978')).toMatchObject({
    status: 'ambiguous',
    candidates: [
      { id: 'a', on_shelf: false, payload: null },
      { id: 'b', on_shelf: true, payload: null },
    ],
  });
});

test('without the service a book is filed once, however often its code is seen', async () => {
  offline();
  // Both calls start before either has ended, so the second gets the promise that `underWay` holds
  // for the first. That is why even `isNew` is equal in the two results.
  const [first, again] = await Promise.all(
    [unknown, unknown].map((isbn) => resolveScannedIsbn(isbn)),
  );
  expect(again).toEqual(first);
  // The earlier scan has left `underWay`, so this one runs in full. The nameless book doesn't
  // count as known, the service can't be reached, and `withoutService` finds the filed row instead
  // of adding another.
  expect(await resolveScannedIsbn(unknown)).toMatchObject({
    bookId: first!.bookId,
    isNew: false,
    status: 'identifying',
  });
  expect(await rowsOf('family_books')).toHaveLength(1);
  // The service hasn't searched yet, so the book isn't marked as one that can't be found.
  expect(await getBook(first!.bookId)).toMatchObject({ ai_status: 'pending' });
});

test('a name that is found moments after the scan soon stands on the phone', async () => {
  // The condition is true at once. The call is made to fake the timers before the scan sets those
  // of `followName`.
  await passTimeUntil(() => true, service);
  const { bookId } = await resolveScannedIsbn(unknown);
  // Renamed only after the scan has returned, so the scan's own sync can't have brought this
  // title.
  updateBook(service.service.db, bookId, { title: 'A Bear Called Tuesday' });
  // Remembers how many requests came before, so that only later syncs count below.
  const [before, scannedAt] = [service.heard.length, Date.now()];
  await passTimeUntil(() => service.heard.slice(before).includes('POST /sync'), service);
  await waitForSyncIdle();
  expect((await getBook(bookId))!.title).toBe('A Bear Called Tuesday');
  // `followName` syncs 2.5 and 10 seconds after the scan. A limit of 5 seconds therefore lets only
  // the first of them pass.
  expect(Date.now() - scannedAt).toBeLessThan(5000);

  // A second sync would bring the cover. It doesn't run when the family has changed meanwhile.
  moveScopeEpoch();
  const left = service.heard.length;
  // Waits past the second sync, due at 10 seconds. Stopping earlier would prove nothing, as the
  // sync might still be to come.
  await passTimeUntil(() => Date.now() - scannedAt > 12_000, service);
  expect(service.heard.slice(left)).not.toContain('POST /sync');
});

test('an answer that was lost leaves one book, not two', async () => {
  // The service finishes its work before the connection breaks. It has made a book for the
  // barcode, while the phone takes the scan for failed and files one of its own.
  service.between = async ({ path }, answer) => {
    await answer();
    throw new Error(`connection lost at ${path}`);
  };
  await resolveScannedIsbn(unknown);
  await waitForSyncIdle();
  service.between = null;
  await syncFresh();
  // A second round, so that a duplicate arriving only with a later sync would be counted too.
  await syncFresh();
  expect(await rowsOf('books', `isbn = '${unknown}'`)).toHaveLength(1);
  expect(await rowsOf('family_books', 'deleted = 0')).toHaveLength(1);
});

test.each([
  ['with the service', false],
  ['without it, once it is synced', true],
])(
  'a book that a search had found is that very edition since its scan, %s',
  async (_, isOffline) => {
    const found = { title: 'Owls', isbn: '9780140000085', source: 'openlibrary-search' };
    const { book } = await adoptBook(found);
    await addToShelf(book.id);
    await syncFresh();
    if (isOffline) offline();
    const owls = { bookId: book.id, status: 'resolved', isNew: false };
    // The scan notes the barcode as the family's `scanned_isbn`. Offline, the syncs inside the
    // scan fail quietly and the note stays on the phone until the sync below.
    expect(await resolveScannedIsbn(found.isbn)).toMatchObject(owls);
    service.between = null;
    if (isOffline) await syncFresh();
    expect((await getBook(book.id))!.meta_source).toBe('openlibrary');
  },
);

test('a scanned volume of a box that was typed keeps its number', async () => {
  const [title, author] = ['Days with Frog and Toad', 'Arnold Lobel'];
  const { book: box } = await adoptBook({ title: 'Frog and Toad', author, source: 'manual' });
  await addToShelf(box.id);
  // The volumes are numbered from 1, so `title` gets number 1 and "Owls" number 2.
  await confirmVolumes(
    box.id,
    [title, 'Owls'].map((name, at) => ({ no: at + 1, title: name })),
    'ai',
  );
  await syncFresh();
  const [volume] = await listVolumes(box.id);
  // The service finds the name before this phone has heard of the book that it made for the barcode.
  service.between = async ({ path }, answer) => {
    const said = await answer();
    const { id } = service.service.db.get<{ id: string }>(
      `SELECT id FROM books WHERE isbn = ?`,
      unknown,
    )!;
    // The name is set after the answer was made but before the phone receives it. The answer thus
    // still speaks of a nameless book, and only the following sync can show that it is the volume.
    if (path === '/books/scan') updateBook(service.service.db, id, { title, author });
    return said;
  };
  expect(await resolveScannedIsbn(unknown)).toMatchObject({ bookId: volume!.id, title });
  // The volume has taken over the barcode, and no second book is left with it. That is also what
  // lets the phone answer alone below.
  expect(await rowsOf('books', `isbn = '${unknown}'`)).toMatchObject([{ id: volume!.id }]);
  offline();
  expect(await resolveScannedIsbn(unknown)).toMatchObject({ bookId: volume!.id, isNew: false });
});

test('two editions stay apart, of which the other parent has scanned one since the last sync', async () => {
  const [isbn, other] = ['9780140000085', '9780140000047'];
  const owls = { title: 'Owls', author: 'Ann Lee' };
  const { book } = await adoptBook({ ...owls, isbn, source: 'openlibrary-search' });
  await addToShelf(book.id);
  await syncFresh();
  insertBook(service.service, { ...owls, isbn: other, meta_source: 'openlibrary' });
  // The other parent's phone scans the other edition.
  await scanIsbn(other);
  // The phone knows this book only as some edition of its title, so the scan syncs and looks again
  // before it trusts the match.
  await resolveScannedIsbn(isbn);
  await syncFresh();
  const atHome = `id IN (SELECT book_id FROM family_books WHERE deleted = 0)`;
  expect(await rowsOf('books', atHome)).toMatchObject([{ isbn: other }, { isbn }]);
});

test.each([
  ['the quota is used up', 429],
  ['the family gives no permission', 403],
])('%s: the user hears of it, and nothing is filed', async (_, status) => {
  // Answers without calling the service, so nothing can be filed there either.
  service.between = async () => answerOf(status);
  await expect(resolveScannedIsbn(unknown)).rejects.toMatchObject({ status });
  await setToken(null);
  // `service.between` still answers with 429 or 403, so the 401 can't come from there: it is due
  // to the missing token.
  await expect(resolveScannedIsbn(unknown)).rejects.toMatchObject({ status: 401 });
  // These errors are thrown on before `withoutService` is reached, which would otherwise have
  // filed a pending book.
  expect(await rowsOf('books', 'pending = 1')).toEqual([]);
});

test.each([
  ['with the service', false],
  ['without it, once it is synced', true],
])('a box comes with its volumes, %s', async (_, isOffline) => {
  const { title } = ENTRIES.find(({ key }) => key === 'flap-bowl')!;
  await addLocalBook({ isbn: null, title });
  await syncFresh();
  if (isOffline) offline();
  for (const key of ['flaps', 'giggle-box']) await resolveScannedIsbn(isbnOfBook(key));
  service.between = null;
  await syncFresh();
  const filed = (setId: string | null) =>
    rowsOf('family_books', `deleted = 0 AND set_id IS '${setId}'`);
  expect(await filed(idOf('giggle-box'))).toHaveLength(5);
  // The book that was typed in has become one of the box's volumes, so it isn't there twice.
  expect(await listVolumes(idOf('flaps'))).toHaveLength(6);
  // Only the volumes count, 6 + 5 = 11. The two boxes add nothing.
  expect(await countShelfBooks()).toBe(6 + 5);
});

test('a box that another phone has wished for brings its books, though one of them was there', async () => {
  // One volume stands on the shelf by itself, without a `set_id`, before the box is scanned.
  const moss = { id: 'moss', book_id: idOf('moss'), created_at: '2024-05-01 10:00:00', dirty: 1 };
  await insert('family_books', moss);
  // This phone learns of the box, but not of its books.
  await saveSharedBook((await bookPreview(idOf('giggle-box'))).book);
  await resolveScannedIsbn(isbnOfBook('giggle-box'));
  await syncFresh();
  // Five and not six: the volume that was there is taken into the box instead of being added
  // again.
  expect(await countShelfBooks()).toBe(5);
  const filed = `deleted = 0 AND set_id = '${idOf('giggle-box')}'`;
  expect(await rowsOf('family_books', filed)).toHaveLength(5);
});

test('a box brings all its books, also where only one of them was known', async () => {
  for (const key of ['garden', 'garden-spring']) {
    // Saves the catalogue's record only and puts nothing on the shelf.
    await saveSharedBook((await bookPreview(idOf(key))).book);
  }
  await resolveScannedIsbn(isbnOfBook('garden'));
  await syncFresh();
  // The phone knew one volume, so the other three had to come from the service.
  expect(await countShelfBooks()).toBe(4);
});

test('a box that went back before it had any volumes brings them the next time', async () => {
  const gone = { deleted: 1, away_reason: 'returned', away_at: '2024-05-01 10:00:00', dirty: 1 };
  for (const key of ['flaps', 'garden']) {
    // Only the boxes get a row. There are no volume rows that could simply be brought back.
    await insert('family_books', { id: key, book_id: idOf(key), ...gone });
  }
  await syncFresh();
  await resolveScannedIsbn(isbnOfBook('flaps'));
  // One box comes back by a scan and the other by a plain request to shelve it, so both ways are
  // covered.
  await addToShelf(idOf('garden'));
  await syncFresh();
  expect(await countShelfBooks()).toBe(6 + 4);
});

test.each([
  ['by the phone that knows it', false],
  ['by the service', true],
])(
  'a box that stands empty at home gets its books when it is scanned, %s',
  async (_, isService) => {
    const isbn = isbnOfBook('garden');
    const { bookId } = await resolveScannedIsbn(isbn);
    await syncFresh();
    const [given, ...others] = await listVolumes(bookId);
    // One volume is given away and the rest are returned. Only the returned ones may come back
    // with the box.
    await markAway(given!.id, 'given');
    for (const { id } of others) await markAway(id, 'returned');
    await syncFresh();
    // The request leaves the work to the service, while a scan of a known book calls `bringHome`
    // on the phone first.
    if (isService) await addToShelf(bookId);
    else await resolveScannedIsbn(isbn);
    await syncFresh();
    // The garden box has 4 volumes, so 3 are expected, in their old order and without the one
    // given away.
    expect(await listVolumes(bookId)).toMatchObject(others.map(({ id }) => ({ id })));
  },
);

test.each([
  ['a boxed set, by the phone', 'garden', false],
  ['a gift box, by the phone', 'giggle-box', false],
  ['a gift box, by the service', 'giggle-box', true],
])('a box that went back in parts comes back whole, and stands in one place: %s', async (...of) => {
  const [, key, isService] = of;
  const { bookId } = await resolveScannedIsbn(isbnOfBook(key));
  const volumes = await listVolumes(bookId);
  await markAway(volumes[0]!.id, 'returned', (await ensureLender('Library')).id);
  // Runs before the box itself goes back, so only the first volume's return is moved into the
  // past. The two departures then have different times.
  await (
    await getDb()
  ).run(`UPDATE family_books SET away_at = '2024-05-01 10:00:00' WHERE deleted`);
  await markAway(bookId, 'returned');
  await syncFresh();
  if (isService) await addToShelf(bookId);
  else await resolveScannedIsbn(isbnOfBook(key));
  await syncFresh();
  expect(await listVolumes(bookId)).toHaveLength(volumes.length);
  // The volume that left earlier must not keep a place of its own apart from the box.
  expect(await getEffectiveBookLocation(volumes[0]!.id)).toBeNull();
});

test.each([
  ['while it is synced', false],
  ['after a sync whose answer was lost', true],
])('a box that is given away %s takes its books along', async (_, isLost) => {
  offline();
  const { bookId } = await resolveScannedIsbn(isbnOfBook('giggle-box'));
  service.between = async ({ path }, answer) => {
    const said = await answer();
    // Given away after the service has answered, but before the phone has the answer. The service
    // can't have known of it in this round.
    if (path === '/sync') await markAway(bookId, 'given');
    if (path === '/sync' && isLost) throw new Error('lost');
    return said;
  };
  await syncFresh();
  service.between = null;
  await syncFresh();
  // The box and its 5 volumes, though the phone didn't know the volumes when it scanned the box
  // offline.
  expect(await rowsOf('family_books', `away_reason = 'given'`)).toHaveLength(1 + 5);
});
