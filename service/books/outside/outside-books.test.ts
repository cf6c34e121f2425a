import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

import { unlistedEntries } from '../../catalogue/unlisted-entries';
import { isbnOf } from '../../catalogue/books';
import { type ServiceOptions } from '../../start';
import { type Person, testService } from '../../test-client';
import { testLibrary } from '../../test-library';
import { askByIsbn, askByWords } from './open-library';

/**
 * Consecutive numbers, of which the first four have names. Tests that use a named one along with a
 * longer list take that list from index 4 or 100 on, so that no number has two roles.
 */
const numbers = Array.from({ length: 200 }, (_, at) => String(9780000000000 + at));
const [BEAR, UNKNOWN, OTHER, BY_HAND] = numbers;
/** The book that the service asks for along with all others. */
const SURE = '9780140328721';
/**
 * Real milliseconds between two requests. It is short to keep the tests fast, yet long enough to
 * be measured in the gaps between requests.
 */
const PAUSE = 60;

/**
 * Two authors and a full date, so that the tests can see the authors joined as "Ida Marsh, Tom
 * Fell" and the date cut down to "1999".
 */
const bear = {
  title: 'A Bear Called Tuesday',
  authors: [{ name: 'Ida Marsh' }, { name: 'Tom Fell' }],
  publishers: [{ name: 'Harbour Lane' }],
  publish_date: 'March 3, 1999',
  number_of_pages: 32,
  cover: { large: 'https://covers.openlibrary.org/b/id/2-L.jpg' },
};

/**
 * These three are replaced before each test, and `service` and `mum` also whenever a test restarts
 * the service. A helper must read them when it is called and not keep an old one.
 */
let library: Awaited<ReturnType<typeof testLibrary>>;
let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;

/**
 * Options given here win over the defaults. With the same `data` path, a second call starts a new
 * service on the old database, and `mum` signs in again with the same phone number.
 */
const start = async (options: Partial<ServiceOptions> = {}) => {
  service = await testService({ openLibrary: library.url, pause: PAUSE, ...options });
  mum = await service.signIn('13800000001');
};
// The library has to be there first, because `start` hands its address to the service.
beforeEach(async () => {
  library = await testLibrary({ [`ISBN:${BEAR}`]: bear });
  await start();
});
// The service goes first, so that it doesn't go on asking a library that has already closed.
afterEach(async () => {
  await service.close();
  await library.close();
});

const scan = async (isbn: string) => (await mum.post('/books/scan', { isbn })).body;
const bookOf = async (id: string) => (await mum.get(`/books/${id}/preview`)).body.book;
/**
 * Takes seconds, while the clock counts milliseconds. It wakes no real timer: a pause between
 * requests still has to pass by itself.
 */
const later = (seconds: number) => void (service.clock.now += seconds * 1000);
/** Looks again and again: an answer of Open Library may come at any time. */
async function until<T>(look: () => Promise<T>): Promise<NonNullable<T>> {
  // There is no limit here, so a wait in vain ends only with the time limit of the test. A zero,
  // `null` or `false` counts as not yet seen, and so a count is returned only once it is above
  // zero.
  for (;;) {
    const seen = await look();
    if (seen) return seen;
    await sleep(20);
  }
}
/**
 * Compares with the placeholder title that a book has until it is identified, and gives back the
 * whole book.
 */
const named = (id: string) =>
  until(async () => {
    const book = await bookOf(id);
    return book.title !== '待识别' && book;
  });

