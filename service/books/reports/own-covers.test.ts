/*
 * Tests how a family's own cover photos are uploaded, shown and taken off again, through the
 * routes of a test service. The first test sends one askew photo for two catalogue books and for a
 * book that only the family has, and compares the mismatch flags. The second follows a single book
 * from before it is on the shelf until its row there is deleted, and compares what the preview and
 * the synced row show to two people.
 */
import { idOf } from '../../catalogue/books';
import { askewPhoto, plainPhoto } from '../../../tests/support/photos';
import { type Person, testService } from '../../test-client';
import { insertBook } from '../catalogue';
import { recognise } from '../photos/recognise';

test('a cover photographed askew is straightened, and told when it is another book’s', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const id = idOf('slow-train');
  await mum.post(`/books/${id}/shelf`);

  const { image, quad } = await askewPhoto('slow-train');
  const send = (to: string, more: object) =>
    mum.post(`/books/${to}/cover`, { image_base64: image, ...more });
  const { body } = await send(id, { quad });
  expect(body).toMatchObject({ mismatch: false, reported: false });
  expect(body.cover_url).toMatch(/-ph\.jpg$/);
  const saved = await fetch(service.api + body.cover_url);
  // `mismatch` is also false when no cover is recognised at all, so the stored picture is
  // recognised anew to prove that it can be read as this book.
  const seen = await recognise(service.service, Buffer.from(await saved.arrayBuffer()));
  expect(seen.entry?.key).toBe('slow-train');

  const other = idOf('thunder');
  await mum.post(`/books/${other}/shelf`);
  // The same photo of slow-train now goes to thunder: the two entries differ, so `mismatch` is
  // true.
  const wrong = await send(other, { quad, report_wrong: true });
  expect(wrong.body).toMatchObject({ mismatch: true, reported: true });
  // A book that only this family has can't be compared with any known cover.
  const rows = { family_books: [{ id: 'row', client_rev: 0, book_id: 'own' }] };
  const { id_map } = await mum.sync(rows, { pending_books: [{ id: 'own', title: 'Ours' }] });
  expect((await send(id_map.books.own, { quad })).body.mismatch).toBe(false);
  expect((await send(id, { quad: [[0, 0], 'x'] })).status).toBe(400);
  await service.close();
});

test('a book that isn’t on the shelf yet shows the family its photo, which can be taken back there', async () => {
  const service = await testService();
  const [mum, aunt] = [
    await service.signIn('13800000001'),
    await service.signIn('13800000002'),
  ] as const;
  const { id } = insertBook(service.service, { title: 'The Gruffalo', isbn: '9780333710937' });
  const image_base64 = await plainPhoto();
  // The first photo was blurred, so mum sends another one.
  await mum.post(`/books/${id}/cover`, { image_base64 });
  const { body } = await mum.post(`/books/${id}/cover`, { image_base64 });
  const shown = async (who: Person) => {
    const { changes } = await who.sync();
    const { book } = (await who.get(`/books/${id}/preview`)).body;
    // In the second place, undefined means that no cover came with a row for this book, and null
    // that its row has none.
    const row = changes.family_books?.find((one: any) => one.book_id === book.id);
    return [book.cover_url, row?.cover_url];
  };
  expect(await shown(mum)).toEqual([body.cover_url, undefined]);
  expect(await shown(aunt)).toEqual([null, undefined]);
  // Two uploads for one book count as one shared cover.
  expect((await mum.get('/me/contributions')).body.family.counts).toEqual({ cover_shared: 1 });
  expect((await aunt.get(`/books/${id}/contributors`)).body.helpers).toBe(0);

  await mum.post(`/books/${id}/shelf`);
  // The shelf takes the photo over: the address moves from the preview to the row.
  expect(await shown(mum)).toEqual([null, body.cover_url]);
  const { body: better } = await mum.post(`/books/${id}/cover`, { image_base64 });
  expect(await shown(mum)).toEqual([null, better.cover_url]);
  await service.call(`/books/${id}/cover`, undefined, mum.token, 'DELETE');
  expect(await shown(mum)).toEqual([null, null]);

  // Once the book is off the shelf for good, phones don't look for a cover in its row there.
  service.service.db.run('UPDATE rows SET deleted = 1');
  const { body: again } = await mum.post(`/books/${id}/cover`, { image_base64 });
  expect((await shown(mum))[0]).toBe(again.cover_url);

  // A photo by which the aunt has recognised the book becomes its cover for her.
  const { body: sample } = await aunt.post(`/books/${id}/cover-sample`, { image_base64 });
  expect(await shown(aunt)).toEqual([sample.cover_url, undefined]);
  await service.close();
});
