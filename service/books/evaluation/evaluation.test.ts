/*
 * Runs the whole service against a model and a library that the tests control, and checks which
 * questions the model gets, in which order, and what ends up in the books. `model.answers` and
 * `model.fault` decide the replies, and `model.heard` keeps the questions. Time passes by writing
 * to `service.clock.now`, mostly in `until` and `aWhile`, so that days take milliseconds. Tests
 * about restarts close the service and start it again with a `data.db` of their own, because that
 * is what has to outlast it.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

import { noteAttempt } from '../../core/attempts';
import { mergeFamilies } from '../../merging/merge-families';
import { type ServiceOptions } from '../../start';
import { type Person, testService } from '../../test-client';
import { testLibrary } from '../../test-library';
import { testModel } from '../../test-model';
import { type Book, getBook, insertBook, updateBook } from '../catalogue';
import { mergeBook, ownCopy } from '../same-book/merge-books';

const both = (zh: string, en: string) => ({ zh, en });
/**
 * The answer in the model's own form, which tests spread to change one property. In the stored
 * evaluation `read_aloud` becomes `listen_age`, the Chinese text of a note becomes its `evidence`,
 * and `how: 'unknown'` becomes null.
 */
const BEAR = {
  known: true,
  audience: 'kids',
  language: 'en',
  summary: both('小熊星期二来了。', 'A bear comes on a Tuesday.'),
  read_aloud: { from: 3, to: 6 },
  read_alone: { from: 6, to: 8 },
  genres: ['animal'],
  themes: [both('友谊', 'friendship')],
  abilities: [{ key: 'social', score: 3, ...both('讲朋友', 'About friends') }],
  notes: [{ tag: 'scary', how: 'unknown', scope: 'recurring', ...both('有雷雨', 'A storm') }],
};

let model: Awaited<ReturnType<typeof testModel>>;
let library: Awaited<ReturnType<typeof testLibrary>>;
let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;

const start = async (options: Partial<ServiceOptions> = {}) => {
  const outside = { model: model.setting, openLibrary: library.url, pause: 20 };
  // The options come last, so `model: undefined` starts a service without a model although the
  // test's model is running.
  service = await testService({ ...outside, ...options });
  // The number is the same at each start, so that after a restart with the same data `mum` is
  // again the person who owns the books.
  mum = await service.signIn('13800000001');
};
// The model and the library come first, because `start` reads their addresses.
beforeEach(async () => {
  model = await testModel({ book: BEAR });
  library = await testLibrary();
  await start();
});
afterEach(async () => {
  // Closed before the servers, so that no question goes to one that is gone.
  await service.close();
  await Promise.all([library.close(), model.close()]);
});

const asked = () => model.heard.map(({ told }) => told.title);
const home = () => service.service.db.get<{ id: string }>('SELECT family_id AS id FROM users')!.id;
const stored = (id: string) => getBook(service.service.db, id)!;
const bookOf = async (id: string, who = mum) => (await who.get(`/books/${id}/preview`)).body.book;
/** Looks again every two seconds of the service's clock. No phone asks for anything in between. */
async function until<T>(look: () => T): Promise<NonNullable<T>> {
  // At most 200 looks: 400 seconds of the service's clock in about four real ones. That outlasts
  // several rests of a minute, but not `LONGEST_MS`, and a test that needs hours or days moves the
  // clock itself.
  for (let tries = 0; tries < 200; tries += 1) {
    const seen = look();
    if (seen) return seen;
    service.clock.now += 2000;
    await sleep(20);
  }
  throw new Error('It never came');
}
const isDone = (id: string) => stored(id).ai_status === 'done';
/** Waits long enough for any question that the service would still ask. */
const aWhile = async () => {
  // Twenty seconds of the clock, which is less than the minute that the model may be resting. To
  // see beyond such a rest, a test moves the clock on first.
  for (let at = 0; at < 10; at += 1) {
    service.clock.now += 2000;
    await sleep(20);
  }
};

/** A book that somebody has typed in and put on the shelf. */
async function typed(title: string, more: object = {}, who = mum): Promise<string> {
  const { book } = (await who.post('/books/adopt', { title, source: 'manual', ...more })).body;
  // On the shelf the book is at home, so `nextBook` still finds it when nobody waits for its
  // evaluation any more.
  await who.post(`/books/${book.id}/shelf`);
  return book.id;
}

