/*
 * Checks through the routes how a photo or a typed title finds books that the family already has,
 * and what the job for a new cover reports. Each test gets its own service with mum signed in, and
 * `ownBook` puts books on her shelf by a sync.
 */
import { coverPhoto, plainPhoto } from '../../../tests/support/photos';
import { type Person, testService } from '../../test-client';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  // Without the invented books, as in a service that a family runs for itself.
  service.service.dev = false;
});
afterEach(() => service.close());

/**
 * The title doubles as the book's temporary id, which ties the shelf row to the pending book
 * within one sync; `id_map` then tells the id that the service gave it.
 */
async function ownBook(title: string): Promise<{ id: string; row: string }> {
  const row = `row-${title}`;
  const rows = { family_books: [{ id: row, client_rev: 0, book_id: title }] };
  const { id_map } = await mum.sync(rows, { pending_books: [{ id: title, isbn: null, title }] });
  return { id: id_map.books[title], row };
}

const match = async (who: Person, asked: object) =>
  (await who.post('/books/cover-match', asked)).body.candidates.map((one: any) => one.title);

test('a photographed cover finds the family’s own books, also those that may be back, and no others', async () => {
  for (const [title, key] of [
    ['Bear', 'moss'],
    ['Moon', 'ducks'],
  ]) {
    const { id } = await ownBook(title);
    await mum.post(`/books/${id}/cover`, { image_base64: await coverPhoto(key) });
  }
  const bear = { image_base64: await coverPhoto('moss') };
  expect(await match(mum, { ...bear, scope: 'shelf' })).toEqual(['Bear']);
  expect(await match(mum, { image_base64: await coverPhoto('thunder') })).toEqual([]);

  // Marks the shelf row as deleted, with or without a reason. `json_set` turns a null into a JSON
  // null, which `->>` reads as SQL NULL, so `coversOf` keeps the row for 'returned' and leaves it
  // out for null.
  const leave = (away_reason: string | null) =>
    service.service.db.run(
      `UPDATE rows SET deleted = 1, data = json_set(data, '$.away_reason', ?) WHERE id = 'row-Bear'`,
      away_reason,
    );
  leave('returned');
  expect(await match(mum, bear)).toEqual(['Bear']);
  expect(await match(mum, { ...bear, scope: 'shelf' })).toEqual([]);
  leave(null);
  expect(await match(mum, bear)).toEqual([]);

  service.service.dev = true;
  const stranger = await service.signIn('13800000002');
  service.service.dev = false;
  const moon = { image_base64: await coverPhoto('ducks') };
  expect(await match(mum, moon)).toEqual(['Moon']);
  expect(await match(stranger, moon)).toEqual([]);
  expect(await match(stranger, { title: 'Moon' })).toEqual([]);
});

test('nobody is asked to photograph a new book’s cover once more, unless it was blurred', async () => {
  const photos = await Promise.all([coverPhoto('moss'), plainPhoto()]);
  const codes = photos.map(async (image_base64) => {
    const { body: job } = await mum.post('/books/identify-cover', { image_base64 });
    service.clock.now += 9000;
    return (await mum.get(`/books/cover-jobs/${job.job_id}`)).body.error_code;
  });
  expect(await Promise.all(codes)).toEqual(['cover_unread', 'cover_not_recognized']);
});

// Case, punctuation and a leading article don't count, and the start of a title is enough, but a
// word from further on, such as “Day”, isn't. A title without a letter or digit finds nothing.
test.each([
  ['the snowy day', ['The Snowy Day!']],
  ['The Snow', ['The Snowy Day!']],
  ['Snowy', ['The Snowy Day!']],
  ['Day', []],
  ['?', []],
])('“%s”, typed in again, finds %j', async (title, found) => {
  await ownBook('The Snowy Day!');
  expect(await match(mum, { title })).toEqual(found);
});
