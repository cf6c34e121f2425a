import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';

import { idOf } from '../../catalogue/books';
import { type Person, testService } from '../../test-client';
import { testLibrary } from '../../test-library';

const BOX = '9780140000016';
const TITLES = ['Frog and Toad are friends', 'Frog and Toad together', 'Frog and Toad all year'];
const volumes = TITLES.map((title) => ({ title }));

let library: Awaited<ReturnType<typeof testLibrary>>;
let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let gran: Person;
beforeEach(async () => {
  const box = { title: 'Frog and Toad Box Set', authors: [{ name: 'Arnold Lobel' }] };
  library = await testLibrary({ [`ISBN:${BOX}`]: box });
  service = await testService({ openLibrary: library.url, pause: 0 });
  mum = await service.signIn('13800000001');
  gran = await service.signIn('13800000002');
});
afterEach(async () => {
  // The service goes first, since it's the one that asks the library.
  await service.close();
  await library.close();
});

/** Puts the box on the shelf, and waits until Open Library has named it. */
async function scan(who: Person): Promise<string> {
  // Scanning again in each round is harmless, as a box already on the shelf isn't added twice.
  // Only the test's own time limit ends the loop if the name never comes.
  for (;;) {
    const { book_id: id } = (await who.post('/books/scan', { isbn: BOX })).body;
    const { book } = (await who.get(`/books/${id}/preview`)).body;
    if (book.title !== '待识别') return book.id;
    await sleep(20);
  }
}

const list = async (who: Person, id: string, more = volumes) =>
  (await who.post(`/books/${id}/volumes/confirm`, { volumes: more, source: 'manual' })).body;

/** What stands at home, and what was read, by their titles. */
async function home(who: Person) {
  // Syncing from 0 brings all rows, so the titles of books that came long before are there too.
  const { changes } = await who.sync({}, { since: 0 });
  const titles = new Map(changes.books.map((book: any) => [book.id, book.title]));
  // A table without changes may be missing from the answer, which counts as empty. Sorting makes
  // the order of rows irrelevant.
  const live = (rows: any[] = []) =>
    rows.flatMap((row) => (row.deleted ? [] : String(titles.get(row.book_id)))).sort();
  return { shelf: live(changes.family_books), read: live(changes.reading_logs) };
}

const reading = (book_id: string) => ({
  reading_logs: [{ id: randomUUID(), client_rev: 0, book_id, read_at: '2026-03-01T20:00:00' }],
});
/**
 * Capitals sort before small letters, so the box's own title comes first. The test below relies on
 * that when it takes the first element.
 */
const WHOLE = ['Frog and Toad Box Set', ...TITLES].sort();

test('a real box is split at once, for this family alone', async () => {
  const id = await scan(mum);
  expect(await scan(gran)).toBe(id);
  await gran.sync(reading(id));
  // The fourth title differs from the second only in capitals and the "&", so three volumes are
  // made, not four.
  const twice = [...volumes, { title: 'frog & toad TOGETHER' }];
  expect(await list(mum, id, twice)).toMatchObject({ split: 3 });
  // The answer may be lost, and the request sent again.
  expect(await list(mum, id)).toEqual({ split: 3 });
  expect((await home(mum)).shelf).toEqual(WHOLE);
  // A volume that was forgotten can be added later.
  expect(await list(mum, id, [{ title: 'Days with Frog and Toad' }])).toMatchObject({ added: 1 });
  await scan(mum);
  // The box, its three volumes and the one added later make five. Scanning the box again adds
  // none.
  expect((await home(mum)).shelf).toHaveLength(5);

  // Gran has the box as Open Library knows it, until she lists volumes herself.
  const [title] = WHOLE;
  expect(await home(gran)).toEqual({ shelf: [title], read: [title] });
  expect(await list(gran, id, [volumes[0]!, { title: 'Ours' }])).toMatchObject({ split: 2 });
  expect(await home(gran)).toEqual({ shelf: [title, TITLES[0], 'Ours'], read: [title] });
  expect((await home(mum)).shelf).toHaveLength(5);
});

const [, ...OTHERS] = TITLES;
// The same request goes both ways. As the whole set's number, the shelf shows the new set title
// and not the first volume's title. As one volume's, it shows all three titles.
test.each([
  ['the whole set’s', 'set-isbn', ['All of Frog', ...OTHERS]],
  ['one volume’s', 'isbn-to-volume', TITLES],
])('a number that is %s is so at once, for this family alone', async (_, way, more) => {
  const request = { volumes: TITLES, self_no: 1, have: 'all', set_title: 'All of Frog' };
  const id = await scan(mum);
  expect(await scan(gran)).toBe(id);
  expect((await mum.post(`/books/${id}/${way}/check`)).body.verdict).toBe('auto');
  const { body } = await mum.post(`/books/${id}/${way}/confirm`, request);
  expect(body.status).toBe('applied');
  expect((await home(mum)).shelf).toEqual(['Frog and Toad Box Set', ...more].sort());
  expect((await home(gran)).shelf).toEqual(['Frog and Toad Box Set']);
  // The number must still lead to a book for both families, also for the one that changed nothing.
  for (const who of [mum, gran]) {
    expect((await who.post('/books/scan', { isbn: BOX })).body.status).toBe('resolved');
  }
});

test('what the service has made up stays as it is, and that is told', async () => {
  const id = idOf('thunder');
  expect(await list(mum, id)).toEqual({ status: 'open' });
  // The list was only left open above. Moving the service's clock on brings the answer with the
  // next sync, without any real waiting.
  service.clock.now += 301_000;
  const { broadcasts } = await mum.sync();
  expect(broadcasts[0].title.en).toContain('stays as it is');
  expect((await mum.get(`/books/${id}/preview`)).body.book.kind).toBe('single');
});
