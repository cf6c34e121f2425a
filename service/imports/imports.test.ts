/*
 * Tests the import of book lists, from reading the file to what stands on the shelf afterwards.
 * Most tests go through the routes as an app would: `/import/parse` gives a preview with counts,
 * `/commit` puts the books on the shelf, and the rows in doubt are confirmed or rejected one by
 * one. Each test starts with a new service and a signed-in `mum`. Time is moved by setting
 * `service.clock.now`, so lookups that take a while are over without waiting; only the test with a
 * library server of its own waits in real time.
 */
import { setTimeout as sleep } from 'node:timers/promises';

import { CFB, utils, write } from '@e965/xlsx';

import { ENTRIES, idOf, isbnOf } from '../catalogue/books';
import { unlistedEntries } from '../catalogue/unlisted-entries';
import { getBook, insertBook } from '../books/catalogue';
import { type Person, testService } from '../test-client';
import { testLibrary } from '../test-library';
import { readTableApart } from './read-apart';
import { readTable } from './table';

type Cell = string | number;

/**
 * Makes a workbook with the headings title, ISBN, reading status and author, in base64 as the
 * route takes it. Rows may be shorter: a missing status or author is simply an empty cell.
 */
const sheet = (rows: Cell[][], bookType: 'xls' | 'xlsx' = 'xlsx'): string => {
  const book = utils.book_new();
  utils.book_append_sheet(
    book,
    utils.aoa_to_sheet([['书名', 'ISBN', '阅读状态', '作者'], ...rows]),
  );
  return write(book, { bookType, type: 'base64' });
};

let service: Awaited<ReturnType<typeof testService>>;
let mum: Awaited<ReturnType<typeof service.signIn>>;

beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
});
afterEach(() => service.close());

/**
 * Title and ISBN come from the catalogue itself, so a line made of them is sure to fit a known
 * book.
 */
const inCatalogue = (key: string) => {
  const { title, isbn } = getBook(service.service.db, idOf(key))!;
  return { title, isbn: isbn! };
};
/**
 * Every file goes by the same .xls name, even plain text, so its kind has to be told from its
 * content.
 */
const parse = async (data_b64: string) =>
  (await mum.post('/import/parse', { filename: '图书清单.xls', data_b64 })).body;
/**
 * Asks the table directly and for no family in particular: if two people in a test have books,
 * both shelves are counted.
 */
const homeBooks = () =>
  service.service.db.all<{ book_id: string }>(
    `SELECT book_id FROM rows WHERE tab = 'family_books' AND deleted = 0`,
  );

test('spreadsheets of every kind are read, and what is none is refused by name', async () => {
  const { title, isbn } = inCatalogue('slow-train');
  // The columns stand the other way round than in `sheet`, so they must be found by their
  // headings. The next file adds UTF-16 with a byte order mark, tabs and Windows line ends.
  const csv = Buffer.from(`ISBN,书名\n${isbn},"${title}"`).toString('base64');
  const txt = Buffer.from(`\ufeff书名\tISBN\r\n${title}\t${isbn}`, 'utf16le').toString('base64');
  // A dash instead of a title is no obstacle as long as the ISBN is known. The next one has its
  // ISBN as a number, as spreadsheet programs like to store it.
  const untitled = sheet([['—', isbn]]);
  const typed = sheet([[title, Number(isbn)]]);
  for (const file of [sheet([[title, isbn]], 'xls'), typed, untitled, csv, txt]) {
    expect(await parse(file)).toMatchObject({ total: 1, counts: { match: 1, failed: 0 } });
  }
  // The files are the keys here and the expected reasons the values: nothing at all, a heading
  // without lines, and a table without a heading that is known.
  const refused = { '': 'empty', [sheet([])]: 'no_rows', [btoa('a,b\n1,2')]: 'format' };
  for (const [file, why] of Object.entries(refused)) {
    expect((await parse(file)).detail).toBe(`import:${why}`);
  }
});

