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
  await service.close();
  await library.close();
});

/** Puts the box on the shelf, and waits until Open Library has named it. */
async function scan(who: Person): Promise<string> {
  for (;;) {
    const { book_id: id } = (await who.post('/books/scan', { isbn: BOX })).body;
    const { book } = (await who.get(`/books/${id}/preview`)).body;
    if (book.title !== '待识别') return book.id;
    await sleep(20);
  }
}

const list = async (who: Person, id: string, more = volumes) =>
  (await who.post(`/books/${id}/volumes/confirm`, { volumes: more, source: 'manual' })).body;
const review = () => void (service.clock.now += 301_000);

/** What stands at home, and what was read, by their titles. */
async function home(who: Person) {
  const { changes, broadcasts } = await who.sync({}, { since: 0 });
  const titles = new Map(changes.books.map((book: any) => [book.id, book.title]));
  const live = (rows: any[] = []) =>
    rows.flatMap((row) => (row.deleted ? [] : String(titles.get(row.book_id)))).sort();
  const told = broadcasts.flatMap(({ title }: any) => (title.en.includes('Frog') ? title.en : []));
  return { shelf: live(changes.family_books), read: live(changes.reading_logs), told };
}

const reading = (book_id: string) => ({
  reading_logs: [{ id: randomUUID(), client_rev: 0, book_id, read_at: '2026-03-01T20:00:00' }],
});
const WHOLE = ['Frog and Toad Box Set', ...TITLES].sort();
const CHECKED = '“Frog and Toad Box Set” has been checked';
const STAYS = '“Frog and Toad Box Set” stays as it is';

test('a real box that nobody else has is split at once, for this family alone', async () => {
  const id = await scan(mum);
  const twice = [...volumes, { title: 'frog and toad TOGETHER' }];
  expect(await list(mum, id, twice)).toMatchObject({ split: 3 });
  // The answer may be lost, and the request sent again.
  expect(await list(mum, id)).toEqual({ split: 3 });
  expect((await home(mum)).shelf).toEqual(WHOLE);
  // What was forgotten is in the box, too.
  expect(await list(mum, id, [{ title: 'Days with Frog and Toad' }])).toMatchObject({ added: 1 });
  expect((await home(mum)).shelf).toHaveLength(5);

  // Whoever has seen it before, and gets it now, has the box as Open Library has it.
  expect((await gran.post(`/books/${id}/shelf`)).status).toBe(200);
  expect((await home(gran)).shelf).toEqual(['Frog and Toad Box Set']);
  await scan(mum);
  expect((await home(mum)).shelf).toHaveLength(5);
});

test('a box that others have too gets its volumes after the review, everywhere', async () => {
  const id = await scan(mum);
  const aunt = await service.signIn('13800000003');
  for (const who of [gran, aunt]) expect(await scan(who)).toBe(id);
  await gran.sync(reading(id));
  const { changes } = await aunt.sync();
  const away = { deleted: 1, away_reason: 'given', away_at: '2026-03-02T10:00:00' };
  await aunt.sync({ family_books: [{ ...changes.family_books[0], ...away, client_rev: 9e9 }] });

  expect(await list(mum, id)).toEqual({ status: 'open' });
  service.clock.now += 1000;
  expect(await list(gran, id, [volumes[0]!, { title: 'Another one' }])).toEqual({ status: 'open' });
  expect((await home(mum)).shelf).toEqual(['Frog and Toad Box Set']);
  review();
  expect(await home(mum)).toEqual({ shelf: WHOLE, read: [], told: [CHECKED] });
  const read = ['Frog and Toad Box Set'];
  expect(await home(gran)).toEqual({ shelf: WHOLE, read, told: [STAYS] });
  expect((await home(aunt)).shelf).toEqual([]);

  // What was forgotten comes the same way.
  expect(await list(gran, id, [{ title: 'Days with Frog and Toad' }])).toEqual({ status: 'open' });
  review();
  expect((await home(gran)).told).toEqual([CHECKED, STAYS]);
  expect((await home(mum)).shelf).toHaveLength(5);
});

test('a list that is still looked at goes along when two families become one', async () => {
  const id = await scan(mum);
  await scan(gran);
  await list(gran, id);
  const { invite_code } = (await mum.get('/me')).body.family;
  await gran.post('/family/merge/request', { invite_code, primary_side: 'theirs' });
  const { merge } = (await mum.get('/me')).body.family;
  await mum.post(`/family/merge/${merge.id}/accept`);
  review();
  expect((await home(mum)).shelf).toEqual(WHOLE);
});

test('volumes that were typed in before the box had its name stand there once', async () => {
  const id = await scan(mum);
  const belongTo = (familyId: string | null) =>
    service.service.db.run('UPDATE books SET family_id = ? WHERE id = ?', familyId, id);
  belongTo((await mum.get('/me')).body.family.id);
  await list(mum, id);
  belongTo(null);
  expect(await scan(gran)).toBe(id);
  expect(await list(gran, id)).toEqual({ status: 'open' });
  review();
  for (const who of [gran, mum]) {
    expect((await home(who)).shelf).toEqual(WHOLE);
    expect((await who.get(`/books/${id}/volumes`)).body.volumes).toHaveLength(3);
  }
});

const [, ...OTHERS] = TITLES;
test.each([
  ['the whole set’s', 'set-isbn', ['All of Frog', ...OTHERS], []],
  ['one volume’s', 'isbn-to-volume', TITLES, TITLES],
])('a number that is %s: at once, or for all after the review', async (...row) => {
  const [, way, mine, theirs] = row;
  const confirm = async (who: Person, id: string) => {
    const request = { volumes: TITLES, self_no: 1, have: 'all', set_title: 'All of Frog' };
    return (await who.post(`/books/${id}/${way}/confirm`, request)).body.status;
  };
  const shelf = (more: string[]) => ['Frog and Toad Box Set', ...more].sort();
  const alone = await scan(mum);
  expect((await mum.post(`/books/${alone}/${way}/check`)).body.verdict).toBe('auto');
  expect(await confirm(mum, alone)).toBe('applied');
  expect((await home(mum)).shelf).toEqual(shelf(mine));

  const id = await scan(gran);
  const aunt = await service.signIn('13800000003');
  expect(await scan(aunt)).toBe(id);
  expect((await gran.post(`/books/${id}/${way}/check`)).body.verdict).toBe('review');
  expect(await confirm(gran, id)).toBe('open');
  review();
  expect((await home(gran)).shelf).toEqual(shelf(mine));
  expect((await home(aunt)).shelf).toEqual(shelf(theirs));
  expect((await home(mum)).shelf).toEqual(shelf(mine));
  // Her number stands for her own book alone, whatever others call it.
  expect((await mum.post('/books/scan', { isbn: BOX })).body.status).toBe('resolved');
});

test('what the service has made up stays as it is, and that is told', async () => {
  const id = idOf('thunder');
  expect(await list(mum, id)).toEqual({ status: 'open' });
  review();
  const { broadcasts } = await mum.sync();
  expect(broadcasts[0].title.en).toContain('stays as it is');
  expect((await mum.get(`/books/${id}/preview`)).body.book.kind).toBe('single');
});