test('a real barcode gets its name, then its cover, and is asked for once', async () => {
  const { book_id: id, status } = await scan(BEAR);
  expect(status).toBe('identifying');
  expect(await named(id)).toMatchObject({
    title: 'A Bear Called Tuesday',
    author: 'Ida Marsh, Tom Fell',
    publisher: 'Harbour Lane',
    pubdate: '1999',
    pages: 32,
    insight: null,
    ai_status: 'none',
    ai_error: null,
  });
  // The cover is fetched by other work than the name, so it may still be missing when `named`
  // returns.
  const cover = await until(async () => (await bookOf(id)).cover_url);
  const picture = await fetch(service.api + cover);
  expect(picture.headers.get('content-type')).toBe('image/jpeg');

  // The service asks neither for an invented book, nor soon again for one that Open
  // Library doesn't know.
  await scan(isbnOf(unlistedEntries[0]));
  // That nobody knows the book is an answer too. It is stored without a `book`, and `ai_error`
  // shows that it has arrived.
  const { book_id: lost } = await scan(UNKNOWN);
  await until(async () => (await bookOf(lost)).ai_error);
  const heard = library.heard.length;
  await mum.post(`/books/${lost}/lookup-later`);
  // Gives a request that shouldn't be made the time to arrive before the count is compared.
  await sleep(PAUSE);
  expect(library.heard).toHaveLength(heard);
  // `UNKNOWN_MS` is 28 days. A day more, and `mayKnow` lets the number be asked for again.
  later(29 * 86_400);
  await mum.post(`/books/${lost}/lookup-later`);
  await until(async () => library.heard.length > heard);
  expect(library.heard.map(({ path }) => path).join()).not.toContain(isbnOf(unlistedEntries[0]));
  expect(library.heard[0].agent).toMatch(/^Wrenfold/);
});

test('nobody waits for a search that nobody makes', async () => {
  const gran = await service.signIn('13800000002');
  service.service.dev = false;
  const { book_id: id, status } = await scan(UNKNOWN);
  expect(status).toBe('identifying');
  await until(async () => (await bookOf(id)).ai_error);
  // The answer to the first scan is still fresh, so `mayKnow` is false, and the second person is
  // told at once.
  expect((await gran.post('/books/scan', { isbn: UNKNOWN })).body.status).toBe('unknown');

  // The library does know this book. Without an `openLibrary` to ask, `mayKnow` is false all the
  // same, and no question is stored.
  service.service.openLibrary = null;
  expect(await scan(BEAR)).toMatchObject({ status: 'unknown', book: { ai_status: 'none' } });
});

test.each([
  ['nothing', null],
  ['a page about repairs', '<html>'],
  ['an error', '{"error":"overloaded"}'],
])('where %s comes back, a scan ends as ever, and a late answer names the book', async (_, say) => {
  // The service from `beforeEach` is closed because this test needs a database file that outlives
  // a restart.
  await service.close();
  const data = join(mkdtempSync(join(tmpdir(), 'outside-')), 'data.db');
  await start({ data });
  library.say = say;
  const { book_id: id } = await scan(BEAR);
  await until(async () => library.heard.length > 0);
  later(16);
  expect(await bookOf(id)).toMatchObject({ title: '待识别', ai_status: 'none' });
  // The book has no name and no open question, and counts as unknown. The next start asks for
  // it all the same.
  service.service.db.run('DELETE FROM outside_questions');
  // An answer without a `book` at the present time would keep the number from being asked for
  // during 28 days. `askForNameless` deletes such rows at the start, and this is what the test
  // relies on.
  const unknown = 'INSERT INTO outside_books VALUES (?, ?, NULL, NULL, NULL)';
  service.service.db.run(unknown, BEAR, service.clock.now);
  service.service.db.run(`UPDATE books SET cover_url = '/covers/ours-ph.jpg' WHERE id = ?`, id);
  await service.close();
  library.say = undefined;
  await start({ data });
  const late = { title: 'A Bear Called Tuesday', ai_error: null, cover_url: null };
  expect(await named(id)).toMatchObject(late);
  // The cover that the family has photographed stays on its own shelf.
  const { changes } = await mum.sync();
  expect(changes.family_books).toMatchObject([{ book_id: id, cover_url: '/covers/ours-ph.jpg' }]);
});

test.each([
  ['are known', true],
  ['nobody knows', false],
])('two hundred that %s are asked for in a few requests, one after another', async (_, isKnown) => {
  const known = isKnown ? numbers : [];
  library.books = Object.fromEntries(known.map((isbn) => [`ISBN:${isbn}`, { title: isbn }]));
  const books = numbers.map((isbn) => ({ id: isbn, isbn, title: '待识别' }));
  await mum.sync({}, { pending_books: books });
  // A book is done when it has a name or an error, which covers both cases of the test. The search
  // in each round has to stay within the database, or the count of requests below would be higher.
  await until(async () => {
    await mum.get('/books/search?q=Book&scope=db');
    const waiting = `SELECT 1 FROM books WHERE title = '待识别' AND ai_error IS NULL`;
    return !service.service.db.get(waiting);
  });
  // `slice(1)` shifts the positions by one, so `before` is the place of the previous request in
  // the full list.
  const gaps = library.heard.slice(1).map(({ at }, before) => at - library.heard[before].at);
  // With `AT_ONCE` at 40, two hundred numbers make 200 / 40 = 5 requests, and no two of them are
  // open at the same time.
  expect([library.most, library.heard.length]).toEqual([1, 5]);
  expect(Math.min(...gaps)).toBeGreaterThanOrEqual(PAUSE);
});