// The lists differ in more than the separator: full-width digits, a line above the headings, a
// single column, and an empty ISBN column beside a filled ISBN13. Each must give the very same
// book, apart from the number that the third one lacks.
test.each([
  ['tabs', 'ISBN\t书名\n９７８７０００００００１４\tDucks, Bears, and Us', '9787000000014'],
  [
    'semicolons',
    'My list, of 2026\n"书名";"ISBN"\nDucks, Bears, and Us;9787000000014',
    '9787000000014',
  ],
  ['nothing', '书名\nDucks, Bears, and Us', ''],
  [
    'commas and two kinds of numbers',
    'ISBN,书名,ISBN13\n,"Ducks, Bears, and Us",9787000000014',
    '9787000000014',
  ],
])('titles keep their commas in a list with %s between its columns', (_, list, isbn) => {
  const book = { title: 'Ducks, Bears, and Us', author: '', isbn, isRead: false };
  expect(readTable(Buffer.from(list))).toEqual([book]);
});

/** A sound workbook with one part more, which unpacks to far more than it says. */
function bomb(): Buffer {
  // The true size of the added part, which is nothing but zeros and so packs very small.
  const size = 60_000_000;
  const archive = CFB.read(Buffer.from(sheet([['Ducks', '']]), 'base64'), { type: 'buffer' });
  CFB.utils.cfb_add(archive, '/xl/more.xml', Buffer.alloc(size));
  const file: Buffer = CFB.write(archive, { type: 'buffer', fileType: 'zip', compression: true });
  const listed = Buffer.alloc(4);
  listed.writeUInt32LE(size);
  // Looks for the size as it is written in the archive, four bytes with the lowest first, and puts
  // 100 in its place. What is overwritten is no longer found, so the loop ends when none is left.
  for (let at; (at = file.indexOf(listed)) >= 0;) file.writeUInt32LE(100, at);
  return file;
}

test('a file that was made to do harm neither fills the memory nor holds others up', async () => {
  expect(() => readTable(bomb())).toThrow('format');
  // The heading has 1,000,001 cells and 5000 lines follow. Filling every line up to that width
  // would make about five billion cells.
  const wide = `书名${','.repeat(1_000_000)}\n${'Ducks,\n'.repeat(5000)}`;
  expect(readTable(Buffer.from(wide))).toHaveLength(5000);
  // No process can even start in a millisecond.
  await expect(readTableApart('home', Buffer.from('书名\nDucks'), 1)).rejects.toThrow('format');
  // A small text in the SYLK format that claims a cell in row 999,999,999. It goes through the
  // route, so the refusal must arrive there as an ordinary answer.
  expect((await parse(btoa('ID;PWXL;N;E\nC;Y999999999;X1;K1\nE'))).detail).toBe('import:format');
  // The last file is read with the usual time limit, which is long.
}, 60_000);

