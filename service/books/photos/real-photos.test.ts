/*
 * Checks how photos of real books are read by a model, with a test model that answers what each
 * test puts into `model.answers`, and a test library in place of Open Library. Reading goes on in
 * the background in real time, so the tests poll with `until`, while deadlines follow the
 * service's clock, which is moved by hand. `service`, `model`, `mum` and `aunt` are made anew for
 * each test, and the helpers read these variables when called, so they also work after a test has
 * started another service.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import sharp from 'sharp';

import { plainPhoto } from '../../../tests/support/photos';
import { type Person, testService } from '../../test-client';
import { testLibrary } from '../../test-library';
import { testModel } from '../../test-model';
import { insertBook } from '../catalogue';
import { evaluateBooks } from '../evaluation/evaluate-books';
import { readPrint } from './read-print';

type Service = Awaited<ReturnType<typeof testService>>;
let model: Awaited<ReturnType<typeof testModel>>;
let service: Service;
let mum: Person;
let aunt: Person;

/** A service with a language model. */
async function start(options: object = {}): Promise<Service> {
  // `options` come last, so a test can override the model's setting too.
  const started = await testService({ model: model.setting, ...options });
  // Whether the model sees pictures is known only once it has been tried, and `canRead` depends on
  // that. Without this wait, a first cover might be refused as unreadable.
  await started.service.model?.tried;
  return started;
}

beforeEach(async () => {
  model = await testModel();
  service = await start();
  mum = await service.signIn('13800000001');
  aunt = await service.signIn('13800000002');
  service.service.dev = false;
});
// Closes whichever service is current, also one that a test put in place of the first, and only
// then the model that it may still be asking.
afterEach(async () => {
  await service.close();
  await model.close();
});

/**
 * What `readPrint` gives when no field can be used. Tests spread their expected values over it, so
 * a field they don't mention must be null.
 */
const NOTHING = {
  title: null,
  author: null,
  publisher: null,
  translator: null,
  isbn: null,
  pubdate: null,
  price: null,
  pages: null,
  producer: null,
  language: null,
  volumes: [],
};
const MOON = { ...NOTHING, title: 'Goodnight Moon', author: 'Margaret Wise Brown' };

/**
 * Never set back, so pages differ across tests as well. The bar on top grows by 9 on a page 900
 * wide, which tells the first 100 pages with the same lines apart. Equal pages would have equal
 * hashes and be taken for one job.
 */
let drawn = 0;
/** A page with some lines; no two pages are the same. */
async function pageWith(lines: string[] = []): Promise<string> {
  // Lines stand 90 apart, and the height grows with them: four lines have their baselines at 130,
  // 220, 310 and 400 on a page 560 high.
  const texts = lines.map((line, at) => `<text x="60" y="${130 + 90 * at}">${line}</text>`);
  const svg = `<svg width="900" height="${200 + 90 * lines.length}">
    <rect width="100%" height="100%" fill="#fdf6e3"/><rect width="${(drawn += 9)}" height="20"/>
    <g font-family="sans-serif" font-size="44">${texts.join('')}</g></svg>`;
  return (await sharp(Buffer.from(svg)).jpeg().toBuffer()).toString('base64');
}

/**
 * Counts the unread photos of all families. Each photo has a row until its job has been read or
 * given up.
 */
const kept = () => service.service.db.all('SELECT job_id FROM unread_photos').length;
/**
 * Has no limit of its own: if the condition never comes true, only the time limit of the test
 * runner ends the test.
 */
const until = async (isSo: () => unknown) => {
  while (!(await isSo())) await new Promise((resolve) => setTimeout(resolve, 10));
};
async function untilRead(path: string) {
  let job: any;
  await until(async () => (job = (await mum.get(path)).body).status !== 'running');
  // A job can end at its deadline while its photo is still with the model. Waiting for the last
  // row to go makes sure that no reading runs on into the next step.
  await until(() => kept() === 0);
  return job;
}

/**
 * Draws a new page at each call, so two calls make two jobs even if the model gives the same
 * answer.
 */