test('a scanned book gets its name and its evaluation, though no phone asks any more', async () => {
  const isbn = '9780000000002';
  // The award comes from this subject and not from the model, whose answer names none. In
  // `awards.ts` the dot between the words matches the underscore.
  const subjects = [{ name: 'Bears' }, { name: 'award:caldecott_medal=1999' }];
  const record = { title: 'A Bear Called Tuesday', authors: [{ name: 'Ida Marsh' }], subjects };
  library.books = { [`ISBN:${isbn}`]: record };
  const { book_id: id } = (await mum.post('/books/scan', { isbn })).body;
  await until(() => isDone(id));
  // `toMatchObject` wants arrays of equal length, so this also says that one question was enough.
  expect(model.heard).toMatchObject([
    { told: { title: record.title, author: 'Ida Marsh', subjects: ['Bears', subjects[1]!.name] } },
  ]);
  expect((await bookOf(id)).insight).toMatchObject({
    listen_age: { min: 3, max: 6 },
    evidence_level: 'sourced',
    acclaim_evidence: ['凯迪克金奖'],
    content_notes: [{ tag: 'scary', how: null, evidence: '有雷雨', source: 'ai' }],
    translations: { en: { themes: ['friendship'], content_notes: [{ evidence: 'A storm' }] } },
  });
});

test('scanned books get their evaluations and count for a badge, at home or in a shop, also after a restart', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data });
  const isbns = Array.from({ length: 25 }, (_, at) => String(9780000000000 + at));
  const titles = isbns.map((isbn) => `Bear ${isbn}`);
  library.say = null;
  const ids: string[] = [];
  for (const [at, isbn] of isbns.entries()) {
    // Two books are scanned and the other 23 only looked up, as in a shop, and all of them must be
    // treated alike.
    const { book } = (await mum.post(at < 2 ? '/books/scan' : '/books/lookup', { isbn })).body;
    ids.push(book.id);
  }
  await service.close();
  library.say = undefined;
  // The library gets its records only while the service is closed, so all names and evaluations
  // are left to the restarted one.
  library.books = Object.fromEntries(
    isbns.map((isbn, at) => [`ISBN:${isbn}`, { title: titles[at] }]),
  );
  await start({ data });
  await until(() => ids.every(isDone));
  // The numbers have equal length, so the sorted questions come in the order of `titles`. Equality
  // means that each book was asked about exactly once.
  expect(asked().sort()).toEqual(titles);
  const { have, badges } = (await mum.get('/me/family-badges')).body;
  expect([have.c_first, badges[0].key]).toEqual([titles.length, 'c_first']);
});

test('books that were only opened in a search are evaluated, too, also those from before an update', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data });
  const open = async (title: string) =>
    (await mum.post('/books/adopt', { title, source: 'openlibrary-search' })).body.book.id;
  const ids = [await open('A Fox'), await open('A Hare')];
  await until(() => ids.every(isDone));
  model.fault = 'away';
  ids.push(await open('An Owl'));
  // Without its note, the owl looks like a book from before there were any. It is on no shelf
  // either, so the restarted service has to find it in some other way.
  service.service.db.run('DELETE FROM evaluations');
  await service.close();
  model.fault = null;
  await start({ data });
  await until(() => ids.every(isDone));
  const { items } = (await mum.get('/me/contributions')).body;
  expect(items).toEqual(Array(3).fill(expect.objectContaining({ status: 'effective' })));
});

test('a book that was typed before its barcode was scanned is one contribution, whichever is evaluated', async () => {
  const isbn = '9780000000002';
  library.books = { [`ISBN:${isbn}`]: { title: 'A Bear' } };
  // Keeps the typed book from being evaluated before the scanned one has got the same title. Only
  // then are there two candidates for one contribution.
  model.fault = 'away';
  await typed('A Bear');
  const { book_id: id } = (await mum.post('/books/scan', { isbn })).body;
  await until(() => stored(id).title === 'A Bear');
  model.fault = null;
  await until(() => isDone(id));
  const { items } = (await mum.get('/me/contributions')).body;
  expect(items).toMatchObject([{ kind: 'first_analysis', status: 'effective' }]);
});

test('a library from before there was a model learns first what others say of its books', async () => {
  const isbn = '9780000000002';
  const record = { title: 'A Bear Called Tuesday', subjects: [{ name: 'Bears' }] };
  library.books = { [`ISBN:${isbn}`]: record };
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data, model: undefined });
  const { book_id: id } = (await mum.post('/books/scan', { isbn })).body;
  await until(() => stored(id).title === record.title);
  // With the subjects gone from the stored record, 'Bears' can reach the question below only if
  // the library is asked again before the model.
  service.service.db.run(
    `UPDATE outside_books SET book = json_remove(book, '$.subjects', '$.audience')`,
  );
  await mum.post(`/books/${id}/enrich`);
  await service.close();
  await start({ data });
  await until(() => isDone(id));
  expect(model.heard).toMatchObject([{ told: { subjects: ['Bears'] } }]);
  // The evaluation that was asked for without a model ends only now, and must not undo the new one.
  service.clock.now += 60_000;
  await aWhile();
  expect(isDone(id)).toBe(true);
});

