import { plainPhoto } from '../../tests/support/photos';
import { idOf } from '../catalogue/books';
import { type Person, testService } from '../test-client';

const DAY_MS = 86_400_000;
let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
beforeAll(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
});
afterAll(() => service.close());

const isThere = async (path: string) => (await mum.get(path)).status === 200;

const CHILD = ['children', { id: 'mia', name: 'Mia' }, '/children/mia/avatar'] as const;
const BOOK = [
  'family_books',
  { id: 'row', book_id: idOf('thunder') },
  `/books/${idOf('thunder')}/cover`,
] as const;
const SET = ['family_sets', { id: 'ours', title: 'Ours' }, '/family-sets/ours/cover'] as const;
const AWAY = { away_reason: 'given', away_at: '2026-03-02 10:00:00' };

test.each([
  ['a removed child', CHILD, {}, false],
  ['a book that was deleted for good', BOOK, {}, false],
  ['a set that ended', SET, {}, false],
  ['a book that was given away', BOOK, AWAY, true],
])('the picture of %s goes some days later, if it goes', async (_, [tab, row, to], how, stays) => {
  // With this revision, the phone counts as knowing the newest version of the row.
  const write = (values: object) => mum.sync({ [tab]: [{ ...row, client_rev: 1e15, ...values }] });
  await write({ deleted: 0, away_reason: null, away_at: null });
  const { body } = await mum.post(to, { image_base64: await plainPhoto() });
  const path = body.avatar_url ?? body.cover_url;

  await write({ deleted: 1 });
  service.clock.now += DAY_MS;
  await write({ deleted: 0 });
  service.clock.now += 8 * DAY_MS;
  expect(await isThere(path)).toBe(true);

  await write({ deleted: 1, ...how });
  service.clock.now += DAY_MS;
  expect(await isThere(path)).toBe(true);
  service.clock.now += 8 * DAY_MS;
  expect(await isThere(path)).toBe(stays);
  const stored = service.service.db.get<{ data: string }>(
    'SELECT data FROM rows WHERE id = ?',
    row.id,
  );
  expect(stored!.data.includes(path)).toBe(stays);
});

test('the photo of a page stays for as long as a word is kept from it', async () => {
  const book_id = idOf('thunder');
  const send = async () =>
    (await mum.post(`/books/${book_id}/vocab/page-photo`, { image_base64: await plainPhoto() }))
      .body.photo_url;
  const [kept, left] = [await send(), await send()];
  await mum.sync({ family_vocab: [{ id: 'word', book_id, word: 'storm', photo_url: kept }] });
  service.clock.now += 31 * DAY_MS;
  expect([await isThere(kept), await isThere(left)]).toEqual([true, false]);
});