async function readCover(asked: object = {}) {
  const image_base64 = await pageWith();
  const { body } = await mum.post('/books/identify-cover', { image_base64, ...asked });
  return untilRead(`/books/cover-jobs/${body.job_id}`);
}

test('a photographed cover names a book, which waits for a yes', async () => {
  model.answers.printed = MOON;
  const { result } = await readCover();
  expect(result).toMatchObject({
    confidence: null,
    library_candidates: [],
    book: { title: MOON.title },
  });
  // Identifying a cover doesn't yet put the book where a search finds it; the shelf does.
  const found = async () => (await mum.get('/books/search?scope=db&q=goodnight')).body.db.length;
  expect(await found()).toBe(0);
  await mum.post(`/books/${result.book_id}/shelf`);
  expect(await found()).toBe(1);

  // The next photo of the cover finds the family's own book, and the family is asked.
  const { result: again } = await readCover();
  // The second photo has another hash, so this is a new job, which meets the book that the first
  // one made.
  expect(again.library_candidates).toMatchObject([{ book_id: result.book_id, on_shelf: true }]);
});

// The numbers are requests counted up to each cover. With 10 seconds of silence, the first try
// ends at second 10; the second cover comes at 60, 50 seconds later, and doesn't ask; the third
// comes at 71, more than a minute later, and does.
test.each([
  ['stays silent, one cover waits for it, and those of the next minute don’t', 10, [1, 1, 2]],
  ['refuses at once, the next cover asks it again', 0, [1, 2, 3]],
])('where Open Library %s', async (_, silence, expected) => {
  const library = await testLibrary();
  const refuse = () => {
    service.clock.now += silence * 1000;
    return '<html>';
  };
  // A getter runs whenever the library looks up what to say, so each request costs its seconds on
  // the clock.
  Object.defineProperty(library, 'say', { get: refuse });
  service.service.openLibrary = { url: library.url, pause: 1, closing: service.service.closing };
  model.answers.printed = MOON;
  const asked = [];
  for (const seconds of [0, 50, 11]) {
    service.clock.now += seconds * 1000;
    await readCover();
    asked.push(library.heard.length);
  }
  expect(asked).toEqual(expected);
  await library.close();
});

test('any edition that Open Library has gives way to the one whose barcode is scanned', async () => {
  const own = '9780064430173';
  const library = await testLibrary({
    [`ISBN:${own}`]: { title: 'Goodnight Moon', authors: [{ name: 'Margaret Wise Brown' }] },
  });
  // The search finds another edition than the one on the family's shelf at home; only the lookup
  // by barcode knows `own`.
  library.docs = [
    { title: 'Goodnight moon', author_name: ['Margaret Wise Brown'], isbn: ['9780060775858'] },
  ];
  service.service.openLibrary = { url: library.url, pause: 1, closing: service.service.closing };
  model.answers.printed = { ...MOON, title: 'GOODNIGHT MOON' };
  const { result } = await readCover({ propose_only: true });
  expect(result.identified).toMatchObject({ title: 'Goodnight moon', isbn: '9780060775858' });
  const { book_id } = result;
  await mum.post('/books/adopt', { book_id, title: 'Goodnight moon', source: 'cover_ai' });
  await mum.post(`/books/${book_id}/shelf`);

  await mum.post('/books/scan', { isbn: own });
  const shelf = () =>
    service.service.db.all<{ isbn: string }>(
      `SELECT isbn FROM books JOIN rows r ON r.book_id = books.id 
       WHERE r.tab = 'family_books' AND r.deleted = 0`,
    );
  await until(async () => (await mum.get('/me')) && shelf().length === 1);
  // One row is left, with the scanned ISBN: the edition that was guessed from the title has been
  // replaced, not joined by a second book.
  expect(shelf()).toEqual([{ isbn: own }]);
  await library.close();
});