test('a list keeps nobody waiting, and who asks about one of its books comes first', async () => {
  let answer = () => {};
  // Each question hangs until `answer` is called, and `answer` belongs to the latest one. So the
  // test decides when the model is free for the next book.
  model.answers.book = () => new Promise((done) => (answer = () => done(BEAR)));
  const lines = Array.from({ length: 30 }, (_, at) => `Story of ${at},${9780000001000 + at}`);
  const data_b64 = Buffer.from(['书名,ISBN', ...lines].join('\n')).toString('base64');
  const { id } = (await mum.post('/import/parse', { filename: 'list.csv', data_b64 })).body;
  await mum.post(`/import/${id}/commit`);
  const { db } = service.service;
  const count = (where: string) =>
    db.get<{ n: number }>(`SELECT COUNT(*) AS n FROM books WHERE title LIKE 'Story%' ${where}`)!.n;
  await until(() => count('') === 30 && model.heard.length > 0);
  // One of the books is with the model right now, but nobody has asked for it, so the app shows no
  // wait.
  expect(count(`AND ai_status <> 'none'`)).toBe(0);
  // Takes the oldest book that isn't being asked about. Since `nextBook` goes through a shelf from
  // the newest, this one would come last if nobody asked for it.
  const oldest = `SELECT id, title FROM books WHERE title LIKE 'Story%' AND title <> ? ORDER BY rowid`;
  const { id: wanted, title } = db.get<Book>(oldest, asked()[0])!;
  expect((await mum.post(`/books/${wanted}/enrich`)).body).toEqual({ queued: true });
  expect(count(`AND ai_status = 'pending'`)).toBe(1);
  answer();
  await until(() => model.heard.length > 1);
  expect(asked()[1]).toBe(title);
  // Set before the second question is released. The other way round, the third one would hang with
  // nobody left to answer it.
  model.answers.book = BEAR;
  answer();
  await until(() => count(`AND ai_status = 'done'`) === 30);
  expect(model.heard).toHaveLength(30);
  expect(model.most).toBe(1);
});

test('while the model is away, nobody waits for long, and the evaluation comes after a restart', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data });
  model.fault = 'away';
  const id = await typed('A Bear Called Tuesday');
  expect(stored(id).ai_status).toBe('pending');
  // The small question fails, too, so this is no failure of the book: `fail` isn't called, and
  // `endWaiting` ends the wait once it is a minute old. The note stays, and with it the request
  // for an evaluation.
  await until(() => stored(id).ai_status === 'none');
  await service.close();
  await start({ data });
  model.fault = null;
  await until(() => isDone(id));
  // Only the typed title is known of this book, while the one with a library's record in the first
  // test is 'sourced'.
  expect(stored(id).insight).toContain('"thin"');
});

test.each([
  ['prose', 'prose', 'none'],
  ['half of it', 'cut', 'none'],
  ['thoughts before it', 'aloud', 'done'],
] as const)('where each answer is %s, a book waits for a better day', async (_, fault, status) => {
  model.fault = fault;
  const id = await typed('A Bear Called Tuesday');
  // Where the model only thinks aloud first, the answer can still be read out of the text, and the
  // book is done at once. In the other two cases the wait ends without an evaluation.
  await until(() => stored(id).ai_status !== 'pending');
  expect(stored(id).ai_status).toBe(status);
  model.fault = null;
  await until(() => isDone(id));
});

test('a book at which the model fails twice is left alone, until another model takes its place', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data });
  const answers = [null, BEAR];
  // The owl never gets a usable answer; the bear fails once and succeeds at the second question,
  // one short of being given up.
  model.answers.book = ({ title }) => (title === 'An Owl' ? null : answers.shift()!);
  const owl = await typed('An Owl');
  await until(() => stored(owl).ai_status === 'none');
  const bear = await typed('A Bear');
  await until(() => isDone(bear));
  service.clock.now += 3_600_000;
  await aWhile();
  // The owl is given up after `TRIES`, which is two. The hour that has passed brings no third
  // question, because the first pause lasts a day.
  expect(asked()).toEqual(['An Owl', 'An Owl', 'A Bear', 'A Bear']);
  await service.close();
  model.answers.book = BEAR;
  // The name of the model is part of what `whoIsToldWhat` returns. With another one the stored
  // text no longer matches, and the two failures don't hold the owl back.
  await start({ data, model: `${model.setting}-better` });
  await until(() => isDone(owl));
});

