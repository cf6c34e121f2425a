/*
 * Compares whole lists of picker rows by turning each row into a short string, so one `toEqual`
 * checks order, headings and counts together. `book`, `books` and `groups` build the input,
 * `browse` sends it through `browseRows`, and `shape` shortens the result. The wording for a
 * single volume is checked apart from the rows, straight through `pickMeta`.
 */
import { type PickableBook, type PickableGroups } from '@/store/book-picker';
import { strings } from '@/strings';

import { browseRows, pickMeta, searchRows } from './picker-rows';

const { bookLists: t } = strings('en');
const book = (id: string, more: Partial<PickableBook> = {}) =>
  ({ id, title: id, author: null, kind: 'single', on_shelf: true, ...more }) as PickableBook;
/**
 * The prefix goes into the ids, so `books(2, 's')` gives `s0` and `s1`. Groups with different
 * prefixes never share a row key.
 */
const books = (count: number, of: string) =>
  Array.from({ length: count }, (_, no) => book(`${of}${no}`));
/**
 * A total of 20 is more than the cases put in, so a `more` row appears unless a case sets its own
 * total: two related books leave 18.
 */
const groups = (found: Partial<PickableGroups>): PickableGroups => ({
  related: [],
  wished: [],
  shelved: [],
  read: [],
  total: 20,
  ...found,
});
const shape = (rows: ReturnType<typeof browseRows>) =>
  rows.map((row) => {
    // A heading without a count prints `…`, which tells "still looking" from a known number.
    if (row.type === 'head') return `${row.key} ${row.count ?? '…'} ${row.link ?? ''}`.trim();
    return row.type === 'more' ? row.text : row.type;
  });
const browse = (found: PickableGroups | undefined, relating = false, expanded = false) =>
  shape(browseRows({ groups: found, relating, listTitle: 'Moon', expanded }, t));

test.each([
  ['nothing is known yet', browse(undefined), ['skelHead', ...Array(6).fill('skeleton')]],
  ['there are no books', browse(groups({ total: 0 })), ['empty']],
  [
    'the service takes its time',
    browse(groups({ shelved: books(2, 's') }), true),
    ['related …', 'skeleton', 'skeleton', 'skeleton', '20 more — search by title or author'],
  ],
  [
    'it has found some: they stand alone',
    browse(groups({ related: books(2, 'r'), shelved: books(2, 's') })),
    ['related 2', 'book', 'book', '18 more — search by title or author'],
  ],
  [
    'six wishes stand side by side',
    browse(groups({ wished: books(6, 'w'), read: books(1, 'r'), total: 7 })),
    ['wished 6', 'strip', 'read 1', 'book'],
  ],
  [
    'seven can be seen as rows',
    browse(groups({ wished: books(7, 'w'), total: 7 }), false, true),
    ['wished 7 Less', ...Array(7).fill('book')],
  ],
])('browsing when %s', (_, rows, expected) => {
  expect(rows).toEqual(expected);
});

// Undefined means the search is still running and gives one summary placeholder and four books,
// hence 5. An empty array is a finished search without results.
test('a search says where its books are', () => {
  expect(shape(searchRows('x', undefined, t))).toHaveLength(5);
  expect(shape(searchRows('x', [], t))).toEqual(['nomatch']);
  const [summary] = searchRows('x', [book('a'), book('b', { on_shelf: false })], t);
  expect(summary).toMatchObject({ count: 2, tail: '· shelf 1 · wishlist 1' });
});

test.each([
  ['with its set on the list', ['box'], t.coveredBySet],
  ['on the list by itself', ['one'], t.volAddedSetLeft(5)],
  ['on no list', [], t.setOf('The Box', 6)],
])('a volume %s', (_, inList, line) => {
  // The set's id is `box` and the volume's own is `one`. With six volumes in the set and this one
  // added, five are left.
  const volume = { kind: 'volume', parent_id: 'box', set_title: 'The Box', set_count: 6 };
  expect(pickMeta(book('one', volume), new Set(inList), t)).toBe(line);
});