/**
 * Resolves to a function that reads the counts anew at each call, since they change while the
 * import goes on. The lines are CSV, so a title with a comma would need quotes.
 */
const importList = async (lines: string[]) => {
  const data_b64 = Buffer.from(['书名,ISBN', ...lines].join('\n')).toString('base64');
  const { id } = (await mum.post('/import/parse', { filename: 'list.csv', data_b64 })).body;
  await mum.post(`/import/${id}/commit`);
  return async () => (await mum.get(`/import/${id}`)).body.counts;
};

test('what is scanned last is asked for first, also on the first evening with a model', async () => {
  // As the first book of a long list, this one would be asked for last.
  const books = [BEAR, ...numbers.slice(4)].map((isbn) => ({ id: isbn, isbn, title: '待识别' }));
  await mum.sync({}, { pending_books: books });
  await until(async () => library.heard.length > 0);
  await named((await scan(BEAR)).book_id);
  // Requests for covers are heard as well and would shift the positions, so only those for names
  // are counted.
  const lists = library.heard.filter(({ path }) => path.includes('bibkeys'));
  expect(lists.findIndex(({ path }) => path.includes(BEAR))).toBeLessThan(4);
});

test('a scan that breaks the answer keeps no other from its name, and neither does a list', async () => {
  const listed = numbers.slice(100, 180);
  // One such record spoils the answer for each number in the same request.
  for (const isbn of [OTHER, listed[0], listed[50]]) library.books[`ISBN:${isbn}`] = 'broken';
  await importList(listed.map((isbn) => `Book ${isbn},${isbn}`));
  // Both are asked for together and fail. For a group of two, `askForSome` sets `failed` to
  // ceil(log2(80 / 2)) = 6, and 40 / 2 ** 6 is below one, so each is then asked for alone.
  const scans = [OTHER, BEAR].map((isbn) => ({ id: isbn, isbn, title: '待识别' }));
  await mum.sync({}, { pending_books: scans });
  await named(BEAR);
  const left = 'SELECT COUNT(*) AS n FROM outside_questions';
  // Most of the list is still open when the scanned book has its name, which shows that the scans
  // went ahead.
  expect(service.service.db.get<{ n: number }>(left)!.n).toBeGreaterThan(30);

  // The request for both books fails, and then three for `OTHER` alone. Even so, this book doesn't
  // count as unknown.
  const isOther = ({ path }: { path: string }) => path.includes(OTHER);
  // The joint request puts `OTHER` at 6 failures and three more put it at 9, one short of `TRIES`.
  // The record has to be mended now, since the next failure would give the book up.
  await until(async () => library.heard.filter(isOther).length > 3);
  library.books[`ISBN:${OTHER}`] = { title: 'Moss' };
  expect(await named(OTHER)).toMatchObject({ title: 'Moss' });
});

