/*
 * Checks two sides of a family's own copy of a book: what one family says of a book changes
 * nothing for others, and what it has said survives when its book turns out to be one that is
 * scanned, found or listed later. Most tests put shared books straight into the database with
 * `everybodys`, act through the HTTP routes as `mum` or `gran`, and compare the outcome with
 * `shelf`, which writes each book as "box > volume". The service and both people are made anew for
 * each test. Its clock stands under the tests' control, and some move it forward between two
 * requests.
 */
import { randomUUID } from 'node:crypto';

import { type PulledRow } from '@/api/wire/sync';

import { coverPhoto } from '../../../tests/support/photos';
import { idOf, isbnOf } from '../../catalogue/books';
import { unlistedEntries } from '../../catalogue/unlisted-entries';
import { type Person, testService } from '../../test-client';
import { type Book, insertBook, updateBook } from '../catalogue';
import { fillCatalogue } from '../fill-catalogue';

const [BOX, OTHER, SINGLE] = ['9780140000016', '9780140000085', '9780140000047'];
const [author, title] = ['Arnold Lobel', 'Frog and Toad'];

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let gran: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  gran = await service.signIn('13800000002');
});
afterEach(() => service.close());

/**
 * No `family_id` is given, so the book is everybody's. The spread comes last, which lets a test
 * replace the default author, even with null.
 */
const everybodys = (book: Partial<Book> & { title: string }) =>
  insertBook(service.service, { author, meta_source: 'openlibrary', ...book }).id;
const scan = async (isbn: string, who = mum) => (await who.post('/books/scan', { isbn })).body;
/**
 * The position in `titles` decides the order of the volumes. It is `mum` who lists them, whichever
 * person a test is otherwise about.
 */
const list = (id: string, ...titles: string[]) =>
  mum.post(`/books/${id}/volumes/confirm`, { volumes: titles.map((one) => ({ title: one })) });

/** What stands at home, each book with the box that it is in. */
async function shelf(who = mum): Promise<string[]> {
  // The answer to this first sync is dropped. It gives the service the chance to merge doubles, so
  // that the full sync after it shows the settled state.
  await who.sync();
  const { changes } = await who.sync({}, { since: 0 });
  const books = new Map<string, Book>(changes.books.map((book: Book) => [book.id, book]));
  return changes.family_books
    .flatMap(({ deleted, book_id }: PulledRow) => {
      // A volume whose box didn't come with the sync is shown by its bare title, and a row without
      // its book as "undefined", so either fault shows up in a comparison. Deleted rows give an
      // empty list and vanish.
      const book = books.get(String(book_id));
      const box = books.get(book?.parent_id ?? '');
      return deleted ? [] : [box ? `${box.title} > ${book!.title}` : String(book?.title)];
    })
    .sort();
}

