/*
 * These tests drive the volume report and volume listing endpoints over a fresh test service with
 * one signed-in person, so no state passes from one test to the next. Reports are decided after a
 * delay, so a typical test sends one, moves the service's clock by hand and reads the outcome.
 * Several requests are sent twice on purpose, to show that a repeat changes nothing and gets a
 * usable answer.
 */
import { coverPhoto } from '../../../tests/support/photos';
import { type Person, testService } from '../../test-client';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
});
afterEach(() => service.close());

/**
 * Nothing really waits here: 21 seconds step over the 20 seconds before a report is first judged,
 * and 400 are expected to step over the review that can follow.
 */
const later = (seconds: number) => void (service.clock.now += seconds * 1000);

/**
 * The book is synced under the phone's own id, `own`, and without an ISBN. Later requests need the
 * id that the service gave it, which comes back in `id_map`.
 */
async function ownBook(title: string): Promise<string> {
  const rows = { family_books: [{ id: 'row', client_rev: 0, book_id: 'own' }] };
  const { id_map } = await mum.sync(rows, { pending_books: [{ id: 'own', isbn: null, title }] });
  return id_map.books.own;
}

const WEATHER = ['Hello, Drizzle', 'Hello, Breeze', 'Hello, Snowflake', 'Hello, Sunshine'];

/** A set of the family's own, of which it has listed two volumes. */
async function ownSet(title = 'Tiny weather'): Promise<string> {
  const id = await ownBook(title);
  // Breeze and Sunshine are left out, so a report that succeeds has exactly two volumes to add.
  const volumes = [WEATHER[0], WEATHER[2]].map((one) => ({ title: one }));
  await mum.post(`/books/${id}/volumes/confirm`, { volumes, source: 'manual' });
  return id;
}

const titlesOf = async (id: string) =>
  (await mum.get(`/books/${id}/volumes`)).body.volumes.map((one: any) => one.title);

// Each row holds a title, the volume titles expected for it and the expected count. The count can
// be known while the titles are not, as with the three volumes that the third title states itself;
// null means that neither is known.
test.each([
  ['The Tiny Weather Library (boxed)', WEATHER, 4],
  ['月亮湾睡前礼盒', [], 5],
  ['没人听过的书（全3册）', [], 3],
  ['没人听过的书', [], null],
])('the volumes of “%s” are looked up', async (title, titles, count) => {
  const { body } = await mum.post(`/books/${await ownBook(title)}/split`);
  expect(body.volumes.map((one: any) => one.title)).toEqual(titles);
  expect(body.volume_count).toBe(count);
});

test('a photo of the box adds what the set lacks, once, and counts as given', async () => {
  const id = await ownSet();
  const images_base64 = [await coverPhoto('weather')];
  const report = { kind: 'missing', note: '', images_base64 };
  const { body: sent } = await mum.post(`/books/${id}/volume-report`, report);
  expect(sent.status).toBe('judging');
  // The answer may be lost, and the request sent again.
  expect((await mum.post(`/books/${id}/volume-report`, report)).body).toEqual(sent);
  // Another kind and note make this a new request and not a repeat, so it is refused while the
  // first is still being judged.
  const other = await mum.post(`/books/${id}/volume-report`, { kind: 'other', note: '?' });
  expect([other.status, other.body.code]).toEqual([409, 'volume_report_busy']);

  later(21);
  const stranger = await service.signIn('13800000002');
  expect((await stranger.get(`/books/volume-report/${sent.id}`)).status).toBe(404);
  const { body: judged } = await mum.get(`/books/volume-report/${sent.id}`);
  expect(judged).toMatchObject({ status: 'applied', applied: { added: 2 } });
  // Both sides are sorted because only the set of titles matters here, not the order in which
  // volumes were added.
  expect((await titlesOf(id)).sort()).toEqual([...WEATHER].sort());
  expect((await mum.post(`/books/${id}/volume-report`, report)).body.status).toBe('applied');

  const { items } = (await mum.get('/me/contributions')).body;
  const given = items.filter((one: any) => one.kind === 'volume_report');
  expect(given).toMatchObject([{ status: 'effective' }]);
  const { body } = await mum.get(`/me/contributions/${given[0].id}`);
  // The report was sent with an empty note, which comes back as null.
  expect(body.volume_report).toEqual({ status: 'applied', kind: 'missing', note: null });
});

test('what can’t be told at once waits, takes more evidence, and is looked at again', async () => {
  const id = await ownSet();
  const path = `/books/${id}/volume-report`;
  const ask = { kind: 'missing', note: 'Two are missing' };
  const { body: sent } = await mum.post(path, ask);
  // With no photo, and a title that is not enough to find the missing volumes, the first attempt
  // fails and the report stays open.
  later(21);
  expect((await mum.get(path)).body.report).toMatchObject({ id: sent.id, status: 'open' });

  const more = { kind: 'missing', note: 'The box', images_base64: [await coverPhoto('weather')] };
  const { body: merged } = await mum.post(path, more);
  expect(merged).toMatchObject({ id: sent.id, status: 'merged' });
  // The repeat must not append its note or count its photo again; the joined note below would show
  // it.
  expect((await mum.post(path, more)).body).toEqual(merged);
  expect((await mum.get(path)).body.report.note).toBe('Two are missing\nThe box');
  // The review tries again with what the added photo shows. Once applied, the report no longer
  // waits, so the book's route answers null.
  later(400);
  expect((await mum.get(path)).body.report).toBeNull();
  expect(await titlesOf(id)).toHaveLength(4);
});

test('a report that was turned down can be sent again', async () => {
  const path = `/books/${await ownSet()}/volume-report`;
  const report = { kind: 'other', note: 'The spine says five' };
  const { body: first } = await mum.post(path, report);
  later(21);
  await mum.get(path);
  // The clock moves in two steps because the review's wait starts only when the first judgement
  // has ended.
  later(400);
  expect((await mum.get(`/books/volume-report/${first.id}`)).body.status).toBe('rejected');
  expect((await mum.post(path, report)).body.status).toBe('judging');
});

test('volumes are listed once, and take the numbers that are free', async () => {
  const id = await ownSet();
  const list = (volumes: object[]) =>
    mum.post(`/books/${id}/volumes/confirm`, { volumes, source: 'manual' });
  // The answer may be lost, and the request sent again.
  expect((await list([{ title: WEATHER[0] }, { title: WEATHER[2] }])).body).toEqual({ split: 2 });
  // Whichever numbers the first two volumes hold, these two must fill up 1 to 4 with no gap and no
  // double.
  const more = [
    { title: WEATHER[1], no: 2 },
    { title: WEATHER[3], no: 4 },
  ];
  expect((await list(more)).body).toMatchObject({ added: 2 });
  expect((await list(more)).body).toEqual({ added: 2 });
  const { volumes } = (await mum.get(`/books/${id}/volumes`)).body;
  expect(volumes.map((one: any) => one.volume_no)).toEqual([1, 2, 3, 4]);
});