test.each([
  ['breaks the answer', 'broken'],
  ['always ends with an error', 'lost'],
])('a list gets all, also the one that %s, and a scan waits for none', async (_, record) => {
  const listed = numbers.slice(100, 140);
  for (const isbn of listed) library.books[`ISBN:${isbn}`] = { title: `Book ${isbn}` };
  // The groups around this book shrink from at most 40 to 20, 10, 5, 2 and 1. Alone, it fails four
  // more times, from 6 to 10, and is then given up, so that its row goes on with the title from
  // the list.
  library.books[`ISBN:${listed[17]}`] = record;
  const counts = await importList(listed.map((isbn) => `Book ${isbn},${isbn}`));
  const { book_id: id } = await scan(BEAR);
  const shelved = await until(async () => {
    // Moves the clock in each round, so that rows which still wait for an answer come to the end
    // of their wait.
    later(16);
    const { shelved, lookup, failed } = await counts();
    // Books that Open Library is still asked for don't count as failed.
    expect(failed).toBe(0);
    return lookup === 0 && shelved;
  });
  expect(shelved).toBe(40);
  expect(await named(id)).toMatchObject({ title: bear.title });
  const asked = library.heard.map(({ path }) => path);
  const last = asked.findLastIndex((path) => path.includes('bibkeys'));
  // The `&` right after `SURE` shows that no number of the list was in the same request as the
  // scanned one.
  const alone = expect.stringContaining(`bibkeys=ISBN:${BEAR},ISBN:${SURE}&`);
  const cover = expect.stringMatching(/^\/b\/id/);
  // Only what came before the last request for names is looked at: the scan and its cover were
  // both served while the list was still being asked for.
  expect(asked.slice(0, last)).toEqual(expect.arrayContaining([alone, cover]));
});

test.each([
  ['an error', '<html>'],
  ['that nothing is known', '{}'],
])('where %s comes back for moments, lists go on, and scans at once', async (_, say) => {
  library.books[`ISBN:${OTHER}`] = { title: 'Moss' };
  library.say = say;
  const counts = await importList([`Moss,${OTHER}`]);
  // After ten requests, the next wait is longer than all before it together.
  await until(async () => library.heard.length === 10);
  // Sixteen seconds are well below `PATIENCE_MS`, so Open Library still counts as reachable and
  // the row goes on waiting.
  later(16);
  expect(await counts()).toMatchObject({ lookup: 1 });
  library.say = undefined;
  const { book_id: id } = await scan(BEAR);
  const start = Date.now();
  await named(id);
  // The scan has to start a request by itself. If it sat out the long wait that has built up, it
  // would take more than these 16 pauses, which are 960 ms.
  expect(Date.now() - start).toBeLessThan(16 * PAUSE);
  await until(async () => (await counts()).shelved === 1);
});

test('older books have a number of ten digits, and are the ones that their barcodes show', async () => {
  await service.close();
  const data = join(mkdtempSync(join(tmpdir(), 'outside-')), 'data.db');
  await start({ data });
  // The same books have the ten-digit numbers 0064430170 and 0064431789. The last digit differs
  // because each form computes its own check digit.
  const [moon, wild] = ['9780064430173', '9780064431781'];
  library.books[`ISBN:${moon}`] = { title: 'Goodnight Moon' };
  const counts = await importList(['Goodnight Moon,0-06-443017-0']);
  await until(async () => (await counts()).shelved === 1);
  const { book_id: id, first_time } = await scan(moon);
  expect(first_time).toBe(false);
  // With a wrong digit, it is not this book's number.
  expect((await scan('0064430171')).book_id).not.toBe(id);

  // Earlier versions stored ten digits as they were, and so one of these books twice.
  const { book_id: twin } = await scan(wild);
  // Any other book will do here. It is given the ten-digit number of `wild` below, so that the
  // database holds that book twice.
  const { book_id: second } = await scan(OTHER);
  const keep = 'UPDATE books SET isbn = ? WHERE id = ?';
  service.service.db.run(keep, '0064430170', id);
  service.service.db.run(keep, '0064431789', second);
  await service.close();
  await start({ data });
  // After the restart, both barcodes lead to the books that had them first, so `second` has been
  // merged into `twin` and not the other way round.
  expect([(await scan(moon)).book_id, (await scan(wild)).book_id]).toEqual([id, twin]);
  const { db } = (await mum.get('/books/search?q=0-06-443017-0&scope=db')).body;
  expect(db).toMatchObject([{ id }]);
});