test('a photo is shown again to a model that is overloaded for a moment, and holds up no other', async () => {
  // With a pause of 5 ms, the waits in `AGAIN` become 25, 50, 100 and 200 ms.
  service.service.pause = 5;
  let fail = () => {};
  const overloaded = new Promise<any>((done) => (fail = () => done(null)));
  // Answers in the order in which they are asked for: hers is overloaded, ours is read during her
  // first wait, hers is overloaded again, and her third try succeeds. Null stands for an
  // overloaded model.
  const answers = [overloaded, MOON, null, { ...MOON, title: 'Owl Babies' }];
  model.answers.printed = () => answers.shift()!;
  const send = async (who: Person) =>
    (await who.post('/books/identify-cover', { image_base64: await pageWith() })).body.job_id;
  const [hers, ours] = [await send(aunt), await send(mum)];
  fail();
  // `untilRead` waits until no photo of any family is left, so her job is over as well and can be
  // fetched once below.
  expect(await untilRead(`/books/cover-jobs/${ours}`)).toMatchObject({
    result: { title: MOON.title },
  });
  const { body } = await aunt.get(`/books/cover-jobs/${hers}`);
  expect(body).toMatchObject({ result: { title: 'Owl Babies' } });
});

test('nobody sees the photos of a family whose last account is closed', async () => {
  let answer = (_: object) => {};
  model.answers.printed = () => new Promise((resolve) => (answer = resolve));
  for (const who of [aunt, mum]) {
    await who.post('/books/identify-cover', { image_base64: await pageWith() });
  }
  // `answer` does nothing until the model has been asked. By then the aunt's photo is being read
  // and mum's waits for its turn.
  await until(() => model.heard.length > 0);
  await mum.post('/me/deactivate');
  answer(MOON);
  await until(() => kept() === 0);
  // Only the aunt's photo was shown. When mum's turn comes, her job is gone, so `tryToRead`
  // deletes the photo without reading it.
  expect(model.heard).toHaveLength(1);
});

test('a cover that nobody has read in time may be sent again', async () => {
  service.service.pause = 5;
  const image_base64 = await pageWith();
  const send = async () => (await mum.post('/books/identify-cover', { image_base64 })).body;
  model.fault = 'away';
  const busy = await untilRead(`/books/cover-jobs/${(await send()).job_id}`);
  expect(busy).toMatchObject({ status: 'failed', error_code: 'cover_ai_busy' });

  model.fault = null;
  let answer = (_: object) => {};
  model.answers.printed = () => new Promise((resolve) => (answer = resolve));
  // The same photo again: as its job has failed, `start` replaces that job instead of returning
  // it.
  const late = await send();
  expect(late.status).toBe('running');
  await mum.post('/books/identify-cover', { image_base64: await pageWith() });
  // The app gives up after ten minutes.
  service.clock.now += 9.5 * 60_000;
  // The deadline ends the job although the model is still at work. The answer that comes
  // afterwards is dropped, because `tryToRead` stores it only while the job is under way.
  expect((await mum.get(`/books/cover-jobs/${late.job_id}`)).body.error_code).toBe('cover_ai_busy');
  answer(MOON);
  await until(() => kept() === 0);

  model.answers.printed = MOON;
  expect(await untilRead(`/books/cover-jobs/${(await send()).job_id}`)).toMatchObject({
    status: 'done',
  });
  // A question that got no answer doesn't count towards the day's limit.
  const counted = `SELECT 1 FROM attempts WHERE key GLOB 'model:*'`;
  // Two questions were answered: the late one and the last. The tries while the model was away
  // don't count, and the other photo was past its deadline before its turn came.
  expect(service.service.db.all(counted)).toHaveLength(2);
});

test('where nobody reads covers, that is said at once', async () => {
  service.service.model!.sees = false;
  // Both answers come with the request itself, as no photo is left to wait for. The code tells a
  // cover that nobody could read from a picture that shows no book.
  for (const [photo, error_code] of [
    [pageWith(), 'cover_unread'],
    [plainPhoto(), 'cover_not_recognized'],
  ] as const) {
    const { body } = await mum.post('/books/identify-cover', { image_base64: await photo });
    expect(body).toMatchObject({ status: 'failed', error_code });
  }
});

