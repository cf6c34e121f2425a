/*
 * Checks when two books with one title become one and when they stay apart. Each test builds a
 * home through the same calls that a phone makes (scan, adopt, sync, import), then reads the
 * database directly to see which ISBNs are at home or how many rows hang on each book. The first
 * half is about a parent who changes the shelf, the second about a member who may only log
 * readings. The service and the parent are set up anew for every test.
 */
import { type Person, testService } from '../../test-client';
import { type Book, insertBook } from '../catalogue';
import { keyTitles } from '../same-title';

const [FOUND, OTHER, OURS] = ['9780140000085', '9780140000047', '9780140000016'];
const [title, author] = ['Frog and Toad', 'Arnold Lobel'];

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
});
afterEach(() => service.close());

/**
 * SQLite sorts NULL first and ISBNs as text, so a book without a number leads, and OTHER (ending
 * in 047) comes before FOUND (ending in 085). The expected lists below rely on this order.
 */
const atHome = () =>
  service.service.db.all(`SELECT b.isbn FROM rows r JOIN books b ON b.id = r.book_id
    WHERE r.tab = 'family_books' AND r.deleted = 0 ORDER BY b.isbn`);
const importBoth = async () => {
  const list = `书名,ISBN\n${title},${OTHER}\n${title},${FOUND}`;
  const data_b64 = Buffer.from(list).toString('base64');
  const { id } = (await mum.post('/import/parse', { filename: 'a.csv', data_b64 })).body;
  return (await mum.post(`/import/${id}/commit`)).body;
};
/**
 * The fact that a phone sends after scanning the found book. isUnsure ignores the ISBN column of a
 * copy found by title, so a fact like this has to show which edition it is.
 */
const scanned = (book_id: string) => ({
  family_book_facts: [{ id: 'seen', book_id, field: 'scanned_isbn', value: FOUND }],
});

test.each([
  [
    'scanned one after the other',
    async (id: string) => {
      await mum.sync(scanned(id));
      await mum.post('/books/scan', { isbn: OTHER });
    },
  ],
  [
    'scanned without a connection',
    (id: string) =>
      mum.sync(
        { family_books: [{ id: 'row', book_id: 'new' }], ...scanned(id) },
        { pending_books: [{ id: 'new', isbn: OTHER, title: '待识别' }] },
      ),
  ],
  [
    'where the found one’s barcode isn’t the one that the search had guessed',
    async (id: string) => {
      await mum.post('/books/scan', { isbn: OURS });
      // The family's barcode is OURS, but the copy keeps FOUND in its ISBN column, which is why
      // this case expects the same list as the others.
      await mum.post('/books/adopt', { title, book_id: id, scan_isbn: OURS });
      await mum.post('/books/scan', { isbn: OTHER });
    },
  ],
  ['on a list that begins with the new one', () => importBoth()],
  [
    'on a list, where the found one was given away, and comes back with a yes',
    async () => {
      // A book that was given away keeps its shelf row with deleted = 1, so atHome leaves it out
      // until the import brings it back.
      service.service.db.run(`UPDATE rows SET deleted = 1,
        data = json_set(data, '$.away_reason', 'given') WHERE tab = 'family_books'`);
      const { id, rows } = await importBoth();
      // Counted from 0, row 1 is the line with FOUND, the book that was given away. It needs a yes
      // to come back.
      await mum.post(`/import/${id}/rows/${rows[1].id}`, { action: 'confirm' });
    },
  ],
])('two editions stay apart, of which a search had found one: %s', async (_, act) => {
  // Both editions have the same title and author. Unless the found one is known to be FOUND, OTHER
  // would take its place and only one book would be left.
  insertBook(service.service, { title, author, isbn: OTHER, meta_source: 'openlibrary' });
  const found = { title, author, isbn: FOUND, source: 'openlibrary-search' };
  const { id } = (await mum.post('/books/adopt', found)).body.book;
  await mum.post(`/books/${id}/shelf`);
  await act(id);
  expect(atHome()).toEqual([{ isbn: OTHER }, { isbn: FOUND }]);
});

test.each([
  ['दादा', 'दादी', 'दद'],
  ['?', '🐶', ''],
])('“%s” and “%s” stay two books, also where both had the key “%s”', async (one, other, key) => {
  for (const typed of [one, other]) {
    const { book } = (await mum.post('/books/adopt', { title: typed, source: 'manual' })).body;
    await mum.post(`/books/${book.id}/shelf`);
  }
  const { db } = service.service;
  // Puts both titles under one key, as if they were the same, so that keyTitles has to tell them
  // apart again.
  db.run('UPDATE books SET title_key = ? WHERE title IN (?, ?)', key, one, other);
  keyTitles(service.service);
  insertBook(service.service, { title: other, isbn: OTHER });
  await mum.post('/books/scan', { isbn: OTHER });
  // OTHER has taken the place of the one typed book that has its title. Under a shared key
  // titledSo would find two typed books and leave out both, and three books would be at home.
  expect(atHome()).toEqual([{ isbn: null }, { isbn: OTHER }]);
});

test('a found book that an older copy of the service has lost keeps the barcode that was scanned of it', async () => {
  await mum.sync({ family_books: [{ id: 'row', book_id: 'lost' }], ...scanned('lost') });
  const found = { title, author, isbn: FOUND, meta_source: 'openlibrary-search' };
  // The book itself arrives after its shelf row and its scanned barcode, which until now pointed
  // to an id that the service didn't know.
  await mum.sync({}, { pending_books: [{ ...found, id: 'lost', rev: 1 }] });
  insertBook(service.service, { title, author, isbn: OTHER, meta_source: 'openlibrary' });
  await mum.post('/books/scan', { isbn: OTHER });
  expect(atHome()).toEqual([{ isbn: OTHER }, { isbn: FOUND }]);
});