test('covers that are never sent hold up no other for long', async () => {
  const { db } = service.service;
  // Nine are needed: the first round stops at `MOST_FAILURES`, which is 5, and leaves four that
  // haven't been tried.
  const lost = numbers.slice(100, 109);
  for (const isbn of lost) {
    // The 9 ms put these covers before that of the scanned book, because the highest `at` is
    // fetched first.
    db.run(`INSERT INTO outside_books VALUES (?, ?, '{}', 5, NULL)`, isbn, service.clock.now + 9);
  }
  const { book_id: id } = await scan(BEAR);
  // `covers` turns `at` negative before it fetches, so a row below zero has been tried and ranks
  // behind all that haven't.
  const failed = 'SELECT COUNT(*) AS n FROM outside_books WHERE at < 0';
  await until(async () => db.get<{ n: number }>(failed)!.n === 5);
  expect((await bookOf(id)).cover_url).toBeNull();
  // Makes `OTHER` newer than the rest. The second round then takes its cover, the four untried
  // ones and that of `BEAR`. Four failures are below the limit of 5, so `BEAR` gets its turn.
  later(1);
  library.books[`ISBN:${OTHER}`] = bear;
  await scan(OTHER);
  await until(async () => (await bookOf(id)).cover_url);
});

test('no name waits for a cover that never comes', async () => {
  library.books[`ISBN:${OTHER}`] = {
    title: 'Moss',
    cover: { large: `${library.url}/b/id/6-L.jpg` },
  };
  await scan(OTHER);
  await until(async () => library.heard.some(({ path }) => path.startsWith('/b/id/6')));
  expect(await named((await scan(BEAR)).book_id)).toMatchObject({ title: bear.title });
  // The request for the cover was still open.
  expect(library.most).toBe(2);
});

test('while nobody answers, a list comes in as it is, and what is said later is added', async () => {
  // The list calls this book "Ours". As the titles don't match, the answer must add nothing, and
  // the author stays empty below.
  library.books[`ISBN:${OTHER}`] = { ...bear, title: 'Quite another one' };
  library.books[`ISBN:${BY_HAND}`] = { title: 'Moss' };
  library.say = '<html>';
  const counts = await importList([
    `"${bear.title}: a story",${BEAR}`,
    `Ours,${OTHER}`,
    `Nobody’s,${UNKNOWN}`,
    `,${BY_HAND}`,
  ]);
  // The clock has to pass `PATIENCE_MS`. From then on `isReachable` is false, and the rows are
  // finished with what the list says.
  await until(async () => {
    later(16);
    return (await counts()).lookup === 0;
  });
  // The three rows with a title are shelved under it. The fourth has only a number, so nothing can
  // be shelved yet.
  expect(await counts()).toMatchObject({ shelved: 3, failed: 1 });

  // Another scan doesn't start the wait for Open Library from the beginning.
  service.service.dev = false;
  const { book_id: id, status } = await scan(numbers[4]);
  // The question is stored even so, but nobody is told to wait for its answer.
  expect(status).toBe('unknown');
  expect((await mum.post(`/books/${id}/lookup-later`)).body).toEqual({ queued: false });
  const next = await importList([`The next one,${numbers[5]}`]);
  later(16);
  expect(await next()).toMatchObject({ shelved: 1 });

  library.say = undefined;
  library.books[`ISBN:${numbers[4]}`] = { title: 'A late one' };
  // Scanning again prompts a request now that the library answers, instead of leaving the book to
  // the next try.
  await scan(numbers[4]);
  expect(await named(id)).toMatchObject({ title: 'A late one' });
  // Without a model, the book isn't evaluated, either.
  expect((await mum.post(`/books/${id}/enrich`)).body).toEqual({ queued: false });
  // The row without a title gets one from the late answer and no longer counts as failed.
  await until(async () => (await counts()).failed === 0);
  const books = 'SELECT title, author FROM books WHERE isbn IN (?, ?, ?) ORDER BY isbn';
  expect(service.service.db.all(books, BEAR, OTHER, BY_HAND)).toEqual([
    { title: `${bear.title}: a story`, author: 'Ida Marsh, Tom Fell' },
    { title: 'Ours', author: null },
    { title: 'Moss', author: null },
  ]);
});

test('records are read as their libraries write them, and words of two signs are found', async () => {
  const { openLibrary } = service.service;
  // Each record is paired with the count to be read from it. In the third, 31 numbered pages and
  // one more make 32, and the last gives no number at all.
  const pages = [
    [{ number_of_pages: '32' }, 32],
    [{ pagination: '[32] p.' }, 32],
    [{ pagination: '31, [1] p. :' }, 32],
    [{ pagination: '1 v. (unpaged)' }, null],
  ] as const;
  const books = pages.map(([record], at) => [
    `ISBN:${numbers[at]}`,
    { title: 'Moss /', ...record },
  ]);
  library.books = Object.fromEntries(books);
  const found = await askByIsbn(openLibrary!, numbers.slice(0, pages.length));
  expect([...found!.values()].map((book) => [book.title, book.pages])).toEqual(
    pages.map(([, count]) => ['Moss', count]),
  );
  library.docs = [{ title: 'Moss', isbn: [BEAR] }];
  const closing = new AbortController().signal;
  expect(await askByWords(openLibrary!, '苔藓', closing)).toMatchObject([{ isbn: BEAR }]);
});