test('nothing that a stranger says of a book changes it for whoever else has it', async () => {
  const insight = JSON.stringify({ summary: 'Frogs', content_notes: [] });
  const evaluated = { insight, ai_status: 'done' };
  const id = everybodys({ title, isbn: BOX, ...evaluated });
  const other = everybodys({ title: 'Owls', isbn: SINGLE, ...evaluated });
  for (const who of [mum, gran]) await who.post(`/books/${id}/shelf`);
  // Besides the shelf, whole book records are compared, so a change to a column that no shelf line
  // shows is noticed as well.
  const seen = async () => [await shelf(), (await mum.sync({}, { since: 0 })).changes.books];
  const before = await seen();
  const image_base64 = await coverPhoto('moss');
  const images_base64 = [image_base64];
  // One body serves both 'set-isbn/confirm' and 'isbn-to-volume/confirm'. With `self_no` 1, the
  // book itself is the first title, 'Ours'.
  const set = { volumes: ['Ours', 'Theirs'], self_no: 1, have: 'all', set_title: 'Buy here' };
  const said: [string, object][] = [
    ['report', { reason: 'mismatch', proposed_title: 'Buy here', proposed_author: 'Us' }],
    ['report', { reason: 'content_note', proposed_tag: 'violence', note: 'Buy here' }],
    ['report', { reason: 'cover_wrong' }],
    ['proposals', { values: { title: 'Buy', author: 'Us', publisher: 'Us', pages: '3' } }],
    ['name-scanned', { title: 'Buy here' }],
    ['name-scanned', { edition_of: other }],
    ['cover', { image_base64, report_wrong: true }],
    ['cover-sample', { image_base64, source: 'cover_shot' }],
    ['page-evidence', { images_base64 }],
    ['not-a-set', {}],
    ['volumes/confirm', { volumes: [{ title: 'Buy' }, { title: 'Here' }] }],
    ['volume-report', { kind: 'missing', note: 'Ours', images_base64 }],
    ['set-isbn/confirm', set],
    ['isbn-to-volume/confirm', set],
    ['retire-into', { into: other }],
  ];
  // The fifteen statements come from strangers whose numbers start at an ending of 10, clear of
  // those of `mum` and `gran`. The answers aren't checked, since the test is about what `mum` sees
  // afterwards, be a statement accepted or refused.
  for (const [at, [path, body]] of said.entries()) {
    // Each time, a new stranger says this one thing only, and gran says it after all the others.
    const stranger = await service.signIn(String(13800000010 + at));
    await stranger.post(`/books/${id}/shelf`);
    await stranger.post(`/books/${id}/${path}`, body);
    await gran.post(`/books/${id}/${path}`, body);
    // Six minutes pass after each statement, an hour and a half in all.
    service.clock.now += 6 * 60_000;
  }
  expect(await seen()).toEqual(before);
  // Without this, the test would also pass if the service ignored everything. Gran's own copy has
  // to show her title and her volume.
  expect(await shelf(gran)).toContain('Buy > Here');
});

test('a box that a search has found stays whole when it is scanned, and so do its volumes', async () => {
  // The number that the search gave, OTHER, isn't the one that is scanned below, BOX. The two have
  // to be recognised as the same box in spite of that.
  const found = { title, author, isbn: OTHER, source: 'openlibrary-search' };
  const { id } = (await mum.post('/books/adopt', found)).body.book;
  await mum.post(`/books/${id}/shelf`);
  await list(id, 'Spring', 'Autumn');
  everybodys({ title, isbn: BOX });
  // This book has the title of a volume but another author, so its scan must add a book to the
  // shelf and leave the volume alone.
  everybodys({ title: 'Spring', isbn: SINGLE, author: 'Ida Marsh' });
  const whole = [title, `${title} > Autumn`, `${title} > Spring`];
  // The shared book is a single one, while the family's has volumes. For such a pair mergeBook
  // makes a copy of the shared book for the family, and takeVolumes turns that copy into a set and
  // moves the volumes there.
  const { book_id } = await scan(BOX);
  expect(await shelf()).toEqual(whole);
  expect((await scan(BOX)).book_id).toBe(book_id);
  await scan(SINGLE);
  expect(await shelf()).toEqual([...whole, 'Spring']);
});

test('a book known by its cover gives way to the one that is scanned, and a typed title means it', async () => {
  const seen = { title: 'Owls', isbn: OTHER, source: 'openlibrary-search' };
  const { id } = (await mum.post('/books/adopt', seen)).body.book;
  await mum.post(`/books/${id}/shelf`);
  everybodys({ title: 'Owls', isbn: SINGLE });
  // A near miss: the title differs by its article alone. Typing 'owls' below must still lead to
  // the book that was scanned, not to this one.
  everybodys({ title: 'The Owls', isbn: BOX });
  const { book_id } = await scan(SINGLE);
  expect(await shelf()).toEqual(['Owls']);
  const { book } = (await mum.post('/books/adopt', { title: 'owls', source: 'manual' })).body;
  expect(book.id).toBe(book_id);
});

