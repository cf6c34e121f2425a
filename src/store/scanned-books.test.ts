/*
 * These tests run the store's scan handling against a local database: which book a scanned code
 * means, how a book is made on the phone, what leaves the shelf with a set, and how long pictures
 * and page drafts stay. Each test puts its rows in directly, calls the store and compares what is
 * left in the tables. Within a test the order counts, because later steps build on the rows that
 * earlier ones left.
 */
import { bringHome } from './set-shelving';
import { resetLocalData } from './db';
import { moveScanRecords, removeFromShelf } from './move-records';
import {
  deletePageEvidenceDraft,
  getPageEvidenceDraft,
  listPageEvidenceDraftCounts,
  savePageEvidenceDraft,
} from './page-drafts';
import { getScanShot, pruneScanShots, saveScanShot } from './scan-shots';
import {
  addLocalBook,
  findBooksByScannedIsbn,
  scanIsbnIsUnique,
  scannedIsbnForBook,
} from './scanned-books';
import { setClock } from '../../tests/support/clock';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

// ISBNs and ids recur between tests: 'owner' holds ISBN '1' in the first, and the second could not
// add its own book '1' while that row was there.
beforeEach(() => resetLocalData());
afterEach(() => jest.useRealTimers());

/**
 * The id follows from the book, so a second fact about the same book needs an id of its own, as
 * 'live' does below.
 */
const printed = (book_id: string, value: string) => ({
  id: `fact-${book_id}`,
  book_id,
  field: 'printed_isbn',
  value,
});

test('a scanned code finds its owner first, and is sure only of one', async () => {
  await insertBooks(
    { id: 'none', title: 'A', printed_isbn: '1' },
    { id: 'other', title: 'B', isbn: '2' },
    { id: 'owner', title: 'C', isbn: '1', shelved: true },
    { id: 'volume', title: 'D', kind: 'volume', printed_isbn: '1' },
    { id: 'ours', title: 'E', kind: 'volume' },
    { id: 'sure', isbn: '3' },
    { id: 'shared', isbn: '4', isbn_shared: 1 },
    { id: 'carrier', printed_isbn: '5' },
  );
  // 'other' and 'ours' match '1' only through these facts. That lets the volume 'ours' in, while
  // 'volume' stays out: a catalogue number printed on a volume doesn't count.
  await insert('family_book_facts', printed('other', '1'), printed('ours', '1'));
  const found = await findBooksByScannedIsbn('1');
  // The owner of the ISBN leads, then 'other', which has a different ISBN, then those without one
  // by title: A before E.
  expect(found.map((book) => [book.id, book.on_shelf])).toEqual([
    ['owner', true],
    ['other', false],
    ['none', false],
    ['ours', false],
  ]);
  // Only '3' is sure: '1' has four matches, '4' is marked as shared, '5' is merely printed on its
  // book, and '6' matches nothing.
  const isSure = async (code: string) => scanIsbnIsUnique(code, await findBooksByScannedIsbn(code));
  expect(await Promise.all(['1', '3', '4', '5', '6'].map(isSure))).toEqual([
    false,
    true,
    false,
    false,
    false,
  ]);
  // The fact about the family's copy wins over the catalogue's ISBN '2'; 'owner' has no such fact
  // and falls back to its ISBN.
  expect(await scannedIsbnForBook(found[1]!)).toBe('1');
  expect(await scannedIsbnForBook(found[0]!)).toBe('1');

  await insert('family_book_facts', { ...printed('ghost', '3'), deleted: 1 });
  expect(await isSure('3')).toBe(true);
  // No book 'ghost' exists, so '3' still finds one match, but a live fact is enough to make the
  // number count as shared.
  await insert('family_book_facts', { ...printed('ghost', '3'), id: 'live' });
  expect(await isSure('3')).toBe(false);
});

test('a number that a book here owns already makes no second book', async () => {
  const made = await addLocalBook({ isbn: '1', title: 'Bear' });
  expect(made).toMatchObject({ isbn: '1', meta_source: 'manual', pending: true });
  // The unique index on `books.isbn` refuses the second book. Books without an ISBN are outside
  // that index.
  await expect(addLocalBook({ isbn: '1', title: 'Bear' })).rejects.toThrow('UNIQUE');
  await addLocalBook({ isbn: null, title: 'Seen in a shop' }, { shelve: false });
  expect(await rowsOf('family_books')).toMatchObject([{ book_id: made.id, dirty: 1 }]);
});