test('what comes back is data: it steers no text, and only pictures become covers', async () => {
  const { url } = library;
  // Each field has a wrong type, a control character or an absurd size. A bad field is dropped by
  // itself: the first book still gets its title, and the second stays nameless because its only
  // field is no text.
  library.books = {
    [`ISBN:${BEAR}`]: {
      title: ` \u202eAll\u0000 the\n\nways `,
      authors: 'none',
      publishers: [null, { name: 7 }],
      publish_date: {},
      number_of_pages: '9'.repeat(99),
      cover: { large: `${url}/b/id/3-L.jpg` },
    },
    [`ISBN:${UNKNOWN}`]: { title: ['x'] },
    [`ISBN:${OTHER}`]: { title: 'x'.repeat(4000), cover: { large: `${url}/b/id/4-L.jpg` } },
  };
  const ids = [];
  for (const isbn of [BEAR, UNKNOWN, OTHER]) ids.push((await scan(isbn)).book_id);
  const nothing = { author: null, publisher: null, pubdate: null, pages: null };
  expect(await named(ids[0])).toMatchObject({ title: 'All the ways', ...nothing });
  expect((await named(ids[2])).title).toHaveLength(300);
  // `keepCover` clears `picture` also when the image can't be used. An empty result therefore
  // means that both covers were fetched and dealt with, and not that they are still to come.
  const wanted = 'SELECT 1 FROM outside_books WHERE picture IS NOT NULL';
  await until(async () => !service.service.db.get(wanted));
  expect(library.heard.filter(({ path }) => path.startsWith('/b/id'))).toHaveLength(2);
  expect(await bookOf(ids[1])).toMatchObject({ title: '待识别', cover_url: null });
  for (const id of ids) expect((await bookOf(id)).cover_url).toBeNull();
});

test('erotica is for adults as soon as it has its name, and searches leave it out', async () => {
  // The first book has a word for young readers beside the erotica and is for adults all the same,
  // while the second has a subject for children and isn't.
  const books = [
    { title: 'Velvet Silk', isbn: BEAR, subjects: ['Juvenile delinquents', 'Fiction, erotica'] },
    { title: 'Velvet Moss', isbn: OTHER, subjects: ['Erotic stories', 'Children’s fiction'] },
    { title: 'Velvet Rain', isbn: BY_HAND },
  ];
  const audiences = [];
  for (const { title, isbn, subjects } of books) {
    // A record by number has its subjects as objects with a `name`, while the results of a search
    // below have plain strings.
    library.books[`ISBN:${isbn}`] = { title, subjects: subjects?.map((name) => ({ name })) };
    const { book_id: id } = await scan(isbn);
    audiences.push((await named(id)).audience);
    await mum.post(`/books/${id}/shelf`);
  }
  expect(audiences).toEqual(['adult', null, null]);

  const silk = { title: 'Velvet Silk and Lace', subject: ['Erotica'], isbn: [numbers[4]] };
  library.docs = [silk, { title: 'Velvet Snow', isbn: [numbers[5]] }];
  const search = async (who: Person) => {
    const { db, external } = (await who.get('/books/search?q=velvet')).body;
    // Cuts off "Velvet " with its seven characters, and sorts, so that the order of the results
    // doesn't matter.
    return [...db, ...external].map(({ title }: { title: string }) => title.slice(7)).sort();
  };
  const dad = await service.signIn('13800000005');
  // The book for adults is on her own shelf, so she still finds it. "Silk and Lace" from outside
  // is shown to neither of them.
  expect(await search(mum)).toEqual(['Moss', 'Rain', 'Silk', 'Snow']);
  expect(await search(dad)).toEqual(['Moss', 'Rain', 'Snow']);
  const { candidates } = (await dad.post('/books/cover-match', { title: 'Velvet' })).body;
  expect(candidates).toMatchObject([{ title: 'Velvet Moss' }, { title: 'Velvet Rain' }]);
  // A child finds no other book for adults, either.
  const { db } = service.service;
  const author = 'Ida Marsh';
  db.run(`UPDATE books SET audience = 'adult', author = ? WHERE title = 'Velvet Rain'`, author);
  // The same title and author under another number, and without a subject that gives it away. It
  // must not come back from outside once the book in the database is hidden.
  library.docs.push({ title: 'Velvet Rain', author_name: [author], isbn: [numbers[6]] });
  expect(await search(dad)).toEqual(['Moss', 'Rain', 'Snow']);
  db.run(`UPDATE users SET child_id = 'kid' WHERE id = ?`, dad.userId);
  expect(await search(dad)).toEqual(['Moss', 'Snow']);
});