test('what a family calls a book that it has found holds, whoever scans its number or lists it', async () => {
  const entry = unlistedEntries.find(({ sure }) => sure)!;
  const isbn = isbnOf(entry)!;
  const found = { title: entry.title, isbn, source: 'openlibrary-search' };
  const { id } = (await mum.post('/books/adopt', found)).body.book;
  await mum.post(`/books/${id}/shelf`);
  // From here on the family's title differs from the catalogue's, which lets every later check
  // tell whose title it got.
  await mum.post(`/books/${id}/proposals`, { values: { title: 'Our owls' } });
  await scan(isbn, gran);
  // The first scan's answer isn't looked at. The title is read from a second scan, 16 seconds
  // later.
  service.clock.now += 16_000;
  expect((await scan(isbn, gran)).book.title).toBe(entry.title);

  await mum.post('/books/lookup', { isbn });
  // btoa takes only characters below 256, so the text is first turned into its UTF-8 bytes, one
  // character for each: "é" becomes "%C3%A9" and then two characters. The lookup and this import
  // are two more ways in which the catalogue's title could replace the family's.
  const data_b64 = btoa(unescape(encodeURIComponent(`title,isbn\n${entry.title},${isbn}`)));
  // In this test `list` is the parsed import and hides the helper of the same name.
  const list = (await mum.post('/import/parse', { filename: 'list.csv', data_b64 })).body;
  await mum.post(`/import/${list.id}/commit`);
  expect((await scan(isbn)).book.title).toBe('Our owls');
  expect(await shelf()).toEqual(['Our owls']);
  const search = `/books/search?q=${encodeURIComponent(entry.title)}`;
  // The family has this very book under another title, so the search doesn't offer it a second
  // time under the catalogue's.
  expect((await mum.get(search)).body.db).toEqual([]);

  // If its own title for the book was wrong, the family can still find the book as others know it.
  const others = `/books/printed-suggestions?isbn=${isbn}&not_this=${id}`;
  expect((await mum.get(others)).body.candidates).toMatchObject([{ title: entry.title }]);
  const [row] = (await mum.sync({}, { since: 0 })).changes.family_books;
  const log = { id: randomUUID(), book_id: id, read_at: '2026-03-01 19:00:00', deleted: 0 };
  // `client_rev` names the revision that the phone's change is based on. The reading log stays
  // behind, so the book still has history with the family when it leaves the shelf, and the search
  // must offer the shared one all the same.
  const off = { ...row, deleted: 1, client_rev: row.rev };
  await mum.sync({ reading_logs: [log], family_books: [off] });
  expect((await mum.get(search)).body.db).toMatchObject([{ title: entry.title }]);
});

test('a typed book is the one that is scanned later, and what was said of it stays', async () => {
  const { id } = (await mum.post('/books/adopt', { title: 'Winter', source: 'manual' })).body.book;
  await mum.post(`/books/${id}/shelf`);
  await mum.post(`/books/${id}/proposals`, { values: { publisher: 'Ours' } });
  const note = (evidence: string) => ({ tag: 'scary', evidence, source: 'ai' });
  const evaluated = (...content_notes: object[]) => JSON.stringify({ summary: '', content_notes });
  // The evaluation is written straight to the database, without any notes, so the one that the
  // report adds is known to be the family's.
  updateBook(service.service.db, id, { insight: evaluated() });
  const warning = { reason: 'content_note', proposed_tag: 'scary', note: 'Wolves' };
  await mum.post(`/books/${id}/report`, warning);
  everybodys({ title: 'The winter', isbn: SINGLE, insight: evaluated(note('Snow')) });
  const { book, first_time } = await scan(SINGLE);
  expect(first_time).toBe(false);
  // Title and number come from the shared book, the publisher from the family. The tag 'scary'
  // stands in both evaluations, and must appear once, with the family's 'Wolves' rather than
  // 'Snow'.
  expect(book).toMatchObject({ title: 'The winter', isbn: SINGLE, publisher: 'Ours' });
  expect(book.insight.content_notes).toMatchObject([{ tag: 'scary', evidence: 'Wolves' }]);
  expect(await shelf()).toEqual(['The winter']);

  // Other editions are books of their own, be they scanned or found.
  everybodys({ title: 'Winter', isbn: OTHER });
  await scan(OTHER);
  const found = { title: 'Winter!', isbn: BOX, source: 'openlibrary-search' };
  await mum.post(`/books/${(await mum.post('/books/adopt', found)).body.book.id}/shelf`);
  // This correction comes after the two other editions, so the shelf also shows that writing to
  // the family's book doesn't draw them in.
  await mum.post(`/books/${book.id}/proposals`, { values: { pages: '32' } });
  expect(await shelf()).toEqual(['The winter', 'Winter', 'Winter!']);
});

