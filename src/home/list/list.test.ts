/*
 * Follows books from stored rows to the rows on the screen. The helpers build a small shelf and
 * fold it into sets; the tests then pass it through displaying, arranging, searching, filtering
 * and laying out, and mostly compare the ids that come out, joined by spaces. The last test skips
 * the helpers' fold and gives a whole library to the list's hook.
 */
import { renderHook } from '@testing-library/react-native';

import { searchTokens } from '@/lib/search-tokens';
import { SET_NONE } from '@/lib/shelf-fold';
import { type ShelfView } from '@/shelf/view-settings';
import { type FamilySet } from '@/store/family-sets';
import { type ShelfBook } from '@/store/shelf-books';

import { bookRules, countChips, inLanguage, searchShelf } from '../facts/filters';
import { foldShelf, type ShelfContent, type ShelfEntry, viewSetsOf } from '../facts/fold';
import { arrange, displayBooks, spreadSetOf } from './arrange';
import { letterRows, listedVolumes, rowOfLetter, rowOffsets, sameBooksAt, shelfRows } from './rows';
import { useShelfList } from './use-shelf-list';

/**
 * The title defaults to the id, so a test sets a title only where it matters. The fields come last
 * and override the defaults.
 */
const book = (id: string, fields: Partial<ShelfBook> = {}) =>
  ({
    id,
    title: id,
    kind: 'single',
    parent_id: null,
    volume_no: null,
    set_id: null,
    series: null,
    author: null,
    cover_url: null,
    audience: null,
    language: null,
    listen_age: null,
    borrowed: false,
    ai_status: 'done',
    ...fields,
  }) as ShelfBook;

const volume = (id: string, parent_id: string, volume_no: number, fields = {}) =>
  book(id, { kind: 'volume', parent_id, volume_no, ...fields });

/** A shelf, newest first; `sets` are sets of the catalogue that are not on the shelf themselves. */
function shelfOf(
  shelfBooks: ShelfBook[],
  {
    sets = [] as ShelfBook[],
    families = {} as Record<string, string>,
    owned = {},
    loose = {},
  } = {},
) {
  // Gathers the sets that stand on the shelf themselves and those that are known only through
  // their books. The same ids also serve as the split sets below.
  const catalogSets = new Set(
    [...sets, ...shelfBooks].filter((b) => b.kind === 'set').map((b) => b.id),
  );
  const familySets = Object.entries(families).map(
    ([id, title]) => ({ id, title, cover_url: null }) as FamilySet,
  );
  const content: ShelfContent = {
    shelfBooks,
    partialSets: sets,
    familySets,
    foldSets: {
      familySets: new Set(),
      catalogSets,
      splitSets: catalogSets,
      memberOwned: new Map(Object.entries(owned)),
      memberLoose: new Map(Object.entries(loose)),
    },
  };
  return foldShelf(content, 'Untitled set');
}

const COVERS: ShelfView = { order: 'recent', layout: 'grid', sets: 'fold', overrides: {} };
const SPREAD: ShelfView = { ...COVERS, sets: 'spread' };
const LIST: ShelfView = { ...COVERS, layout: 'list' };
const ids = (books: ShelfEntry[]) => books.map(({ id }) => id).join(' ');

const owls = book('owls', { kind: 'set', title: 'Night Owls' });

// The shelf is given newest first, so the set takes the place of o2, its first book there. Opened,
// it lists o1 before o2, by volume number and not by age.
test('a set stands where its newest book does, and opens into its books there', () => {
  const shelf = shelfOf(
    [book('new'), volume('o2', 'owls', 2), book('old'), volume('o1', 'owls', 1)],
    {
      sets: [owls],
    },
  );
  expect(ids(displayBooks(shelf, COVERS))).toBe('new owls old');
  expect(ids(displayBooks(shelf, SPREAD))).toBe('new o1 o2 old');
  // The list layout keeps a set as one entry, whatever the view says about spreading.
  expect(ids(displayBooks(shelf, { ...LIST, sets: 'spread' }))).toBe('new owls old');
  // An override for a single set wins over the view's general setting.
  expect(ids(displayBooks(shelf, { ...COVERS, overrides: { owls: 'spread' } }))).toBe(
    'new o1 o2 old',
  );
  expect(spreadSetOf(shelf.volumesBySet.get('owls')![0], shelf, SPREAD)?.title).toBe('Night Owls');
});