test('a wrongly shelved set goes with the volumes that came with it, not with scanned ones', async () => {
  await insertBooks(
    { id: 'set', kind: 'set' },
    { id: 'before', parent_id: 'set' },
    { id: 'with', parent_id: 'set' },
    { id: 'after', parent_id: 'set' },
    { id: 'right' },
  );
  // Only 'with' has the same time as the set; five seconds earlier or later counts as a scan of
  // its own.
  const row = (book_id: string, time: string) => ({
    id: book_id,
    book_id,
    created_at: `2024-05-01 ${time}`,
  });
  await insert(
    'family_books',
    row('set', '10:30:00'),
    row('before', '10:29:55'),
    row('with', '10:30:00'),
    row('after', '10:30:05'),
  );
  const log = { read_at: '2024-05-01 10:30:00' };
  await insert(
    'reading_logs',
    { id: 'a', book_id: 'set', ...log },
    { id: 'b', book_id: 'set', ...log },
    { id: 'c', book_id: 'with', ...log },
  );

  // Reading 'b' isn't named, and 'c' belongs to 'with' and not to the set, so only 'a' moves to
  // 'right'.
  await moveScanRecords('set', 'right', ['a', 'c'], true);
  expect(await rowsOf('family_books', 'deleted = 0')).toMatchObject([
    { id: 'before' },
    { id: 'after' },
  ]);
  expect(await rowsOf('reading_logs', `book_id = 'right'`)).toMatchObject([{ id: 'a', dirty: 1 }]);

  await bringHome('set');
  const back = await rowsOf('family_books', `deleted = 0 AND id IN ('set', 'with')`);
  expect(back).toHaveLength(2);
});

test('a removed set keeps the readings of volumes that the family files elsewhere', async () => {
  const volume = (id: string) => ({ id, kind: 'volume', parent_id: 'set' });
  await insertBooks(
    { id: 'set', kind: 'set', shelved: true },
    volume('in'),
    volume('out'),
    volume('unshelved'),
  );
  // 'in' is on the shelf without a set of its own, 'out' is filed under 'box', and 'unshelved' has
  // no shelf row. Only the filing under 'box' protects a volume and its reading.
  await insert(
    'family_books',
    { id: '1', book_id: 'in' },
    { id: '2', book_id: 'out', set_id: 'box' },
  );
  const log = (book_id: string) => ({ id: book_id, book_id, read_at: '2024-05-01 10:00:00' });
  await insert('reading_logs', log('set'), log('in'), log('out'), log('unshelved'));
  await removeFromShelf('set');
  expect(await rowsOf('reading_logs', 'deleted = 0')).toMatchObject([{ id: 'out' }]);
  expect(await rowsOf('family_books', 'deleted = 0')).toMatchObject([{ id: '2' }]);
});

test('pictures of scans go when the book is known, or after two months', async () => {
  await insertBooks({ id: 'known' }, { id: 'unknown', title: '待识别' });
  setClock('2024-03-01 10:00');
  await saveScanShot('old', 'x');
  await saveScanShot('unknown', 'x');
  setClock('2024-05-01 10:00');
  // Saving again replaces the picture and its time. Sixty days before this clock is 2 March, so
  // the picture of 1 March would have gone, as 'old' does.
  await saveScanShot('unknown', 'y');
  await saveScanShot('known', 'x');
  await pruneScanShots();
  expect(await rowsOf('scan_shots')).toMatchObject([{ book_id: 'unknown', image: 'y' }]);
  expect(await getScanShot('known')).toBeNull();
});

test('photographed pages wait byte for byte; damaged ones count as none', async () => {
  await savePageEvidenceDraft({ bookId: 'a', images: ['1', '2'] });
  await savePageEvidenceDraft({ bookId: 'a', title: 'Bear', images: ['1', '2', '3'] });
  await savePageEvidenceDraft({ bookId: 'empty', images: [] });
  // The JSON is cut off before its closing bracket, so it can't be parsed; the draft then reads as
  // null and is left out of the counts, like the one without images.
  await insert('page_evidence_drafts', { book_id: 'damaged', images: '["1"' });
  expect(await getPageEvidenceDraft('a')).toMatchObject({ title: 'Bear', images: ['1', '2', '3'] });
  expect(await getPageEvidenceDraft('damaged')).toBeNull();
  expect(await listPageEvidenceDraftCounts()).toEqual(new Map([['a', 3]]));
  await deletePageEvidenceDraft('a');
  expect(await getPageEvidenceDraft('a')).toBeNull();
});