// Each row has the model's answer and the fields that survive. In the second, the digits
// 978753325546 call for a final 6, so an ISBN ending in 1 is dropped. In the last, numbers are
// given after the empty, repeated and null titles are gone, so "Two" is volume 2.
test.each([
  [{ title: 'Not a Box', author: 'not visible' }, { title: 'Not a Box' }],
  [{ title: 'null', author: 'unknown', isbn: '9787533255461', language: 'unknown' }, {}],
  [{ title: 'word '.repeat(400), author: ['x'], pages: 'many', price: 'cheap' }, {}],
  [
    {
      title: '团圆',
      author: 'by 余丽琼',
      isbn: '978-7-5332-5546-6',
      pubdate: '2008年1月',
      pages: 40,
    },
    { title: '团圆', author: '余丽琼', isbn: '9787533255466', pubdate: '2008-01', pages: 40 },
  ],
  [
    { volumes: ['', 'One', 'One', null, 'Two'] },
    { volumes: [1, 2].map((no) => expect.objectContaining({ no })) },
  ],
])('a model’s %j is taken for what it can be', async (told, expected) => {
  const ask = async () => told;
  // `readPrint` gets a service that has nothing but a model. With `pages` it never turns to
  // reading letters, which only a box does.
  const reader = { model: { sees: true, ask } } as unknown as Service['service'];
  expect(await readPrint(reader, 'home', [], 'pages')).toEqual({ ...NOTHING, ...expected });
});

test('a list of 5,000 volumes ends somewhere', async () => {
  const volumes = Array.from({ length: 5000 }, (_, at) => `Book of ${at}`);
  const reader = { model: { sees: true, ask: async () => ({ volumes }) } } as any;
  // The titles all differ, so dropping duplicates shortens nothing; it is `MOST_VOLUMES` that cuts
  // the list, at 100.
  expect((await readPrint(reader, 'home', [], 'box'))!.volumes.length).toBeLessThan(200);
});

const pages = (bookId: string, images_base64: string[], purpose?: string) =>
  mum.post(`/books/${bookId}/page-evidence`, { images_base64, purpose });

test('cover and copyright page name a book, which may have become another one meanwhile', async () => {
  const { body: scan } = await mum.post('/books/scan', { isbn: '9799900000018' });
  let answer = (_: object) => {};
  model.answers.printed = () => new Promise((resolve) => (answer = resolve));
  const { body: job } = await pages(scan.book_id, [await pageWith(), await pageWith()]);
  await until(() => model.heard.length > 0);
  expect(model.heard[0]!.photos).toBe(2);
  const { body: other } = await mum.post('/books/scan', { isbn: '9799900000025' });
  // The book is merged into another while the model still has its photos. The job must end all the
  // same and hand over what was read.
  await mum.post(`/books/${scan.book_id}/retire-into`, { into: other.book_id });
  answer({ ...MOON, price: '$8.99' });
  const { naming } = await untilRead(`/books/page-evidence/${job.job_id}`);
  expect(naming).toMatchObject({ title: MOON.title, price: '$8.99' });
});

test('pages of a book bring this family an evaluation that stays, with the scenes noted before', async () => {
  const { service: with_, clock } = service;
  // Put straight into the catalogue, so that the book is known to both families before any photo
  // is sent.
  const { id } = insertBook(with_, { title: 'Owl Babies', author: 'Martin Waddell' });
  for (const who of [mum, aunt]) await who.post(`/books/${id}/shelf`);
  const both = { zh: '树林很黑', en: 'The wood is dark' };
  const note = { tag: 'scary', how: 'illustrated', scope: 'single_scene', ...both };
  const said = { known: true, audience: 'kids', language: 'en', summary: both };
  model.answers.book = { ...said, notes: [note] };
  // This first evaluation is made without pages and is the one that both families see.
  await evaluateBooks(with_);
  const evaluation = async (who = mum) => (await who.get(`/books/${id}/preview`)).body.book.insight;
  expect(await evaluation()).toMatchObject({ content_notes: [{ tag: 'scary' }] });
  await mum.post(`/books/${id}/report`, { reason: 'score' });
  await mum.post(`/books/${id}/proposals`, { values: { publisher: 'Ours' } });

  const send = async () => {
    const shown = await Promise.all([1, 2, 3, 4].map(() => pageWith()));
    const { body: job } = await pages(id, shown);
    return untilRead(`/books/page-evidence/${job.job_id}`);
  };
  // A model that doesn't know the book even with its pages makes the job fail, and the earlier
  // evaluation has to stay.
  model.answers.book = { ...said, known: false };
  expect(await send()).toMatchObject({ status: 'failed' });
  expect((await evaluation()).evidence_level).not.toBe('pages');
  const card = { hint: { zh: '指着树问：', en: 'Point at the tree and ask:' }, words: both };
  model.answers.book = { ...said, notes: [{ ...note, tag: 'death_loss' }], cards: [card] };
  expect(await send()).toMatchObject({ status: 'done', my_reports: true });
  const byPages = {
    evidence_level: 'pages',
    content_notes: [{ tag: 'death_loss' }, { tag: 'scary' }],
    page_prompts: [{ no: 1, parts: [card.hint, { ...both, quote: true }] }],
  };
  expect(await evaluation()).toMatchObject(byPages);
  // The evaluation by pages belongs to the family that sent them, so the aunt's still has its one
  // note.
  expect(await evaluation(aunt)).toMatchObject({ content_notes: [{ tag: 'scary' }] });
  // A day later, the regular evaluation runs again and must not push the one by pages aside.
  clock.now += 86_400_000;
  await evaluateBooks(with_);
  expect(await evaluation()).toMatchObject(byPages);
});