test('a scanned book that waits for its name is no other that has given its barcode to a typed title', async () => {
  const pending = { title: '待识别', isbn: null };
  const { id_map } = await mum.sync(
    { family_books: [{ id: 'row', book_id: 'waits' }] },
    {
      pending_books: [
        { ...pending, id: 'waits', isbn: OTHER },
        { ...pending, id: 'typed' },
      ],
    },
  );
  const { waits, typed } = id_map.books;
  // The two have the same title, and only one has a barcode. If the title were enough to pair
  // them, both would be given one id.
  expect(typed).not.toBe(waits);
});

const pending = { isbn: null, title: '待识别' };
/**
 * The log's id is fixed, so sending it again with another book_id moves the same reading instead
 * of adding a second one.
 */
const reading = (book_id: string) => ({
  reading_logs: [{ id: 'read', book_id, read_at: '2026-03-01T19:00:00' }],
});
const known = { title, author, isbn: OTHER, meta_source: 'openlibrary' };

/** Somebody who may only log readings, in a family that has a typed title at home and in its plan. */
async function aunt(): Promise<Person> {
  const { invite_code } = (await mum.get('/me')).body.family;
  const person = await service.signIn('13800000002');
  await person.scope('/family/join', { invite_code });
  await mum.post(`/family/members/${person.userId}/approve`);
  await mum.post(`/family/members/${person.userId}/perms`, { inventory: false });
  // Gives the typed book two rows, one on the shelf and one in the plan, and no ISBN. The reading
  // that a case adds should become its third.
  await mum.sync(
    {
      family_books: [{ id: 'row', book_id: 'typed' }],
      plan_picks: [{ id: 'pick', book_id: 'typed' }],
    },
    { pending_books: [{ ...pending, id: 'typed', title }] },
  );
  return person;
}

/** How much is noted of each book. */
const noted = () =>
  service.service.db.all(`SELECT COUNT(*) AS rows FROM rows
    WHERE deleted = 0 AND tab IN ('family_books', 'plan_picks', 'reading_logs') GROUP BY book_id`);

test.each([
  [
    'scans it',
    async (aunt: Person) => {
      const { book_id, on_shelf } = (await aunt.post('/books/scan', { isbn: OTHER })).body;
      expect(on_shelf).toBe(true);
      await aunt.sync(reading(book_id));
    },
  ],
  [
    'scans it without a connection',
    (aunt: Person) =>
      aunt.sync(reading('new'), { pending_books: [{ ...pending, id: 'new', isbn: OTHER }] }),
  ],
  [
    'types its title, as nobody knows its barcode',
    async (aunt: Person) => {
      const { book_id } = (await aunt.post('/books/scan', { isbn: FOUND })).body;
      await aunt.sync(reading(book_id));
      // The reading exists before the name does. That is the case which replaceAtHome hands to
      // findOnShelf: a book that was read but isn't on the shelf.
      await aunt.post(`/books/${book_id}/name-scanned`, { title });
    },
  ],
  [
    'reads it before it has a name, and then picks it from the catalogue',
    async (aunt: Person, { id }: Book) => {
      const { book_id } = (await aunt.post('/books/scan', { isbn: FOUND })).body;
      const { push_revs } = await aunt.sync(reading(book_id));
      const [log] = reading(id).reading_logs;
      // Sends the revision that the service returned for the first push, so this counts as a
      // change to that log.
      await aunt.sync({ reading_logs: [{ ...log, client_rev: push_revs['reading_logs:read'] }] });
    },
  ],
  [
    'reads it before it has a name, and then finds it by a search',
    async (aunt: Person, { id }: Book) => {
      const { book_id } = (await aunt.post('/books/scan', { isbn: FOUND })).body;
      await aunt.sync(reading(book_id));
      await aunt.post('/books/adopt', { title, book_id: id, scan_isbn: FOUND });
    },
  ],
  [
    'types its title without a connection',
    (aunt: Person) =>
      aunt.sync(reading('new'), { pending_books: [{ ...pending, id: 'new', title }] }),
  ],
])('a reading is of the typed book at home where somebody who may only log %s', async (_, act) => {
  // Arguments are evaluated from left to right, so the typed title is at home before the catalogue
  // gets an edition of that name.
  await act(await aunt(), insertBook(service.service, known));
  // One group of three means that shelf row, plan pick and reading all hang on one book. A reading
  // left on a book of its own would give two groups, of 2 and 1.
  expect(noted()).toEqual([{ rows: 3 }]);
});

test.each([
  [
    'brings back an old reading of another edition, which the service had lost',
    async (person: Person, { id }: Book) => {
      const [log] = reading(id).reading_logs;
      await person.sync({ reading_logs: [{ ...log, client_rev: 1, again: true }] });
    },
  ],
  [
    'looks another edition up, and reads nothing',
    async (person: Person, { id }: Book) => {
      // The book is neither on the shelf nor read, so replaceAtHome does nothing with it.
      await person.post('/books/lookup', { isbn: FOUND });
      await person.post('/books/adopt', { title, book_id: id, scan_isbn: FOUND });
    },
  ],
])('a typed book at home stays as it is where somebody who may only log %s', async (_, act) => {
  await act(await aunt(), insertBook(service.service, known));
  // Still no ISBN: the typed book hasn't given way to the edition with OTHER.
  expect(atHome()).toEqual([{ isbn: null }]);
});