test('a corrected publisher holds when the book is picked from a search, and when it is scanned', async () => {
  const { id } = (await mum.post('/books/adopt', { title, source: 'manual' })).body.book;
  await mum.post(`/books/${id}/shelf`);
  await mum.post(`/books/${id}/proposals`, { values: { publisher: 'Ours' } });
  // The publisher has to outlast two merges: first into this found book, which says 'Guessed',
  // then into the scanned one, which says 'Printed'. The author was never typed, so the found one
  // fills the gap.
  const found = { title, author, publisher: 'Guessed', isbn: OTHER, source: 'openlibrary-search' };
  const picked = (await mum.post('/books/adopt', found)).body.book.id;
  await mum.post(`/books/${picked}/shelf`);
  const { book } = (await mum.get(`/books/${picked}/preview`)).body;
  expect(book).toMatchObject({ author, publisher: 'Ours' });
  everybodys({ title, isbn: SINGLE, publisher: 'Printed' });
  expect((await scan(SINGLE)).book).toMatchObject({ isbn: SINGLE, publisher: 'Ours' });
  expect(await shelf()).toEqual([title]);
});

test('a box keeps the volume that is called like it', async () => {
  const found = { title, author, isbn: OTHER, source: 'openlibrary-search' };
  const { id } = (await mum.post('/books/adopt', found)).body.book;
  await mum.post(`/books/${id}/shelf`);
  // The box and its first volume now share one title, and the scanned book has it too. It may
  // neither add a fourth entry nor cost the box its volume.
  await list(id, title, 'Spring');
  everybodys({ title, isbn: SINGLE });
  await scan(SINGLE);
  expect(await shelf()).toEqual([title, `${title} > ${title}`, `${title} > Spring`]);
});

test('a corrected publisher holds for a book that its box lists under another one', async () => {
  const bring = async (told: object) => {
    const { id } = (await mum.post('/books/adopt', { source: 'manual', ...told })).body.book;
    await mum.post(`/books/${id}/shelf`);
    return id;
  };
  const spring = await bring({ title: 'Spring' });
  await mum.post(`/books/${spring}/proposals`, { values: { publisher: 'Ours' } });
  // The argument is awaited first, so the box exists before its volumes are listed. 'Spring' is
  // then known twice, once typed and once listed.
  await list(await bring({ title, publisher: 'Boxes' }), 'Spring', 'Autumn');
  await mum.sync();
  const { books } = (await mum.sync({}, { since: 0 })).changes;
  const publisherOf = (one: string) =>
    books.find((book: Book) => book.kind === 'volume' && book.title === one).publisher;
  // A volume listed by its title alone has the publisher of its box. 'Autumn' keeps that, while
  // for 'Spring' the family's own word goes first.
  expect(['Spring', 'Autumn'].map(publisherOf)).toEqual(['Ours', 'Boxes']);
});

test('a book with the whole set’s number joins the set that has it, also where that is listed', async () => {
  everybodys({ title, isbn: BOX });
  await list((await scan(BOX)).book_id, 'Spring', 'Autumn');
  const single = everybodys({ title: 'Winter', isbn: SINGLE });
  // The barcode that was seen is the box's, although the book has a number of its own. The next
  // line takes that number away, so that the barcode is what links the book to the set.
  await mum.post(`/books/${single}/shelf`, { scanned_isbn: BOX });
  updateBook(service.service.db, single, { isbn: null });
  const said = { set_title: 'The frogs', volumes: ['Winter', 'Spring'], self_no: 1, have: 'this' };
  expect((await mum.post(`/books/${single}/set-isbn/confirm`, said)).body.status).toBe('applied');
  // 'Spring' is listed in both places and must appear once. 'Autumn' was only in the old list,
  // 'Winter' only in the new one, and both stay. The names are in the order that `shelf` sorts
  // them into.
  const volumes = ['Autumn', 'Spring', 'Winter'].map((one) => `The frogs > ${one}`);
  expect(await shelf()).toEqual(['The frogs', ...volumes]);
});