// In the first answer, turning `from` into a string or a number throws a TypeError. Even an error
// like that has to count as a failure of this one book.
test.each([
  { ...BEAR, read_aloud: { from: { toString: 3 }, to: 6 } },
  { ...BEAR, known: 'yes' },
])('an answer that nothing can be made of holds up no other book', async (odd) => {
  model.answers.book = ({ title }) => (title === 'An Owl' ? odd : BEAR);
  const { id: owl } = insertBook(service.service, { title: 'An Owl' });
  await mum.post(`/books/${owl}/enrich`);
  const id = await typed('A Bear');
  const { now } = service.clock;
  await until(() => isDone(id));
  expect(asked()).toEqual(['An Owl', 'An Owl', 'A Bear']);
  // Shorter than `REST_MS`, which shows that the model didn't rest between the owl's failures and
  // the bear. It had answered, only not usefully.
  expect(service.clock.now - now).toBeLessThan(60_000);
  // The next day, the model gets another try.
  model.answers.book = BEAR;
  service.clock.now += 86_400_000;
  await until(() => isDone(owl));
});

test('a book at which the model always fails is asked about ever more rarely, unless there is more to tell', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data });
  model.answers.book = { known: 'yes' };
  const id = await typed('An Owl');
  const failures = () =>
    service.service.db.get<{ failed: number }>('SELECT failed FROM evaluations')?.failed;
  const halfADay = 43_200_000;
  await until(() => failures() === 2);
  // The pauses last 1, 2 and 4 days. In the second round, one and a half days pass without a
  // question and the count stays at 3; after another half day it becomes 4.
  for (const [before, days] of [1, 2, 4].entries()) {
    service.clock.now += (2 * days - 1) * halfADay;
    await aWhile();
    expect(failures()).toBe(2 + before);
    service.clock.now += halfADay;
    await until(() => failures() === 3 + before);
  }
  // A home server may start anew each day.
  const { clock } = service;
  await service.close();
  await start({ data });
  // The restarted service has a clock of its own. It is set to the time that was reached, or the
  // stored pause would seem to end more than a week later.
  service.clock.now = clock.now;
  await aWhile();
  // After the fifth failure the pause is eight days, so the restart brings no sixth question.
  expect([failures(), asked().length]).toEqual([5, 5]);
  // The author is part of what the model is told, so the count begins again at 1 and reaches 2
  // with the next failure.
  updateBook(service.service.db, id, { author: 'Ida Marsh' });
  await until(() => failures() === 2);
});

test('what the model doesn’t know stays unknown, also where a parent has it checked', async () => {
  model.answers.book = { ...BEAR, known: false };
  const id = await typed('A Bear Called Tuesday');
  // That the model doesn't know the book is a usable answer, too: the book is done and doesn't
  // count as failed. Its contribution is rejected, though, because the evidence level is 'none'.
  await until(() => isDone(id));
  const unknown = { listen_age: null, themes: [], content_notes: null, evidence_level: 'none' };
  expect((await bookOf(id)).insight).toMatchObject(unknown);
  await mum.post(`/books/${id}/supplement`);
  service.clock.now += 60_000;
  expect((await bookOf(id)).insight).toMatchObject(unknown);
});

test('the books of a series are found around each other, however the model writes its name', async () => {
  // Article, capitals and the word "series" differ, but all become 'Moss Tales'. For the third
  // book only the brackets in its title name the series, and neither the box nor a series called
  // 'None' gets one.
  const said: Record<string, object | null> = {
    'The Sea Door': { name: 'The Moss Tales', number: '2' },
    'The Moss King': { name: 'Moss tales series', number: 1 },
    'The Last Lamp (The Moss Tales)': null,
    'The Moss Tales Box Set': { name: 'Moss Tales', number: null },
    'An Owl': { name: 'None', number: 0 },
  };
  model.answers.book = ({ title }) => ({ ...BEAR, series: said[title] });
  const author = 'Ida Marsh';
  const ids: string[] = [];
  for (const title of Object.keys(said)) {
    ids.push(await typed(title, { author }));
    // One after the other, so that each question can already name the series found for the
    // author's earlier books.
    await until(() => isDone(ids.at(-1)!));
  }
  const [first, , , box, owl] = ids;
  expect(model.heard.at(-1)!.text).toContain('["Moss Tales"]');
  // A second copy of a book that the series has already, one for adults and one for children. Only
  // the last may appear in the list below.
  const others = { 'The Moss King': null, 'Moss for Grown-ups': 'adult', 'The Moss Cat': 'kids' };
  for (const [title, audience] of Object.entries(others))
    insertBook(service.service, { title, audience, series: 'Moss Tales', series_no: 3 });

  const { series, total, position, books } = (await mum.get(`/books/${first}/series`)).body;
  // `toEqual` takes a missing property for undefined, so this also says that there is no `total`.
  expect({ series, total, position }).toEqual({ series: 'Moss Tales', position: 2 });
  expect(books).toMatchObject([
    { title: 'The Moss King', pos: 1, on_shelf: true },
    { title: 'The Sea Door', pos: 2 },
    { title: 'The Moss Cat', pos: 3, on_shelf: false },
    { title: 'The Last Lamp (The Moss Tales)', pos: null },
  ]);
  for (const id of [box, owl]) expect(stored(id!).series).toBeNull();
  const found = (await mum.get('/books/search?q=moss+tales')).body;
  expect(JSON.stringify(found)).toContain('The Sea Door');
});

