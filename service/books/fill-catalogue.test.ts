/*
 * Runs fillCatalogue against a test service and checks the outcome as a phone sees it, through
 * syncs and searches. Both tests bring the phone up to date first, then fill again, so the next
 * sync tells what the filling changed. One starts from list rows that differ from the catalogue,
 * the other from a service whose `dev` flag was switched off.
 */
import { idOf } from '../catalogue/books';
import { officialLists } from '../catalogue/lists';
import { EVERYBODY, getRow, patchRow, valuesOf, writeRow } from '../core/rows';
import { testService } from '../test-client';
import { coverPhoto } from '../../tests/support/photos';
import { fillCatalogue } from './fill-catalogue';

test('a service of an earlier version gets the lists of today, and phones what has changed', async () => {
  const { service, signIn, close } = await testService();
  const { db } = service;
  const mum = await signIn('13800000001');
  await mum.sync();
  const [{ key, books }] = officialLists;
  const list = idOf(`list:${key}`);
  const item = idOf(`list:${key}:${books[0][0]}`);
  db.run('DELETE FROM rows WHERE id = ?', list);
  patchRow(service, EVERYBODY, 'book_list_items', item, { note: null });
  writeRow(service, EVERYBODY, 'book_list_items', 'former', { list_id: list, book_id: 'x' });
  // Takes in the three edits above, so that they can't be mistaken for work of fillCatalogue in
  // the sync after it.
  await mum.sync();

  fillCatalogue(service);
  expect(valuesOf(getRow(db, EVERYBODY, 'book_list_items', item)!).note).toMatchObject({
    zh: books[0][1],
  });
  // toMatchObject also compares the lengths of arrays, so this fails if an unchanged list or item
  // is sent again.
  expect((await mum.sync()).changes).toMatchObject({
    book_lists: [{ id: list }],
    book_list_items: [{ id: item }, { id: 'former', deleted: 1 }],
  });
  await close();
});

test('a family’s own service offers nothing invented, but what is at home stays there', async () => {
  const { service, signIn, close } = await testService();
  const mum = await signIn('13800000001');
  // Must come before the filling: the book has to be at home when the lists are withdrawn.
  await mum.post(`/books/${idOf('thunder')}/shelf`);
  await mum.sync();
  const hersToo = await signIn('13800000001');
  service.dev = false;
  fillCatalogue(service);

  const { changes, broadcasts } = await mum.sync();
  expect(changes.book_lists.every(({ deleted }: { deleted: number }) => deleted)).toBe(true);
  expect(broadcasts).toEqual([]);
  expect((await mum.get('/books/search?q=tractors')).body).toEqual({ db: [], external: [] });
  const { body: wide } = await mum.post('/books/ai-search', { q: '关于恐龙的书' });
  expect(wide.candidates).toEqual([]);
  const image_base64 = await coverPhoto('moss');
  expect((await mum.post('/books/cover-match', { image_base64 })).body.candidates).toEqual([]);

  expect((await mum.get(`/books/${idOf('thunder')}/preview`)).status).toBe(200);
  expect((await mum.get('/demo/books')).body.items.length).toBeGreaterThan(40);

  // A phone may know a book from one of the lists, and shelve it before it hears that the lists are gone.
  await mum.sync({ family_books: [{ id: 'late', book_id: idOf('tractors') }] });
  // This second sign-in hasn't synced in this test until now, so its changes include the book that
  // the other phone shelved late.
  const { changes: all } = await hersToo.sync();
  expect(all.books.map(({ id }: { id: string }) => id)).toContain(idOf('tractors'));
  expect((await mum.get('/books/search?q=tractors')).body.db).toMatchObject([{ on_shelf: true }]);
  await close();
});