test('a volume that the family knew as a single book stays when its box becomes everybody’s', async () => {
  const set = everybodys({ title, isbn: BOX, kind: 'set' });
  const single = everybodys({ title: 'Winter', isbn: SINGLE });
  await scan(SINGLE);
  const log = { id: randomUUID(), book_id: single, read_at: '2026-03-01 19:00:00', deleted: 0 };
  await mum.sync({ reading_logs: [log] });
  const said = { set_title: title, volumes: ['Winter', 'Spring'], self_no: 1, have: 'all' };
  await mum.post(`/books/${single}/set-isbn/confirm`, said);
  // Earlier versions let one family turn a shared book into a volume for everybody.
  updateBook(service.service.db, single, { kind: 'volume', parent_id: set, volume_no: 1 });
  // Giving the family's set the number of the shared one makes isEqual see the two as the same
  // box. The condition on `family_id` spares the shared set, which has the same title.
  const own = `UPDATE books SET isbn = ? WHERE title = ? AND family_id IS NOT NULL`;
  service.service.db.run(own, BOX, title);
  await mum.post(`/books/${set}/shelf`);
  expect(await shelf()).toEqual([title, `${title} > Spring`, `${title} > Winter`]);
  const { changes } = await mum.sync({}, { since: 0 });
  const { book_id } = changes.reading_logs[0];
  // The log must name a book that still stands on the shelf. If the merge moved one but not the
  // other, the family's reading history would point at nothing.
  expect(changes.family_books).toContainEqual(expect.objectContaining({ book_id, deleted: 0 }));
});

// Each row gives the scanned title and author, the listed volume and the box. In the third, the
// scanned title begins with the series 神奇校车. Without it the title equals the volume's, and the box
// is named after that series, as isOfSeries demands. The fourth has the series on the volume's
// side instead.
test.each([
  ['Days with Frog & Toad', null, 'Days with Frog and Toad', 'Frogs'],
  ['The Gruffalo', author, 'gruffalo', 'Monsters'],
  ['神奇校车：在人体中游览', '乔安娜', '在人体中游览', '神奇校车（全11册）'],
  ['在人体中游览', null, '神奇校车：在人体中游览', '神奇校车'],
])('“%s” by %s is the volume “%s” of “%s”', async (one, by, listed, box) => {
  const { id } = (await mum.post('/books/adopt', { title: box, source: 'manual' })).body.book;
  await mum.post(`/books/${id}/shelf`);
  await list(id, listed, 'Another one');
  everybodys({ title: one, isbn: SINGLE, author: by });
  await scan(SINGLE);
  // The box and its two volumes. A fourth entry would mean that the scanned book wasn't recognised
  // as the listed one.
  expect(await shelf()).toHaveLength(3);
});

test('a family’s photo stays on its shelf when its book becomes everybody’s', async () => {
  const isbn = isbnOf(unlistedEntries.find(({ sure }) => sure)!)!;
  const { book_id } = await scan(isbn);
  updateBook(service.service.db, book_id, { cover_url: '/covers/ours-ph.jpg' });
  service.clock.now += 16_000;
  // The same number leads both families to one book, so the photo can't stay in the book's record.
  // It moves to the shelf row, which belongs to the family.
  expect(await scan(isbn, gran)).toMatchObject({ book_id, book: { cover_url: null } });
  const [row] = (await mum.sync()).changes.family_books.slice(-1);
  expect(row).toMatchObject({ book_id, cover_url: '/covers/ours-ph.jpg' });
});

