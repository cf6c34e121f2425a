import { join } from 'node:path';

import sharp from 'sharp';

import { idOf } from '../../catalogue/books';
import { testService } from '../../test-client';
import { recognise } from '../photos/recognise';

test('a cover photographed askew is straightened, and told when it is another book’s', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const id = idOf('slow-train');
  await mum.post(`/books/${id}/shelf`);

  const cover = join(__dirname, '../../catalogue/covers/slow-train.webp');
  // On a table, and leaning: its corners lie as the phone has found them.
  const photo = await sharp(cover)
    .resize(600, 833, { fit: 'fill' })
    .affine([1, 0.3, 0, 1], { background: '#7a5a3a' })
    .jpeg()
    .toBuffer({ resolveWithObject: true });
  const { width } = photo.info;
  const [left, right] = [250 / width, 600 / width];
  const quad = [
    [0, 0],
    [right, 0],
    [1, 1],
    [left, 1],
  ];
  const send = (to: string, more: object) =>
    mum.post(`/books/${to}/cover`, { image_base64: photo.data.toString('base64'), ...more });
  const { body } = await send(id, { quad });
  expect(body).toMatchObject({ mismatch: false, reported: false });
  expect(body.cover_url).toMatch(/-ph\.jpg$/);
  const saved = await fetch(service.api + body.cover_url);
  const seen = await recognise(service.service, Buffer.from(await saved.arrayBuffer()));
  expect(seen.entry?.key).toBe('slow-train');

  const other = idOf('thunder');
  await mum.post(`/books/${other}/shelf`);
  const wrong = await send(other, { quad, report_wrong: true });
  expect(wrong.body).toMatchObject({ mismatch: true, reported: true });
  // Nobody knows what a book looks like that only this family has.
  const rows = { family_books: [{ id: 'row', client_rev: 0, book_id: 'own' }] };
  const { id_map } = await mum.sync(rows, { pending_books: [{ id: 'own', title: 'Ours' }] });
  expect((await send(id_map.books.own, { quad })).body.mismatch).toBe(false);
  expect((await send(id, { quad: [[0, 0], 'x'] })).status).toBe(400);
  await service.close();
});
