/*
 * Runs book lists and their items against the local database. Rows go in either directly through
 * `insert` or through the store's own functions, and the results are read back as list summaries,
 * as items with a child's progress, or as raw rows. The later tests look at stored positions,
 * notes and dirty marks, because those show whether an edit reached exactly the rows it was meant
 * for.
 */
import {
  countBookLists,
  createBookList,
  deleteBookList,
  getBookList,
  listBookLists,
  listFollowedListTitles,
  updateBookList,
} from './book-lists';
import { getDb, resetLocalData } from './db';
import { collectDirty } from './dirty-rows';
import {
  addBookToList,
  addSetToList,
  canAddWish,
  listBookListItems,
  listIdsContainingAll,
  listIdsCoveringVolume,
  removeBookFromList,
  reorderListItems,
  setListItemNote,
} from './list-items';
import { starList, unstarList } from './list-stars';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

// Ids such as `official`, `set` and `a` return in several tests, so rows left from one would clash
// with the next or be counted in it.
beforeEach(() => resetLocalData());

test('the family’s lists come first, official ones tell their genres and form', async () => {
  const genres = (...keys: string[]) => ({ insight: { genres: keys } });
  // Ten books have genres, so a genre needs 0.3 × 10 = 3 of them: `humor` has exactly 3 and shows,
  // `animal` has 2 and doesn't. `rumour` is on all ten but is no genre key. The cut-off JSON of
  // `broken` must not make the query fail.
  await insertBooks(
    ...Array.from({ length: 10 }, (_, at) => ({
      id: `b${at}`,
      cover_url: at < 2 ? 'same.jpg' : `${at}.jpg`,
      shelved: at === 3,
      ...genres('poetry', ...(at < 3 ? ['humor'] : []), ...(at < 2 ? ['animal'] : []), 'rumour'),
    })),
    { id: 'broken', insight: '{"genres":[' },
  );
  // `official` has the lowest sort key and must still come last, because the kind is compared
  // first. Its unknown tag `odd` is dropped, and the tag of `own` is ignored because only official
  // lists show any.
  await insert(
    'book_lists',
    {
      id: 'official',
      kind: 'official',
      title: 'Award',
      origin: 'award',
      tags: 'bridge, odd',
      sort_key: -5,
    },
    { id: 'own', title: 'Own', created_at: '2024-01-01 10:00:00', tags: 'bridge' },
    { id: 'newer', title: 'Newer', created_at: '2024-02-01 10:00:00' },
    { id: 'gone', title: 'Gone', deleted: 1 },
  );
  for (let at = 0; at < 10; at++) await addBookToList('official', `b${at}`);
  await addBookToList('official', 'broken');
  await addBookToList('own', 'b0');
  await addBookToList('own', 'b1');
  await insert('book_list_items', { id: 'twice', list_id: 'own', book_id: 'b1' });
  await insert(
    'children',
    { id: 'mia', name: 'Mia', sort_order: 1 },
    { id: 'tom', name: 'Tom', sort_order: 0 },
    { id: 'gone', name: 'Gone', deleted: 1 },
  );
  const follow = { list_id: 'official', created_at: '2024-03-01 10:00:00' };
  // Mia follows twice but is listed once, with her newer date. The latest follow belongs to a
  // deleted child and must not become `followed_at`.
  await insert(
    'list_follows',
    { ...follow, id: 'f1', child_id: 'mia' },
    { ...follow, id: 'f2', child_id: 'tom', created_at: '2024-02-01 10:00:00' },
    { ...follow, id: 'f3', child_id: 'mia', created_at: '2024-01-01 10:00:00' },
    { ...follow, id: 'f4', child_id: 'gone', created_at: '2024-04-01 10:00:00' },
  );
  await starList('official');

  const lists = await listBookLists();
  expect(lists.map((list) => list.id)).toEqual(['newer', 'own', 'official']);
  expect(lists[1]).toMatchObject({ item_count: 2, tags: [], starred: false, covers: ['same.jpg'] });
  // The 11 items are b0 to b9 and `broken`. b0 and b1 share a cover, so the four covers reach as
  // far as b4.
  expect(lists[2]).toMatchObject({
    origin: 'award',
    tags: ['poetry', 'humor', 'bridge'],
    starred: true,
    followers: [{ name: 'Tom' }, { name: 'Mia' }],
    followed_at: '2024-03-01 10:00:00',
    item_count: 11,
    on_shelf_count: 1,
    covers: ['same.jpg', '2.jpg', '3.jpg', '4.jpg'],
  });
  expect(await getBookList('official')).toEqual(lists[2]);
  expect(await getBookList('gone')).toBeNull();
  expect((await listFollowedListTitles()).get('mia')).toEqual([{ id: 'official', title: 'Award' }]);
  expect(await countBookLists()).toBe(3);
  await unstarList('official');
  expect(await countBookLists()).toBe(2);
});