test('a photographed list gives the volumes also where there is no model', async () => {
  service.service.model = null;
  const rows = { family_books: [{ id: 'row', client_rev: 0, book_id: 'own' }] };
  const { id_map } = await mum.sync(rows, { pending_books: [{ id: 'own', title: 'Frog box' }] });
  // More than one line has a number, so `listOn` keeps just those and the heading falls away.
  // Their numbers are cut off, and `no` is counted from the order of the lines.
  const list = [
    'Frog stories for children',
    '1. Frog goes home',
    '2. Frog and the rain',
    '3. A friend for Frog',
  ];
  const { body: job } = await pages(id_map.books.own, [await pageWith(list)], 'catalog');
  const { set_proposal } = await untilRead(`/books/page-evidence/${job.job_id}`);
  // The book has no volumes yet, so the list proposes to split it rather than to add to a set.
  expect(set_proposal.action).toBe('split');
  expect(set_proposal.volumes).toEqual([
    { no: 1, title: 'Frog goes home' },
    { no: 2, title: 'Frog and the rain' },
    { no: 3, title: 'A friend for Frog' },
  ]);
});

test.each([
  [null, { status: 'done', result: { title: MOON.title } }],
  ['away', { status: 'failed', error_code: 'cover_ai_busy' }],
] as const)('photos wait over a restart, and go then: %s', async (fault, expected) => {
  // The service from `beforeEach` makes way for one with its data in a file, which the next start
  // can open again.
  await service.close();
  const data = join(mkdtempSync(join(tmpdir(), 'photos-')), 'wrenfold.db');
  service = await start({ data });
  mum = await service.signIn('13800000001');
  const { now } = service.clock;
  // This answer never comes, so the service is closed in the middle of reading. `tryToRead` then
  // leaves the photo in its table.
  model.answers.printed = () => new Promise(() => {});
  const asked = { image_base64: await pageWith() };
  const { body: job } = await mum.post('/books/identify-cover', asked);
  await until(() => model.heard.length > 0);
  await service.close();

  model.answers.printed = MOON;
  model.fault = fault;
  const overloaded = [null];
  // The first `colour` question after the restart gets null, so the new service meets a model that
  // is overloaded at first, and the photos have to wait for that too.
  model.answers.colour = () => (overloaded.length > 0 ? overloaded.pop()! : { colour: 'red' });
  // The clock stays at the moment before the restart, so the job's deadline can't pass while the
  // photo is read.
  service = await start({ data, now: () => now, pause: 5 });
  const { token } = mum;
  let read: any;
  await until(async () => {
    // `mum` is tied to the service that was closed. Her token is still good at the new one, which
    // has the same data.
    read = (await service.call(`/books/cover-jobs/${job.job_id}`, undefined, token, 'GET')).body;
    return read.status !== 'running';
  });
  expect(read).toMatchObject(expected);
  // Read or given up, the photo doesn't stay in the table.
  expect(kept()).toBe(0);
});