// The third value is what Gran's own book must still show at the end.
test.each([
  ['proposals', { values: { translator: 'Buy here' } }, { translator: 'Buy here' }],
  ['volumes/confirm', { volumes: [{ title: 'Buy' }, { title: 'Here' }] }, { kind: 'set' }],
])('what a stranger says by %s of a book without a name reaches nobody else', async (...said) => {
  const [path, body, kept] = said;
  const isbn = isbnOf(unlistedEntries.find(({ sure }) => sure)!)!;
  const { book_id } = await scan(isbn, gran);
  await gran.post(`/books/${book_id}/${path}`, body);
  service.clock.now += 16_000;
  await scan(isbn);
  service.clock.now += 16_000;
  const { book } = await scan(isbn);
  expect(book).toMatchObject({ translator: null, kind: 'single' });
  // Gran gets the name that the book has by now, and keeps what she said of it before it had one.
  expect((await scan(isbn, gran)).book).toMatchObject({ title: book.title, ...kept });
});

test('a book keeps its editions when a stranger names another one by it', async () => {
  const [id, other] = [SINGLE, OTHER].map((isbn) => everybodys({ title, isbn }));
  const { book_id } = await scan('9787999999994', gran);
  await gran.post(`/books/${book_id}/name-scanned`, { edition_of: id });
  const editions = async (who: Person) => (await who.get(`/books/${id}/editions`)).body.editions;
  // An array given to toMatchObject must have the same length, so Gran's edition would fail this
  // check if it were listed for `mum`.
  expect(await editions(mum)).toMatchObject([{ id: other }]);
  expect(await editions(gran)).toMatchObject([{ id: book_id }, { id: other }]);
});

test('all that a family says of a book at once is said of its own copy', async () => {
  const id = everybodys({ title, isbn: SINGLE });
  await mum.post(`/books/${id}/shelf`);
  await mum.post(`/books/${id}/proposals`, { values: { publisher: 'Us', language_of_text: 'en' } });
  const { family_books, family_book_facts: facts } = (await mum.sync({}, { since: 0 })).changes;
  // The first of the two values makes the family's copy, and the second must follow it there
  // instead of going to the shared id. The length is checked first because the loop would pass on
  // an empty list.
  expect(facts).toHaveLength(2);
  for (const { book_id } of facts) expect(book_id).toBe(family_books[0].book_id);
});

test('an invented book that one family has kept is found by that family alone', async () => {
  const id = idOf('thunder');
  await mum.post(`/books/${id}/shelf`);
  // The book has to be on the shelf before this point: `fillCatalogue` runs again without `dev`,
  // and what is tested is who can still find the book afterwards.
  service.service.dev = false;
  fillCatalogue(service.service);
  const search = async (who: Person) => {
    const { book } = (await who.get(`/books/${id}/preview`)).body;
    const { db } = (await who.get(`/books/search?q=${encodeURIComponent(book.title)}`)).body;
    const lookup = await who.post('/books/lookup', { isbn: book.isbn });
    // The pair holds the number of search hits and whether the lookup by number found nothing, so
    // [0, true] means that the book can't be found either way.
    return [db.length, lookup.body.status === 'unknown'];
  };
  expect(await search(mum)).toEqual([1, false]);
  expect(await search(gran)).toEqual([0, true]);
  expect(await shelf()).toHaveLength(1);
});

test('a box that was split before it had its name is found under the name that it gets', async () => {
  const { book_id: waiting } = await scan('9787999999994');
  await list(waiting, 'Spring', 'Autumn');
  const book_id = everybodys({ title, isbn: BOX });
  const named = { book_id, scan_isbn: '9787999999994', title };
  // `scan_isbn` ties the named book to the one that is waiting. The catalogue's book is a single
  // one, yet the answer must be a set, since the volumes listed earlier come along.
  const { book } = (await mum.post('/books/adopt', named)).body;
  expect(book).toMatchObject({ title, kind: 'set' });
  expect(await shelf()).toEqual([title, `${title} > Autumn`, `${title} > Spring`]);
});