test('how far a child is with the books of a list', async () => {
  await insertBooks(
    { id: 'through', pages: 120 },
    { id: 'half', pages: 120 },
    { id: 'finished', pages: 120 },
    { id: 'pageless' },
    { id: 'set', kind: 'set' },
    { id: 'volume', kind: 'volume', parent_id: 'set' },
    { id: 'have', shelved: true, insight: '{"summary"' },
    { id: 'asked', insight: { min_age: 3, max_age: 5, summary: '小熊。睡了。' } },
    { id: 'missing' },
  );
  const list = await createBookList(' Summer ', { description: ' ' });
  const books = ['through', 'half', 'finished', 'pageless', 'set', 'have', 'asked', 'missing'];
  for (const book of books) await addBookToList(list, book);
  const log = (book_id: string, page_no: number | null, finished: number | null = null) =>
    insert('reading_logs', {
      id: `${book_id}${page_no}`,
      book_id,
      page_no,
      finished,
      child_id: 'mia',
      read_at: '2024-05-01 20:00:00',
    });
  // 120 of 120 pages is done, 80 of 120 is still reading. `finished` is done at page 3 because its
  // log says so, and a log without a page number is enough for `pageless`.
  await log('through', 120);
  await log('half', 80);
  await log('finished', 3, 1);
  await log('pageless', null);
  // Only the volume has a log, yet the set is expected to be done. Page 7 is the volume's, so the
  // set's `max_page` stays null.
  await log('volume', 7);
  // The declined wish leaves the book `missing` and not wished, but `canAddWish` must still refuse
  // it. The stored reason `rumour` is expected back as null.
  await insert('wishlist', {
    id: 'w',
    book_id: 'asked',
    child_id: 'mia',
    review_status: 'declined',
    review_reason: 'rumour',
  });

  const items = await listBookListItems(list, 'mia');
  expect(items.map((item) => `${item.book_id} ${item.state}`)).toEqual([
    'through done',
    'half reading',
    'finished done',
    'pageless done',
    'set done',
    'have have',
    'asked missing',
    'missing missing',
  ]);
  expect(items[4]).toMatchObject({ has_read: true, max_page: null });
  expect(items[6]).toMatchObject({
    listen_age: { min: 3, max: 5 },
    summary: '小熊。',
    wish_status: 'declined',
    wish_reason: null,
    wished: false,
  });
  expect(items.filter(canAddWish).map((item) => item.book_id)).toEqual(['missing']);
  expect((await listBookListItems(list, 'tom'))[0]).toMatchObject({ state: 'missing' });
  expect(await rowsOf('book_lists')).toMatchObject([{ title: 'Summer', description: null }]);
});

test('a set takes the place and the note of its listed volumes', async () => {
  await insertBooks(
    { id: 'set', kind: 'set' },
    ...['v1', 'v2', 'v5'].map((id) => ({ id, kind: 'volume', parent_id: 'set' })),
    { id: 'bear' },
  );
  const list = await createBookList('Own');
  for (const book of ['set', 'bear', 'v2', 'v5']) await addBookToList(list, book);
  const other = await createBookList('Other');
  await addBookToList(other, 'v2');
  await removeBookFromList(list, 'set');
  await setListItemNote(list, 'v5', ' the funny one ');

  expect(await addSetToList(list, 'set')).toEqual({ added: true, merged: 2 });
  expect(await addSetToList(list, 'set')).toEqual({ added: false, merged: 0 });
  // The items were added at 1000, 2000, 3000 and 4000. The set returns at 3000, the place of v2,
  // and not at its earlier 1000. Its note is the trimmed one of v5, and v2 stays in the other
  // list.
  expect(await rowsOf('book_list_items', 'deleted = 0 AND dirty = 1')).toMatchObject([
    { book_id: 'set', position: 3000, note: 'the funny one' },
    { book_id: 'bear', position: 2000 },
    { book_id: 'v2', list_id: other },
  ]);
  expect([...(await listIdsCoveringVolume('v1'))]).toEqual([list]);
  expect([...(await listIdsContainingAll(['set', 'bear']))]).toEqual([list]);
  // One list has the set and the other has v2, but neither has both.
  expect([...(await listIdsContainingAll(['set', 'v2']))]).toEqual([]);
  expect([...(await listIdsContainingAll([]))]).toEqual([]);
});

test('the service’s lists are not edited here', async () => {
  await insert('book_lists', { id: 'official', kind: 'official', title: 'Award' });
  const own = await createBookList('Own');
  for (const list of ['official', own]) {
    for (const book of ['a', 'b', 'c']) await addBookToList(list, book);
    expect(await addBookToList(list, 'a')).toBe(false);
    await updateBookList(list, { title: 'x'.repeat(120) });
    await setListItemNote(list, 'a', 'mine');
    await reorderListItems(list, ['c', 'a']);
  }
  expect((await getBookList(own))?.title).toHaveLength(100);
  expect(await getBookList('official')).toMatchObject({ title: 'Award' });
  const positions = (await rowsOf('book_list_items')).map((item) => item.position);
  // The first three positions are the official list's, unchanged. In the family's list c moves to
  // 1000 and a to 2000, while b is not named in the new order and keeps its 2000.
  expect(positions).toEqual([1000, 2000, 3000, 2000, 2000, 1000]);
});

test('what is changed in one list changes no other, and all of it is sent', async () => {
  await insert('book_lists', { id: 'official', kind: 'official', title: 'Award' });
  const [summer, winter] = [await createBookList('Summer'), await createBookList('Winter')];
  // Both lists hold the same book ids, so an edit that forgot to check the list would mark
  // Winter's items as well.
  for (const list of [summer, winter]) {
    for (const book of ['a', 'b']) await addBookToList(list, book);
  }
  const db = await getDb();
  for (const table of ['book_lists', 'book_list_items'])
    await db.run(`UPDATE ${table} SET dirty = 0`);
  await removeBookFromList(summer, 'a');
  await setListItemNote(summer, 'b', 'mine');
  await reorderListItems(summer, ['b']);
  for (const list of [winter, 'official']) await deleteBookList(list);
  // Winter is sent without its items, since deleting a list marks only its own row. The official
  // list doesn't appear because its deletion changed nothing.
  expect(await collectDirty()).toEqual({
    book_lists: [expect.objectContaining({ id: winter, deleted: 1 })],
    book_list_items: [
      expect.objectContaining({ list_id: summer, book_id: 'a', deleted: 1 }),
      expect.objectContaining({ list_id: summer, book_id: 'b', note: 'mine', position: 1000 }),
    ],
  });
});