// The volumes b10 and b2 have different parents, but the family has filed both under its own set.
// SET_NONE takes a book out of its parent set without putting it into another.
test('books grouped by the family leave their own set behind', () => {
  const shelf = shelfOf(
    [
      volume('b10', 'owls', 10, { set_id: 'ours', title: 'Vol 10' }),
      book('single'),
      volume('b2', 'other', 2, { set_id: 'ours', title: 'Vol 2' }),
      book('alone', { parent_id: 'owls', set_id: SET_NONE }),
      owls,
    ],
    { families: { ours: '', empty: 'Empty' } },
  );
  // The family's set stands where b10 did. The owls set is on the shelf too, but gets no card, as
  // no book is left to stand under it.
  expect(ids(shelf.topLevelBooks)).toBe('ours single alone');
  expect(shelf.topLevelBooks[0]).toMatchObject({ title: 'Untitled set', card: 'family' });
  // By volume number, 2 comes before 10; as text, or in the shelf's order, it would be the other
  // way round.
  expect(ids(shelf.volumesBySet.get('ours')!)).toBe('b2 b10');
  expect(viewSetsOf(shelf)).toEqual([
    { id: 'ours', title: 'Untitled set', cover_url: null, owned: 2 },
  ]);
  // A book counts for its parent as well as for the family's set: b10 counts for both ours and
  // owls, and the book that stands alone still counts for owls.
  expect(Object.fromEntries(shelf.ownedBySet)).toEqual({ ours: 2, owls: 2, other: 1 });
  // The catalogue's set comes back as soon as one of its books is filed nowhere else.
  const withLoose = shelfOf([owls], { owned: { owls: 2 }, loose: { owls: 1 } });
  expect(ids(withLoose.topLevelBooks)).toBe('owls');
  // Sorted by title, the books of a set keep their order.
  expect(
    ids(arrange(displayBooks(shelf, SPREAD), shelf, { ...SPREAD, order: 'title' }, 0).books),
  ).toBe('alone single b2 b10');
});

// Hiragana and katakana share one order here, so カラス stands between おに and ぐりとぐら.
test('titles in other scripts have their own order, and sets stay together there, too', () => {
  const titles = [
    'しろくまちゃん',
    '곰 사냥을 떠나자',
    'ぐりとぐら',
    'Ёжик',
    'カラス',
    'Жук',
    '강아지똥',
    'おに',
  ];
  const shelf = shelfOf(
    [...titles.map((title) => book(title)), volume('2', 'kuma', 2), volume('1', 'kuma', 1)],
    { sets: [book('kuma', { kind: 'set', title: '「くまくん」' })] },
  );
  // The two volumes are titled just 1 and 2, but are sorted by their set's title. Its opening
  // bracket is passed over, so they stand at く, between カラス and ぐりとぐら.
  const view: ShelfView = { ...SPREAD, order: 'title' };
  expect(
    arrange(displayBooks(shelf, view), shelf, view, 0).books.map(({ title }) => title),
  ).toEqual([
    'Ёжик',
    'Жук',
    '강아지똥',
    '곰 사냥을 떠나자',
    'おに',
    'カラス',
    '1',
    '2',
    'ぐりとぐら',
    'しろくまちゃん',
  ]);
});