test.each([
  ['nobody', false, 'openlibrary-search'],
  ['others', true, 'ai_search'],
])(
  'a scanned copy takes the place of what a search found, where %s had it before',
  async (_, isKnown, source) => {
    // The title has to come from the edition and not from the work, and a work without a number is
    // left out.
    library.docs = [
      {
        title: 'Urso',
        author_name: ['Ida Marsh'],
        editions: { docs: [{ ...bear, isbn: [OTHER] }] },
      },
      { title: 'Without a number' },
    ];
    // One author less than in the record of `OTHER`: the two copies have to be seen as one book
    // although their authors differ in part.
    library.books[`ISBN:${BEAR}`] = { ...bear, authors: [{ name: 'Ida Marsh' }] };
    library.books[`ISBN:${OTHER}`] = bear;
    const search = async () =>
      (await mum.get('/books/search?q=bear%20tuesday&scope=external')).body.external;
    const [found, ...others] = await search();
    expect([found, others]).toMatchObject([
      { title: bear.title, isbn: OTHER, meta_source: 'openlibrary-search' },
      [],
    ]);
    const taken = await mum.post('/books/adopt', { ...found, source });
    const { id } = taken.body.book;
    const { pages } = await until(async () => (await bookOf(id)).cover_url && bookOf(id));
    expect(pages).toBe(32);
    // The book is now in the catalogue, so the search outside doesn't offer it a second time.
    expect(await search()).toEqual([]);

    const wish = { id: 'wish', book_id: id, source: 'search', deleted: 0, client_rev: 0 };
    await mum.sync({ wishlist: [wish] });
    // Here the scanned number already has a book of its own, so the adopted one has to give way to
    // an existing book and not to a new one.
    if (isKnown) {
      const dad = await service.signIn('13800000005');
      const { book_id: his } = (await dad.post('/books/scan', { isbn: BEAR })).body;
      await until(async () => (await dad.get(`/books/${his}/preview`)).body.book.pages);
    }
    const { book_id: own } = await scan(BEAR);
    await named(own);
    // The old id still works and leads to the scanned copy, so links that devices have kept don't
    // break.
    expect((await bookOf(id)).id).toBe(own);
    expect((await mum.sync()).changes.wishlist).toMatchObject([{ id: 'wish', book_id: own }]);
    expect(await search()).toEqual([]);

    // When Open Library doesn't answer, the books from elsewhere are still found.
    library.say = '<html>';
    const dinosaurs = `/books/search?q=${encodeURIComponent('恐龙')}&scope=external`;
    expect((await mum.get(dinosaurs)).body.external).not.toEqual([]);
  },
);

test('a wished book that another family brings in is one book when it comes home', async () => {
  library.books[`ISBN:${OTHER}`] = { title: 'Moss' };
  const found = { title: 'Moss', isbn: OTHER, source: 'openlibrary-search' };
  const { id: wished } = (await mum.post('/books/adopt', found)).body.book;
  const dad = await service.signIn('13800000005');
  const { book_id: id } = (await dad.post('/books/scan', { isbn: OTHER })).body;
  // Waits for the name, so that the scan at home finds a finished book and is `resolved` at once.
  await until(async () => (await dad.get(`/books/${id}/preview`)).body.book.title === 'Moss');
  expect(await scan(OTHER)).toMatchObject({ status: 'resolved', book_id: wished });
});