test('what is known goes onto the shelf, the rest is looked up, and doubts are settled', async () => {
  const known = inCatalogue('slow-train');
  const other = inCatalogue('thunder');
  const box = inCatalogue('weather');
  // An entry that the catalogue doesn't list, so its line has to be looked up.
  const [found] = unlistedEntries;
  const { id, counts, read_before } = await parse(
    sheet([
      [known.title, known.isbn, '已读'],
      [found.title, isbnOf(found)!],
      ['Quite another title', other.isbn],
      ['小手翻翻盒（全6册）', ''],
      [box.title, box.isbn],
      ['Nobody knows it', '9787999999994'],
    ]),
  );
  // Two lines match (the known book and the box), two need a lookup (the unlisted book and the
  // number nobody knows), and two are in doubt (a title that differs from its ISBN's, and a set
  // named without a number). Only the first line is marked as read.
  expect(counts).toMatchObject({ match: 2, lookup: 2, check: 2, have: 0, failed: 0 });
  expect(read_before).toBe(1);

  const committed = await mum.post(`/import/${id}/commit`);
  // One known book and the four volumes of the box make five; the box itself isn't counted.
  expect(committed.body).toMatchObject({ status: 'running', counts: { shelved: 5, lookup: 2 } });
  // Committing a second time adds nothing.
  expect((await mum.post(`/import/${id}/commit`)).body.counts.shelved).toBe(5);
  // The real book comes in at once, since nobody can be asked about it.
  service.clock.now += 1000;
  const soon = (await mum.get(`/import/${id}`)).body;
  expect(soon.counts).toMatchObject({ shelved: 6, lookup: 1 });

  // After a minute the last lookup has given up, and the unknown book comes in under the title
  // from the list: 5 + 2 = 7.
  service.clock.now += 60_000;
  const record = (await mum.get(`/import/${id}`)).body;
  expect(record).toMatchObject({ status: 'done', counts: { shelved: 7, lookup: 0, failed: 0 } });
  // The rows keep the order of the list, so the differing title comes before the set.
  const [title, series] = record.rows.filter(({ state }: { state: string }) => state === 'check');
  expect(title.book.title).toBe(other.title);

  const settle = (row: { id: string }, action: string) =>
    mum.post(`/import/${id}/rows/${row.id}`, { action });
  // A rejected row is settled for good, and confirming it later is refused.
  await settle(title, 'reject');
  expect((await settle(title, 'confirm')).body.detail).toBe('import:row_gone');
  const { rows } = (await settle(series, 'confirm')).body;
  const added = rows.find((row: { id: string }) => row.id === series.id);
  expect(added).toMatchObject({ state: 'expanded', children: { shelved: 6, check: 0 } });
  // The two boxes themselves are among them.
  expect(homeBooks()).toHaveLength(15);
});

test('of two series with one name the one that was picked comes onto the shelf', async () => {
  // Gives one series the name of another, so that a line with this name fits both.
  const rename = `UPDATE books SET series = 'Pip and Bramble' WHERE series = 'Lantern Lane Detectives'`;
  service.service.db.run(rename);
  const { id } = await parse(sheet([['Pip and Bramble', '']]));
  const [{ id: row, series }] = (await mum.post(`/import/${id}/commit`)).body.rows;
  // Takes the second of the two candidates, since a service that ignored the choice and used the
  // first would otherwise pass.
  const [, { series_id: book_id, members }] = series;
  await mum.post(`/import/${id}/rows/${row}`, { action: 'confirm', book_id });
  const shelved = homeBooks().map((book) => getBook(service.service.db, book.book_id)!.title);
  const picked = members.map(({ title }: { title: string }) => title);
  expect(shelved.sort()).toEqual(picked.sort());
});

// One of the two books has the same name as their series. The line could mean either, so it must
// neither count the series as being at home nor mark its volumes as read.
test('a line with the title of a real book doesn’t stand for the series of that name', async () => {
  for (const title of ['Pip', 'Pip Again']) {
    const { id } = insertBook(service.service, { title, series: 'Pip' });
    await mum.post(`/books/${id}/shelf`);
  }
  const { id, counts } = await parse(sheet([['Pip', '', '已读']]));
  expect(counts).toMatchObject({ have: 0, check: 0, failed: 1 });
  await mum.post(`/import/${id}/commit`);
  const facts = `SELECT 1 FROM rows WHERE tab = 'family_book_facts'`;
  // The status "read" in the line must leave no trace on any book.
  expect(service.service.db.all(facts)).toEqual([]);
});