// One word can match a book or its set; the view decides which of them is shown as the result.
test('a set is found through its books, and they through it', () => {
  const shelf = shelfOf(
    [
      volume('o1', 'owls', 1, { title: 'Moon Supper' }),
      volume('o2', 'owls', 2, { language: 'ja', isbn: '9780064430173' }),
      book('x', { language: 'bilingual' }),
      book('tea', { set_id: 'ours', author: 'Bo Hartlepin' }),
    ],
    { sets: [owls], families: { ours: 'Ours' } },
  );
  const search = (view: ShelfView, query: string) =>
    ids(searchShelf(displayBooks(shelf, view), searchTokens(query), shelf));
  // The word is only in the title of o1. The list answers with the set that holds it, the spread
  // grid with the book itself.
  expect(search(LIST, 'supper')).toBe('owls');
  expect(search(SPREAD, 'supper')).toBe('o1');
  // The ten-digit ISBN finds the stored one of thirteen digits: both hold 006443017, and differ in
  // the prefix and the check digit. The hyphens don't matter.
  expect(search(LIST, '0-06-443017-0')).toBe('owls');
  // Neither volume has this word in its own title, so both are found through the set's.
  expect(search(SPREAD, 'owls')).toBe('o1 o2');
  expect(search(LIST, 'hartlepin')).toBe('ours');
  // The Japanese volume is enough to make the whole set foreign. A bilingual book doesn't count as
  // foreign but has a choice of its own.
  expect(ids(inLanguage(shelf.topLevelBooks, 'foreign', shelf))).toBe('owls');
  expect(ids(inLanguage(shelf.topLevelBooks, 'bilingual', shelf))).toBe('x');
});

test('the chips judge a set by its books', () => {
  const age = { min: 3, max: 5 };
  const shelf = shelfOf(
    [
      volume('o1', 'owls', 1),
      volume('o2', 'owls', 2, { borrowed: true }),
      book('f1', { set_id: 'ours', listen_age: age }),
      book('adult', { audience: 'adult' }),
      book('lost', { title: '待识别', ai_status: 'none' }),
      book('searching', { title: '待识别', ai_status: 'pending' }),
    ],
    { sets: [owls], families: { ours: 'Ours' } },
  );
  const rules = bookRules(shelf, { readIds: new Set(['o1']), fits: ({ min }) => min === 3 });
  const kept = (filter: keyof typeof rules) => ids(shelf.topLevelBooks.filter(rules[filter]));
  // One book that has been read, o1, is enough to take the whole set out of the unread ones. The
  // book for adults is left out although nobody has read it.
  expect(kept('unread')).toBe('ours lost searching');
  // Here one book is enough to bring its set in: only o2 is borrowed.
  expect(kept('borrowed')).toBe('owls');
  expect(kept('fit')).toBe('ours');
  // Both books have the same placeholder title, but the one whose recognition is still pending
  // doesn't count as unknown yet.
  expect(kept('unknown')).toBe('lost');
  // An open set shows just the volumes that pass the filter. If none passes, it shows them all, so
  // that it never opens onto nothing.
  expect(ids(listedVolumes(shelf, 'owls', rules.unread))).toBe('o2');
  expect(ids(listedVolumes(shelf, 'owls', () => false))).toBe('o1 o2');
});

// 0 and 100 are kept for none and all: 1 of 300 is 0.33 percent and shows as 1, while 299 of 300
// is 99.67 and shows as 99. An empty shelf gives 0 instead of dividing by zero.
test.each([
  [1, 300, 1],
  [299, 300, 99],
  [300, 300, 100],
  [0, 300, 0],
  [0, 0, 0],
])('%i of %i books fit: %i%%', (fitting, all, pct) => {
  // The rule for fitting accepts any age, so the books without one are what lowers the share.
  const books = Array.from({ length: all }, (_, at) =>
    book(`b${at}`, { listen_age: at < fitting ? { min: 3, max: 5 } : null }),
  );
  const rules = bookRules(shelfOf(books), { readIds: new Set(), fits: () => true });
  expect(countChips(books, rules).fitPct).toBe(pct);
});

