/*
 * Checks two ways of taking back a wrong match through the test service's routes: refusing the
 * book that a barcode suggests, and removing a cover photo that was sent for the wrong book. Two
 * users from different families take part, because each answer depends on who asks.
 */
import { idOf, isbnOf, ENTRIES } from '../../catalogue/books';
import { coverPhoto } from '../../../tests/support/photos';
import { type Person, testService } from '../../test-client';

type Service = Awaited<ReturnType<typeof testService>>;
let service: Service;
let mum: Person;
let aunt: Person;

beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  aunt = await service.signIn('13800000002');
});
afterEach(() => service.close());

test('who says no to a book hears what else carries the number, here and in other families', async () => {
  const isbn = isbnOf(ENTRIES.find(({ key }) => key === 'thunder')!);
  // Neither book is looked up by this number; each is tied to it by the barcode sent along when it
  // was shelved. Mum's own link therefore comes back among the candidates, and the aunt's among
  // the items, with the number of families behind it.
  await aunt.post(`/books/${idOf('moss')}/shelf`, { scanned_isbn: isbn });
  await mum.post(`/books/${idOf('ducks')}/shelf`, { scanned_isbn: isbn });
  const asked = `/books/printed-suggestions?isbn=${isbn}&not_this=${idOf('thunder')}`;
  const { candidates, items } = (await mum.get(asked)).body;
  expect(candidates).toMatchObject([{ id: idOf('ducks'), on_shelf: true }]);
  expect(items).toMatchObject([{ id: idOf('moss'), families: 1, on_shelf: false }]);
});

test('a photo of the wrong book is taken back by the family that sent it', async () => {
  const { body: scan } = await mum.post('/books/scan', { isbn: '9799900000018' });
  const image_base64 = await coverPhoto('moss');
  const sample = { image_base64, source: 'cover_shot' };
  const { body } = await mum.post(`/books/${scan.book_id}/cover-sample`, sample);
  // Reads the cover from the stored row, not from an answer, so it shows whether a refused
  // deletion left the data untouched.
  const cover = () =>
    service.service.db.get<{ url: string | null }>(
      `SELECT data ->> 'cover_url' AS url FROM rows WHERE book_id = ?`,
      scan.book_id,
    )!.url;
  expect(cover()).toBe(body.cover_url);
  const drop = (who: Person) =>
    service.call(`/books/cover-samples/${body.sample_id}`, undefined, who.token, 'DELETE');
  expect((await drop(aunt)).status).toBe(404);
  expect(cover()).toBe(body.cover_url);
  expect((await drop(mum)).status).toBe(200);
  expect(cover()).toBeNull();
});