test('a book that a file lists twice is counted once, and equal titles are no doubt', async () => {
  const known = inCatalogue('slow-train');
  const [sure] = unlistedEntries;
  // A lookup whose result isn't sure. Since its title equals the one in the list, it is shelved
  // without a question.
  const doubtful = unlistedEntries.find((book) => !book.sure)!;
  const { id } = await parse(
    sheet([
      [known.title, known.isbn],
      [known.title, known.isbn, '已读'],
      [sure.title, isbnOf(sure)!],
      [sure.title, isbnOf(sure)!, '已读'],
      [doubtful.title, isbnOf(doubtful)!],
    ]),
  );
  await mum.post(`/import/${id}/commit`);
  service.clock.now += 60_000;
  const { counts } = (await mum.get(`/import/${id}`)).body;
  // Five lines name three books: three are shelved, and the two repetitions count as being there
  // already.
  expect(counts).toMatchObject({ shelved: 3, have: 2, check: 0 });
  expect(homeBooks()).toHaveLength(3);
  const facts = `SELECT 1 FROM rows WHERE tab = 'family_book_facts'`;
  // The word "read" stands only in the repeated lines, yet it must reach both books.
  expect(service.service.db.all(facts)).toHaveLength(2);
});

test('books that are at home already keep what the other app knew of their reading, unless the log knows more', async () => {
  const [unread, logged] = [inCatalogue('slow-train'), inCatalogue('thunder')];
  for (const key of ['slow-train', 'thunder']) await mum.post(`/books/${idOf(key)}/shelf`);
  // A reading in the family's own log, which outweighs the status in the list.
  const reading = { book_id: idOf('thunder'), read_at: '2026-03-01 19:00:00' };
  await mum.sync({ reading_logs: [{ id: 'evening', ...reading }] });
  // The same list is imported twice: the second time must neither add a fact nor change the count.
  for (const again of [1, 2]) {
    const listed = [unread, logged].map(({ title, isbn }) => [title, isbn, '已读']);
    const { id, read_before } = await parse(sheet(listed));
    await mum.post(`/import/${id}/commit`);
    const facts = `SELECT book_id FROM rows WHERE tab = 'family_book_facts'`;
    const noted = service.service.db.all(facts);
    // Both lines say "read", but only the book without a log entry gets a fact. `again` is
    // compared with itself just so that a failure shows which round it was.
    expect([again, read_before, noted]).toEqual([again, 1, [{ book_id: idOf('slow-train') }]]);
  }
});

test.each([
  ['number', isbnOf],
  ['name alone', () => ''],
])(
  'a list that has a box at home as read, by its %s, says so of its volumes, and is named',
  async (_, numberOf) => {
    // The box is put on the shelf beforehand, so the import adds no books here, only what is known
    // of their reading.
    const box = ENTRIES.find(({ key }) => key === 'garden')!;
    await mum.post(`/books/${idOf('garden')}/shelf`);
    const data_b64 = sheet([[box.title, numberOf(box)!, '已读']]);
    const { id } = (await mum.post('/import/parse', { filename: 'Ours.csv', data_b64 })).body;
    expect((await mum.post(`/import/${id}/commit`)).body.source).toBe('Ours.csv');
    // The facts carry the file's name as their value, which tells them apart from others.
    const named = `SELECT book_id FROM rows WHERE data ->> 'value' = 'Ours.csv'`;
    const read = service.service.db.all<{ book_id: string }>(named).map(({ book_id }) => book_id);
    const volumes = ['spring', 'summer', 'autumn', 'winter'].map((part) => idOf(`garden-${part}`));
    // Lets further books be marked besides the four volumes, so the test doesn't settle what
    // happens to the box itself.
    expect(read).toEqual(expect.arrayContaining(volumes));
  },
);