test('titles stand from A to Z, then the rest; a set’s books follow its namesake', () => {
  const shelf = shelfOf(
    [
      book('9', { title: '9 Lives' }),
      book('longer', { title: 'Night Owls Again' }),
      volume('o2', 'owls', 2),
      volume('o10', 'owls', 10),
      book('same', { title: 'Night Owls' }),
      book('pig', { title: '三只小猪' }),
      book('the', { title: 'The Acorn' }),
    ],
    { sets: [owls] },
  );
  const view: ShelfView = { ...SPREAD, order: 'title' };
  const arranged = arrange(displayBooks(shelf, view), shelf, view, 0);
  // The Acorn stands under A, as its article is passed over. The volumes take the set's title with
  // a padded number behind it, so 0002 comes before 0010, and both before the longer title.
  expect(ids(arranged.books)).toBe('the same o2 o10 longer pig 9');

  // Each heading starts a new row of books, and a row of books is named after its first one. The
  // row g:same is filled by same, o2 and o10, which leaves longer to begin the next.
  const rows = shelfRows({ ...arranged, layout: 'grid', columns: 3, volumesUnder: () => [] });
  expect(rows.map((row) => row.key)).toEqual([
    'h:A',
    'g:the',
    'h:N',
    'g:same',
    'g:longer',
    'h:S',
    'g:pig',
    'h:#',
    'g:9',
  ]);
  // A heading takes 36, and a row of books its cell height of 100 plus 14: 0, 36, 150, 186.
  expect(rowOffsets(rows, 100).slice(0, 4)).toEqual([0, 36, 150, 186]);
  // B has no books, so it leads to the next letter that has some, N in row 2. After T only # is
  // left, in row 7. Without any letters there is no row to go to.
  const present = letterRows(rows);
  expect([
    rowOfLetter(present, 'B'),
    rowOfLetter(present, 'T'),
    rowOfLetter(new Map(), 'A'),
  ]).toEqual([2, 7, null]);
});

test('the same books stay in view when the columns change', () => {
  const books = Array.from({ length: 40 }, (_, at) => book(`b${at}`));
  // With the 14 added to each cell height, rows are 200 high in three columns and 150 in eight. In
  // eight columns b15 is in the second row, which then has to be scrolled half away as well.
  const laidOut = (columns: number, cellHeight: number) => {
    const grid = { layout: 'grid', sections: null, volumesUnder: () => [] } as const;
    const rows = shelfRows({ ...grid, books, columns });
    return { rows, offsets: rowOffsets(rows, cellHeight) };
  };
  const [upright, sideways] = [laidOut(3, 186), laidOut(8, 136)];
  // Half of the sixth row, which begins with b15, is scrolled away.
  expect(sameBooksAt(5.5 * 200, upright, sideways)).toBe(1.5 * 150);
  // An offset beyond the last row belongs to no book and comes back unchanged.
  expect(sameBooksAt(99_999, upright, sideways)).toBe(99_999);
});

test('an open set lists its books under it', () => {
  const shelf = shelfOf([volume('o1', 'owls', 1), book('x')], { sets: [owls] });
  const rows = shelfRows({
    books: shelf.topLevelBooks,
    sections: null,
    layout: 'list',
    columns: 3,
    // A single book has no entry in the map, and so gets no rows under it.
    volumesUnder: ({ id }) => shelf.volumesBySet.get(id) ?? [],
  });
  expect(rows.map((row) => `${row.type} ${row.key}`)).toEqual(['item owls', 'vol v:o1', 'item x']);
});

// The order follows from the book's id and the seed alone, so a render can't reshuffle the shelf;
// a new seed does.
test('the shuffled shelf stands still until it is shuffled again', () => {
  const books = Array.from({ length: 50 }, (_, at) => book(`book-${at}`));
  const shelf = shelfOf(books);
  const view: ShelfView = { ...COVERS, order: 'shuffle' };
  const order = (seed: number) => ids(arrange(books, shelf, view, seed).books);
  expect(order(5)).toBe(order(5));
  expect(order(5)).not.toBe(order(6));
  expect(order(5)).not.toBe(ids(books));
});

test('a search that finds no borrowed book doesn’t say that all are back', () => {
  const library = {
    shelfBooks: [book('a', { borrowed: true }), book('b')],
    partialSets: [],
    familySets: [],
    foldSets: {
      familySets: new Set<string>(),
      catalogSets: new Set<string>(),
      splitSets: new Set<string>(),
      memberOwned: new Map<string, number>(),
      memberLoose: new Map<string, number>(),
    },
    readIds: new Set<string>(),
    currentChild: null,
  };
  // No title matches the query, so there are no rows, yet the count of borrowed books still covers
  // the whole shelf.
  const { result } = renderHook(() => useShelfList(library, 'nothing', false));
  expect([result.current.borrowed, result.current.rows]).toEqual([1, []]);
});