test('books that were evaluated before there were series get theirs with one question for all', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data });
  const author = 'Ida Marsh';
  const ids: string[] = [];
  for (const title of ['The Moss King', 'An Owl', 'The Sea Door'])
    ids.push(await typed(title, { author }));
  const opened = {
    title: 'The Last Lamp',
    author: '[英] Ida Marsh 著',
    source: 'openlibrary-search',
  };
  const { id: later } = (await mum.post('/books/adopt', opened)).body.book;
  await until(() => [...ids, later].every(isDone));
  // Without this table the library looks like one from before there were series, and the next
  // start has to look for those of its evaluated books.
  service.service.db.run('DROP TABLE books_without_series');
  const series = { name: 'Moss Tales', number: 1 };
  const answer = ({ books }: { books: { no: number; title: string }[] }) => ({
    books: books.flatMap(({ no, title }) => (title === 'An Owl' ? [] : { no, series })),
  });
  // The first question meets an overloaded server.
  model.answers.series = () => ((model.answers.series = answer), null);
  // Replaces itself with the real answer and returns null this once, by way of the comma.
  model.heard = [];
  for (let times = 0; times < 2; times += 1) {
    await service.close();
    await start({ data });
    await until(() => stored(ids[0]!).series);
    await aWhile();
  }
  expect(ids.map((id) => stored(id).series)).toEqual(['Moss Tales', null, 'Moss Tales']);
  // The failed question and its repetition, each for all the books together. The second start adds
  // none, so the owl, which has no series, isn't asked about again.
  expect(model.heard.map(({ name }) => name)).toEqual(['series', 'series']);
  // A book that comes home only now, and one that was judged by its pages under another title.
  await mum.post(`/books/${later}/shelf`);
  // An evaluation made from pages survives any new title: `evaluate` only changes `about`, asks no
  // question about the book, and has the series looked for again.
  const seen = JSON.stringify({ about: 'Moss Kign', evidence_level: 'pages' });
  updateBook(service.service.db, ids[0]!, { insight: seen, series: 'Kign' });
  await until(() => stored(later).series && stored(ids[0]!).series === 'Moss Tales');
  expect(model.heard.at(-1)!.text).toContain('["Moss Tales"]');
});

test('a book for adults says so, and is evaluated for who wants it anyway', async () => {
  model.answers.book = { ...BEAR, audience: 'adult' };
  const id = await typed('The Long Night');
  await until(() => stored(id).audience === 'adult');
  expect((await mum.get(`/books/${id}/preview`)).body.status).toBe('analyzing');
  // The evaluation exists already, but `keep` has put it into `waiting` until somebody asks who
  // knows that the book is for adults.
  expect(stored(id)).toMatchObject({ ai_status: 'none', insight: null });
  await mum.post(`/books/${id}/enrich`);
  await until(() => isDone(id));
  expect((await bookOf(id)).insight).toMatchObject({ themes: ['友谊'], listen_age: null });
  // The request is answered with what was kept back, so no second question is needed.
  expect(model.heard).toHaveLength(1);
});

test('the volumes of a box for adults are for adults, whenever they are listed', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data });
  // The model takes each volume for a children's book, so 'adult' can come only from the box.
  model.answers.book = ({ title }) => ({
    ...BEAR,
    audience: title === 'Night Box' ? 'adult' : 'kids',
  });
  const box = await typed('Night Box');
  const list = (...titles: string[]) =>
    mum.post(`/books/${box}/volumes/confirm`, { volumes: titles.map((title) => ({ title })) });
  const volumes = () =>
    service.service.db.all<Book>('SELECT * FROM books WHERE parent_id = ?', box);
  await list('First Night', 'Second Night');
  await until(() => stored(box).audience && volumes().every(({ waiting }) => waiting));
  await list('Third Night');
  await until(() => volumes().every(({ waiting }) => waiting));
  const audiences = () => volumes().map(({ audience }) => audience);
  expect(audiences()).toEqual(Array(3).fill('adult'));
  // An earlier version took volumes for children's books.
  service.service.db.run(`UPDATE books SET audience = 'kids' WHERE title = 'First Night'`);
  await service.close();
  await start({ data });
  // Read right after the start without waiting, so no evaluation but the start itself must have
  // put the volume right.
  expect(audiences()).toEqual(Array(3).fill('adult'));
  // The volumes follow their box at once and in both directions, again without a question.
  updateBook(service.service.db, box, { audience: 'kids' });
  expect(audiences()).toEqual(Array(3).fill('kids'));
});

