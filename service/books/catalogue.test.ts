/*
 * Makes the stored lists differ from the catalogue in three ways, with a list missing, an item
 * changed and an item too many, and expects `fillCatalogue` to put them right and a phone to hear
 * of it.
 */
import { idOf } from '../catalogue/books';
import { officialLists } from '../catalogue/lists';
import { EVERYBODY, getRow, patchRow, valuesOf, writeRow } from '../core/rows';
import { testService } from '../test-client';
import { fillCatalogue } from './catalogue';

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
  // The phone takes in the altered rows first, so that the next sync shows what `fillCatalogue`
  // changed.
  await mum.sync();

  fillCatalogue(service);
  expect(valuesOf(getRow(db, EVERYBODY, 'book_list_items', item)!).note).toMatchObject({
    zh: books[0][1],
  });
  // The surplus item arrives as a deleted row, which tells the phone to drop it.
  expect((await mum.sync()).changes).toMatchObject({
    book_lists: [{ id: list }],
    book_list_items: [{ id: item }, { id: 'former', deleted: 1 }],
  });
  await close();
});