test('a book that was taken off the shelf comes back only when the family says so', async () => {
  const { title, isbn } = inCatalogue('slow-train');
  const bookId = idOf('slow-train');
  await mum.post(`/books/${bookId}/shelf`);
  const { db } = service.service;
  // Marks the row as deleted but keeps it, since that is how the import can know that the book was
  // once there.
  db.run(`UPDATE rows SET deleted = 1 WHERE tab = 'family_books' AND book_id = ?`, bookId);
  const { id } = await parse(sheet([[title, isbn]]));
  const { rows } = (await mum.post(`/import/${id}/commit`)).body;
  // Even a perfect match waits for an answer here, and until then the shelf stays empty.
  expect(rows).toMatchObject([{ state: 'check', reason: 'removed' }]);
  expect(homeBooks()).toEqual([]);
  await mum.post(`/import/${id}/rows/${rows[0].id}`, { action: 'confirm' });
  expect(homeBooks()).toEqual([{ book_id: bookId }]);
});

test('a volume that had gone back is asked about when a list brings its box, and stays away until then', async () => {
  const volume = idOf('garden-spring');
  await mum.post(`/books/${volume}/shelf`);
  const { db } = service.service;
  // The volume is the only book on the shelf, so no further condition is needed.
  db.run(`UPDATE rows SET deleted = 1, data = json_set(data, '$.away_reason', 'returned')
    WHERE tab = 'family_books'`);
  const { title, isbn } = inCatalogue('garden');
  const { id } = await parse(sheet([[title, isbn]]));
  const [box] = (await mum.post(`/import/${id}/commit`)).body.rows;
  // Three volumes come in and the returned one becomes a question. With the box itself that makes
  // four books at home.
  expect(box.children).toMatchObject({ shelved: 3, check: 1 });
  expect(homeBooks()).toHaveLength(4);
  expect(homeBooks()).not.toContainEqual({ book_id: volume });
});

test('a list names what was scanned without a name, and what it could not bring is ticked off once it is there', async () => {
  const [scanned, followed, lost] = ['9799900000018', '9799900000025', '9799900000032'];
  const scan = async (isbn: string) => (await mum.post('/books/scan', { isbn })).body.book_id;
  // Both barcodes are on the shelf before the list arrives, but nobody has found a title for them
  // yet.
  const [first, second] = [await scan(scanned), await scan(followed)];
  service.clock.now += 16_000;
  const { title } = inCatalogue('slow-train');
  const rows = [
    ['Our Tuesday Bear', scanned],
    ['Quite another title', followed],
    ['', lost],
    [`《${title}》`, ''],
  ];
  const { id, counts } = await parse(sheet(rows));
  expect(counts).toMatchObject({ have: 2, check: 0, lookup: 1, failed: 1 });
  // Meanwhile somebody finds out which book the second barcode belongs to.
  await mum.post(`/books/${second}/retire-into`, { into: idOf('ducks') });
  // The preview was made before the second book was merged into another, so the commit must look
  // at the state of things now. The first book gets its title from the list; the second keeps its
  // placeholder.
  await mum.post(`/import/${id}/commit`);
  expect(getBook(service.service.db, first)).toMatchObject({ title: 'Our Tuesday Bear' });
  expect(getBook(service.service.db, second)!.title).toBe('待识别');

  service.clock.now += 16_000;
  // For each line that failed, tells whether its book is on the shelf by now, in the order of the
  // list.
  const missing = async () =>
    (await mum.get(`/import/${id}`)).body.rows
      .filter(({ state }: { state: string }) => state === 'failed')
      .map((row: { on_shelf_now: boolean }) => row.on_shelf_now);
  expect(await missing()).toEqual([false, false]);
  // The import isn't run again: one book is scanned and the other added by hand, and the record
  // notices both.
  await scan(lost);
  await mum.post(`/books/${idOf('slow-train')}/shelf`);
  expect(await missing()).toEqual([true, true]);
});

/**
 * Runs an import to its end: parses, commits, moves the clock by a minute so that lookups are
 * over, and returns the record.
 */
const importList = async (who: Person, rows: Cell[][]) => {
  const { id } = (await who.post('/import/parse', { data_b64: sheet(rows) })).body;
  await who.post(`/import/${id}/commit`);
  service.clock.now += 60_000;
  return (await who.get(`/import/${id}`)).body;
};
/**
 * Sorted, because the query promises no order. Like `homeBooks`, it covers everybody's shelves.
 */