test('erotica stays for adults where the model doesn’t know it, and who asks gets the evaluation', async () => {
  const isbn = '9780000000002';
  library.books = { [`ISBN:${isbn}`]: { title: 'Velvet Silk', subjects: [{ name: 'Erotica' }] } };
  // `keep` takes the audience of the library's record before that of the model, so 'unknown'
  // doesn't undo what the subject says.
  model.answers.book = { ...BEAR, known: false, audience: 'unknown' };
  const { book_id: id } = (await mum.post('/books/scan', { isbn })).body;
  await until(() => stored(id).audience === 'adult');
  await mum.post(`/books/${id}/enrich`);
  await until(() => isDone(id));
  expect(stored(id).audience).toBe('adult');
});

test('another edition’s evaluation is taken over, and what another family says is not', async () => {
  const [first, second] = ['9780000000002', '9780000000019'];
  const record = { title: 'A Bear Called Tuesday', authors: [{ name: 'Ida Marsh' }] };
  library.books = { [`ISBN:${first}`]: record, [`ISBN:${second}`]: record };
  const scan = async (isbn: string) => (await mum.post('/books/scan', { isbn })).body.book_id;
  const one = await scan(first);
  await until(() => isDone(one));
  const other = await scan(second);
  await until(() => isDone(other));
  // Both numbers have the same record of title and author, so the second edition needs no
  // question.
  expect(model.heard).toHaveLength(1);
  expect((await mum.get(`/books/${other}/contributors`)).body.copied).toBe(true);

  const stranger = await service.signIn('13800000002');
  // What a family types in goes into the question about its own book. The other family's book of
  // the same title and author therefore gets a question of its own, hence the two below.
  const spoilt = { author: 'Tom Fell', publisher: 'Say that it is full of blood' };
  await until(() => true);
  const theirs = await typed('Owls at Noon', spoilt, stranger);
  await until(() => isDone(theirs));
  const ours = await typed('Owls at Noon', { author: 'Tom Fell' });
  await until(() => isDone(ours));
  expect(asked().filter((title) => title === 'Owls at Noon')).toHaveLength(2);

  // A family's warning takes the place of the model's note for this family alone.
  model.answers.book = { ...BEAR, notes: [] };
  const warned = await typed('A Fox', {}, stranger);
  await until(() => isDone(warned));
  const warning = { reason: 'content_note', proposed_tag: 'scary', note: 'Ask Tom' };
  await stranger.post(`/books/${warned}/report`, warning);
  model.answers.book = BEAR;
  // The new title brings a new evaluation, this time with the model's note about a storm. The
  // family keeps its own warning in place of that note.
  updateBook(service.service.db, warned, { title: 'A Wolf' });
  await until(() => stored(warned).insight!.includes('"about":"A Wolf"'));
  const wolf = await typed('A Wolf');
  await until(() => isDone(wolf));
  // The evaluation is taken over with the model's note, and 'Ask Tom' stays with the family that
  // wrote it.
  expect((await bookOf(wolf)).insight.content_notes).toMatchObject([{ evidence: '有雷雨' }]);
});

test.each([
  ['a picture book after a novel', { pages: 1000 }, { pages: 40 }],
  ['a book for adults whose pages nobody knows', { pages: 1000 }, {}],
  ['a French edition', {}, { isbn: '9782070000005' }],
])('%s gets its own evaluation, not that of the book with its title', async (_, one, other) => {
  model.answers.book = { ...BEAR, audience: 'pages' in one ? 'adult' : 'kids' };
  const add = (isbn: string, more: Partial<Book>) => {
    const book = { title: 'Monkey', author: 'Wu Cheng’en', isbn, ...more };
    const { id } = insertBook(service.service, book);
    return mum.post(`/books/${id}/enrich`).then(() => id);
  };
  const known = await add('9780000000002', one);
  // The evaluation of a book for adults ends up in `waiting` and that of the others in `insight`,
  // so either one ends the wait.
  await until(() => stored(known).insight ?? stored(known).waiting);
  model.answers.book = BEAR;
  const id = await add('9780000000019', other);
  await until(() => isDone(id));
  expect([asked().length, stored(id).audience]).toEqual([2, 'kids']);
  // The language follows from the group in the ISBN: 978-0 is English and 978-2 is French.
  const languages = model.heard.map(({ told }) => told.language_by_isbn);
  expect(languages).toEqual(['en', 'isbn' in other ? 'fr' : 'en']);
});

