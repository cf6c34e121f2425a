/*
 * Uploads two cover photos of one scanned book at the same moment, then follows the shelf row
 * through `mum.sync()` while both samples are taken back. The checks build on each other, since a
 * sync reports only what has changed.
 */
import { coverPhoto } from '../../../tests/support/photos';
import { testService } from '../../test-client';

let service: Awaited<ReturnType<typeof testService>>;
beforeEach(async () => {
  service = await testService();
});
afterEach(() => service.close());

test('of several photos that come at once, one becomes the cover and stays it', async () => {
  const mum = await service.signIn('13800000001');
  const { body: scan } = await mum.post('/books/scan', { isbn: '9799900000018' });
  const photos = await Promise.all(['moss', 'ducks'].map((key) => coverPhoto(key)));
  const answers = await Promise.all(
    photos.map((image_base64) =>
      mum.post(`/books/${scan.book_id}/cover-sample`, { image_base64, source: 'volume_shot' }),
    ),
  );
  const samples = answers.map(({ body }) => body);
  // The comparator looks at one argument only, which is enough for two samples of which one has a
  // cover: that one goes last.
  const [late, kept] = samples.sort((one) => (one.cover_url ? 1 : -1));
  expect(late!.cover_url).toBeNull();
  const cover = async () => {
    const { changes } = await mum.sync();
    return changes.family_books?.[0]?.cover_url;
  };
  expect(await cover()).toBe(kept!.cover_url);
  const drop = ({ sample_id: id }: Record<string, string>) =>
    service.call(`/books/cover-samples/${id}`, undefined, mum.token, 'DELETE');
  await drop(late!);
  // Undefined, not null: the late sample was never stored, so its deletion changes no row and the
  // sync has none to report.
  expect(await cover()).toBeUndefined();
  // Mum takes back the photo that has become the cover, since it shows another book.
  await drop(kept!);
  expect(await cover()).toBeNull();
});
