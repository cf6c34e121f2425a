/*
 * Checks how a followed list turns into a lane, which book it gives to a week and which list comes
 * after it. These tests work on plain objects from the small builders below; the last one fills
 * database tables and loads the lanes from there.
 */
import { type ListSummary } from '@/store/book-lists';
import { type ListItem } from '@/store/list-items';
import { addPlanPick } from '@/store/plan-picks';

import { insert, insertBooks } from '../../../tests/support/rows';
import { laneOf, nextOfficialList, weeklyNext } from './list-lane';
import { loadSchoolLanes, shownLanes } from './school-lanes';

/**
 * By default a book that is at home, unread and not wished for. The cast allows fields that these
 * tests don't need to be left out.
 */
const item = (book_id: string, change: Partial<ListItem> = {}) =>
  ({
    book_id,
    title: book_id,
    state: 'have',
    on_shelf: true,
    has_read: false,
    last_read: null,
    wished: false,
    wish_status: null,
    ...change,
  }) as ListItem;
/**
 * A null date stands for a book that was read on an unknown day.
 */
const done = (id: string, last_read: string | null) =>
  item(id, { state: 'done', has_read: true, last_read });
const list = (id: string, change: Partial<ListSummary> = {}) =>
  ({ id, kind: 'official', origin: 'moe', age_min_months: 36, ...change }) as ListSummary;

test('a lane counts places in the whole list, and is complete with its last book', () => {
  // Place 3 is the first unread book at home. Places 2 and 4 are missing, but 2 is wished for
  // already, which leaves one; 1 and 3 are on the shelf.
  const open = laneOf(list('a'), [
    done('1', '2026-03-01 10:00:00'),
    item('2', { state: 'missing', on_shelf: false, wished: true }),
    item('3'),
    item('4', { state: 'missing', on_shelf: false }),
  ]);
  expect(open).toMatchObject({
    next: { n: 3 },
    firstMissing: { n: 2 },
    missingUnwished: 1,
    onShelf: 2,
    complete: false,
    completedAt: null,
  });
  // The null date sorts first as an empty text, so the list was completed on the date of book 1.
  const read = laneOf(list('b'), [done('1', '2026-03-05 10:00:00'), done('2', null)]);
  expect(read).toMatchObject({ complete: true, completedAt: '2026-03-05 10:00:00', next: null });
  expect(laneOf(list('c'), [])).toMatchObject({ complete: false, completedAt: null });

  // Two of the five lanes are complete and only one of them is kept. That leaves four: three rows
  // and one more, or all four at once.
  const lanes = [read, open, { ...read }, open, open];
  expect(shownLanes(lanes, false)).toEqual({ rows: [read, open, open], more: 1 });
  expect(shownLanes(lanes, true).rows).toHaveLength(4);
});

// In the third case both times are cut to 2026-01-01. The days are equal, so the earlier place in
// the list wins, although b was read an hour before a.
test.each([
  ['the first unread one', [done('a', '2026-01-01'), item('b'), item('c')], ['b'], 'c'],
  ['else the one read longest ago', [done('a', '2026-02-01'), done('b', '2026-01-01')], [], 'b'],
  [
    'the first of those read on one evening',
    [done('a', '2026-01-01 20:00:00'), done('b', '2026-01-01 19:00:00')],
    [],
    'a',
  ],
  ['never one that is not at home', [item('a', { on_shelf: false })], [], undefined],
])('a list’s book for the week: %s', (_, items, planned, next) =>
  expect(weeklyNext(items, new Set(planned))?.book_id).toBe(next),
);

test('after a list comes the one of its origin for the next age', () => {
  const first = list('a');
  // From 36 months, the lists for 48 and 60 qualify and the nearer one wins, whatever their order
  // here. An equal age or another origin doesn't count.
  const lists = [
    list('later', { age_min_months: 60 }),
    first,
    list('same', { age_min_months: 36 }),
    list('other', { age_min_months: 40, origin: 'award' }),
    list('next', { age_min_months: 48 }),
  ];
  expect(nextOfficialList(first, lists)?.id).toBe('next');
  expect(nextOfficialList(lists[0]!, lists)).toBeNull();
  expect(nextOfficialList(list('own', { kind: 'family', origin: null }), lists)).toBeNull();
});

test('a child that reads alone gets a picked or listed set volume by volume', async () => {
  const volume = (volume_no: number, shelved = true) => ({
    id: `v${volume_no}`,
    kind: 'volume',
    parent_id: 'set',
    volume_no,
    shelved,
  });
  // Volume 3 goes in before 2, so the order must come from `volume_no`. Volume 1 isn't on the
  // shelf, which makes v2 the first to read.
  await insertBooks(
    { id: 'set', kind: 'set', shelved: true },
    ...[volume(3), volume(2), volume(1, false)],
  );
  // The same set is reached in two ways, as an item of a followed list and as a pick.
  await insert('book_lists', { id: 'list', kind: 'family', title: 'Sets' });
  await insert('book_list_items', { id: 'item', list_id: 'list', book_id: 'set' });
  await insert('list_follows', { id: 'follow', list_id: 'list', child_id: 'mia' });
  await addPlanPick('set', 'mia');
  const { pin, nextBooks } = await loadSchoolLanes('mia');
  expect([pin?.book.id, nextBooks.get('set')?.id]).toEqual(['v2', 'v2']);

  const read = (book_id: string, day: string) =>
    insert('reading_logs', { id: book_id, book_id, child_id: 'mia', read_at: `${day} 20:00:00` });
  const picked = async () => (await loadSchoolLanes('mia')).pin?.book.id;
  await read('v2', '2026-03-02');
  expect(await picked()).toBe('v3');
  // Now both volumes at home are read, and v3 has the older date, so it comes round again.
  await read('v3', '2026-03-01');
  expect(await picked()).toBe('v3');
});