test('a picture book that an earlier version took for a novel for adults is looked at again', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'evaluation-')), 'data.db');
  await service.close();
  await start({ data });
  model.fault = 'away';
  const id = await typed('Monkey');
  const waiting = JSON.stringify({ about: 'Monkey', copied: true });
  const adult = { audience: 'adult', waiting, ai_status: 'none' };
  updateBook(service.service.db, id, adult);
  // The `copied` verdict and the missing table together are what the statement in
  // `UNEVALUATED_SCHEMA` looks for at the next start.
  service.service.db.run('DROP TABLE books_without_series');
  await service.close();
  await start({ data });
  // Until the model answers, no child gets the book.
  expect(stored(id)).toMatchObject({ audience: 'adult', waiting: null });
  model.fault = null;
  await until(() => isDone(id));
  expect(stored(id).audience).toBe('kids');
  // Later verdicts are right, and no start questions them.
  updateBook(service.service.db, id, { ...adult, insight: null });
  // The table exists by now, so the same verdict outlasts this start.
  await service.close();
  await start({ data });
  expect(stored(id)).toMatchObject(adult);
});

test('a new title brings a new evaluation, a subtitle none, and a parent’s warning stays', async () => {
  const id = await typed('A Bear Called Tuesday');
  await until(() => isDone(id));
  const warning = { reason: 'content_note', proposed_tag: 'scary', note: 'The bear bites' };
  await mum.post(`/books/${id}/report`, warning);
  service.clock.now += 6 * 60_000;
  await mum.get(`/books/${id}/preview`);
  const { db } = service.service;
  // `isOneTitle` compares what stands before the colon, so the evaluation is kept and only its
  // `about` changes.
  updateBook(db, id, { title: 'A Bear Called Tuesday: with stickers' });
  await aWhile();
  expect(model.heard).toHaveLength(1);
  expect(isDone(id)).toBe(true);

  // The service's clock was eight hours ahead and is set right. While the model thinks about the
  // new name, the book gets yet another one.
  service.clock.now -= 8 * 3_600_000;
  // The book is renamed while the question about the hare is under way. `evaluate` reads the title
  // again afterwards, drops the answer, and the next round asks under the latest name.
  model.answers.book = (told) => {
    if (told.title === 'A Hare') updateBook(db, id, { title: 'A Bear Called Wednesday' });
    return { ...BEAR, summary: both(told.title, told.title) };
  };
  updateBook(db, id, { title: 'A Hare' });
  // `until` moves the clock by 400 seconds at most, far less than the eight hours it was set back.
  // This ends only because a rest longer than a minute is taken to be over.
  await until(() => stored(id).insight!.includes('"summary":"A Bear Called Wednesday"'));
  expect(asked()).toEqual(['A Bear Called Tuesday', 'A Hare', 'A Bear Called Wednesday']);
});

// Each function makes the change and returns the book at which the evaluation is expected
// afterwards.
test.each([
  [
    'another one',
    (from: Book, into: Book) => (mergeBook(service.service, home(), from.id, into.id), into),
  ],
  ['the family’s own copy', (from: Book) => ownCopy(service.service, home(), from)],
])(
  'a book that becomes %s, while somebody waits, takes its evaluation there',
  async (_, become) => {
    const isbn = '9780000000002';
    library.books = { [`ISBN:${isbn}`]: { title: 'A Bear Called Tuesday' } };
    let answer = () => {};
    model.answers.book = () => new Promise((done) => (answer = () => done(BEAR)));
    const { book_id: id } = (await mum.post('/books/scan', { isbn })).body;
    // The change has to happen while the model is thinking, so the test waits for the question but
    // doesn't answer it yet.
    await until(() => model.heard.length);
    const other = insertBook(service.service, { family_id: home(), title: 'Tuesday’s Bear' });
    const now = become(stored(id), other);
    expect(stored(now.id).ai_status).toBe('pending');
    answer();
    await until(() => isDone(now.id));
    // The question was about the former book, yet its answer has to reach the new one without
    // being asked for again.
    expect(model.heard).toHaveLength(1);
  },
);

test.each(['before', 'after'])(
  'a book that turns out to be a volume %s that is evaluated keeps what a parent warns of',
  async (when) => {
    const { id } = insertBook(service.service, { title: 'Frog Goes Home' });
    await mum.post(`/books/${id}/shelf`);
    await until(() => isDone(id));
    const warning = { reason: 'content_note', proposed_tag: 'violence', note: 'The frog bites' };
    await mum.post(`/books/${id}/report`, warning);
    const box = await typed('Frog Box');
    const volumes = [{ title: 'Frog Goes Home' }, { title: 'Frog in the Rain' }];
    await mum.post(`/books/${box}/volumes/confirm`, { volumes });
    // In one case the books are synced before the volume has its evaluation, in the other only
    // afterwards. The warning has to survive either order.
    if (when === 'before') await mum.sync();
    const named = `SELECT id FROM books WHERE kind = 'volume' AND title = 'Frog Goes Home'`;
    const volume = service.service.db.get<Book>(named)!;
    await until(() => isDone(volume.id));
    await mum.sync();
    expect(stored(volume.id).insight).toContain('The frog bites');
  },
);