const homeTitles = () =>
  homeBooks()
    .map(({ book_id }) => getBook(service.service.db, book_id)!.title)
    .sort();

// One number stands twice with the same title, which is one book, and another with two titles,
// which are two. So four lines give three books, and the same list again finds all four lines at
// home.
test('what nobody knows comes in as the list calls it, once, and a scan finds it', async () => {
  const [bear, box] = ['9787999999994', '9787999999987'];
  const rows = [
    ['小米的熊', bear, '已读', '小米'],
    ['小米的熊', bear],
    ['小米的一年 1', box],
    ['小米的一年 2', box],
  ];
  expect((await importList(mum, rows)).counts).toMatchObject({ shelved: 3, have: 1, failed: 0 });
  expect((await importList(mum, rows)).counts).toMatchObject({ shelved: 0, have: 4, check: 0 });
  expect(homeTitles()).toEqual(['小米的一年 1', '小米的一年 2', '小米的熊']);
  const { status, book, first_time } = (await mum.post('/books/scan', { isbn: bear })).body;
  expect([status, first_time]).toEqual(['resolved', false]);
  expect(book).toMatchObject({ title: '小米的熊', author: '小米' });
  // What a list calls a book stays within its family: somebody from another one, scanning the same
  // number, sees the placeholder for an unknown title.
  const gran = await service.signIn('13800000002');
  expect((await gran.post('/books/scan', { isbn: bear })).body.book.title).toBe('待识别');
  // Without a title and anybody to ask, no number comes in, which the preview says as well.
  const { counts } = await parse(sheet([['', '9787999999970']]));
  expect(counts).toMatchObject({ lookup: 0, failed: 1 });
});

test('a title in pinyin gets its signs from a list, and one in English is asked about', async () => {
  // Replaces the service that was made before the test by one that asks a library server. The
  // usual clean-up closes the new one.
  await service.close();
  const [caterpillar, dad, english, other] = [
    '9787533255619',
    '9787543464575',
    '9780399226908',
    '9787533256753',
  ];
  const library = await testLibrary({
    [`ISBN:${caterpillar}`]: { title: 'Hao e de mao mao chong (Chinese Edition)' },
    [`ISBN:${dad}`]: { title: 'Wǒ bàba' },
    [`ISBN:${english}`]: { title: 'The very hungry caterpillar' },
    [`ISBN:${other}`]: { title: 'Cai cai wo you duo ai ni' },
  });
  service = await testService({ openLibrary: library.url, pause: 1 });
  mum = await service.signIn('13800000001');
  const gran = await service.signIn('13800000002');
  // Brings the title in pinyin into the catalogue before the list arrives, so one line meets a
  // book already known and the others are looked up.
  await gran.post('/books/scan', { isbn: dad });
  while (!homeTitles().includes('Wǒ bàba')) {
    await sleep(20);
    await gran.get('/me');
  }

  // Two lines have the signs for the library's pinyin, one of them with a remark in brackets that
  // must not end up in the title. The third meets an English title and the fourth the pinyin of
  // quite another book, so these two become questions.
  const { id } = await importList(mum, [
    ['好饿的毛毛虫！', caterpillar],
    ['我爸爸（小米的生日礼物）', dad],
    ['好饿的毛毛虫', english],
    ['好饿的小蛇', other],
  ]);
  const counts = async () => (await mum.get(`/import/${id}`)).body.counts;
  // The library is asked over a real connection, so moving the clock isn't enough and the test has
  // to look again and again.
  while ((await counts()).lookup > 0) await sleep(20);
  expect(await counts()).toMatchObject({ shelved: 2, check: 2 });
  // Families with another list, or none, still see the title in pinyin.
  expect(homeTitles()).toEqual(['Wǒ bàba', '好饿的毛毛虫！', '我爸爸']);
  await library.close();
});