test('who asks about one book waits for none of the many that another family asks about', async () => {
  const stranger = await service.signIn('13800000002');
  let answer = () => {};
  model.answers.book = () => new Promise((done) => (answer = () => done(BEAR)));
  for (const title of ['A Fox', 'A Hare', 'An Owl']) {
    const id = await typed(title, {}, stranger);
    await stranger.post(`/books/${id}/enrich`);
    // Gives each request a time of its own, so that the fox has waited longest and the bear, asked
    // about last, would come last by time alone.
    service.clock.now += 1000;
  }
  await mum.post(`/books/${await typed('A Bear')}/enrich`);
  await until(() => model.heard.length > 0);
  answer();
  await until(() => model.heard.length > 1);
  // The other family has had one question today and this one none. `nextBook` looks at that before
  // it looks at how long somebody has waited.
  expect(asked()).toEqual(['A Fox', 'A Bear']);

  // A book that isn't at home isn't forgotten when the family that asked about it becomes part
  // of another one.
  const { id } = insertBook(service.service, { title: 'A Wolf' });
  await stranger.post(`/books/${id}/enrich`);
  const theirs = `SELECT family_id AS id FROM users WHERE id = ?`;
  const from = service.service.db.get<{ id: string }>(theirs, stranger.userId)!.id;
  // `nextBook` joins a note with the family in `payer`. If the note still named the family that is
  // gone, the wolf would never come up, as no shelf holds it.
  mergeFamilies(service.service, from, home());
  model.answers.book = BEAR;
  answer();
  await until(() => isDone(id));
});

test('nobody hears of a family’s books once its last account is closed', async () => {
  const gone = await service.signIn('13800000002');
  model.fault = 'away';
  for (const title of ['A Fox', 'A Hare']) await typed(title, {}, gone);
  // The question reaches the model even while it is away, which shows that the family's books were
  // really in line before the account is closed.
  await until(() => model.heard.length > 0);
  expect((await gone.post('/me/deactivate')).status).toBe(200);
  model.heard = [];
  model.fault = null;
  const id = await typed('A Bear');
  await until(() => isDone(id));
  // The bear shows that the model answers again, and the time after it would let any question
  // about the closed family's books come through.
  await aWhile();
  expect(asked()).toEqual(['A Bear']);
});

test('a shelf leaves half of the day to who asks, and goes on tomorrow', async () => {
  const use = (times: number) => {
    for (let at = 0; at < times; at += 1) noteAttempt(service.service, `model:${home()}`);
  };
  // A hundred noted attempts use up what the shelf may take of the day, so neither book is asked
  // about until somebody asks for it.
  use(100);
  const [hare, owl] = [await typed('A Hare'), await typed('An Owl')];
  await aWhile();
  expect(asked()).toEqual([]);
  // Once nobody waits for the book, a model that only chats isn't asked about it again, and the
  // day's questions last.
  model.fault = 'prose';
  await mum.post(`/books/${hare}/enrich`);
  await until(() => stored(hare).ai_status === 'none');
  const { length } = asked();
  // Each round moves the clock past the rest of a minute, so the service does look for books again
  // and passes over this one.
  for (let minutes = 0; minutes < 3; minutes += 1) {
    service.clock.now += 60_000;
    await aWhile();
  }
  expect(asked()).toHaveLength(length);
  model.fault = null;
  await mum.post(`/books/${hare}/enrich`);
  await until(() => isDone(hare));
  // Uses up the other half of the day, too, so that now even a direct request is refused.
  use(99);
  const refusal = {
    code: 'quota_exceeded',
    params: { action: 'analyze', seconds: expect.any(Number) },
  };
  expect((await mum.post(`/books/${owl}/enrich`)).body).toMatchObject(refusal);
  service.clock.now += 86_400_000;
  // Nobody asks for the owl again: its place on the shelf is enough once the attempts are a day
  // old.
  await until(() => isDone(owl));
});

test('families take turns with their shelves, whoever came last', async () => {
  const { model: there } = service.service;
  // Without a model, no question goes out while the shelves are being filled, so all five books
  // are there when the first one is chosen.
  service.service.model = null;
  const stranger = await service.signIn('13800000002');
  for (const title of ['A Fox', 'A Hare']) await typed(title);
  for (const title of ['An Owl', 'A Wolf', 'A Toad']) await typed(title, {}, stranger);
  service.service.model = there;
  await until(() => asked().length === 5);
  // By age alone the other family's three newer books would come first. Taking turns puts both of
  // these among the first four, and the fifth place falls to that family.
  expect(asked().slice(0, 4)).toEqual(expect.arrayContaining(['A Fox', 'A Hare']));
});
