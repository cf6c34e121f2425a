/*
 * These tests run the shelf queries against the local database. Rows are mostly inserted directly,
 * past the store functions, so that damaged, contradictory or departed books can be set up, and
 * are then read back through the store. What is expected therefore rests on the SQL and on the
 * conversion of its rows together. The store stamps rows with the current time, so a test about
 * order has to set the clock before each call that shelves a book.
 */
import { getBook, getBookTitles } from './books';
import { setFamilyFact } from './book-facts';
import { resetLocalData } from './db';
import { getKnownBeforeIds, getReadBookIds, listReadBefore } from './read-books';
import { countShelfBooks, ensureOnShelf, shelfStateFor } from './shelf';
import { listShelfBooks, shelfLanguageCounts } from './shelf-books';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';
import { setClock } from '../../tests/support/clock';

// Ids such as `bear` and `a` come back in several tests, so rows left from one would clash with
// the next or be counted in it.
beforeEach(() => resetLocalData());
afterEach(() => jest.useRealTimers());

/**
 * Joined in the order of the list, so one comparison checks both which books are there and how
 * they are sorted.
 */
const shelf = async () => (await listShelfBooks()).map((book) => book.id).join(' ');

test('a book that comes back takes its old place', async () => {
  setClock('2024-05-01 10:00');
  await insertBooks({ id: 'undated', shelved: true }, { id: 'older' }, { id: 'newer' });
  await ensureOnShelf('older');
  setClock('2024-05-02 10:00');
  await ensureOnShelf('newer');
  expect(await shelf()).toBe('newer older undated');

  const left = { deleted: 1, away_reason: 'given', away_at: '2024-05-03 10:00:00' };
  await insertBooks({ id: 'back' });
  // This moment lies between those of `older` and `newer`. The clock still stands at that of
  // `newer`: if coming back renewed `created_at`, the two would tie, and the higher rowid would
  // put `back` first.
  await insert('family_books', {
    id: 'b',
    book_id: 'back',
    created_at: '2024-05-01 20:00:00',
    ...left,
  });
  // The insert meets the existing `book_id` and becomes an update. The new id is dropped, which is
  // why the row is still found as `b` below.
  await ensureOnShelf('back');
  expect(await shelf()).toBe('newer back older undated');
  expect(await rowsOf('family_books', `id = 'b'`)).toMatchObject([
    { deleted: 0, away_reason: null, away_at: null, dirty: 1 },
  ]);
});

test('what the family says of its copy goes before the catalogue', async () => {
  await insertBooks({
    id: 'bear',
    cover_url: '/cat.jpg',
    text_form: 'printed',
    insight: { language_of_text: 'en' },
  });
  await insert('family_books', { id: 's', book_id: 'bear', cover_url: '/ours.jpg' });
  const fact = { book_id: 'bear', field: 'text_form' };
  // Two facts contradict each other for one field. The value with rev 7 is expected, not that of
  // the row inserted last.
  await insert(
    'family_book_facts',
    { id: '1', ...fact, value: 'wordless', rev: 7 },
    { id: '2', ...fact, value: 'printed', rev: 4 },
  );
  expect(await getBook('bear')).toMatchObject({
    family_text_form: 'wordless',
    text_form: 'printed',
    cover_url: '/ours.jpg',
  });
  // The insight says `en`, but the family's `wordless` decides under which language the book
  // counts.
  expect(await shelfLanguageCounts()).toEqual(new Map([['wordless', 1]]));

  await setFamilyFact('bear', 'text_form', 'added_text');
  // Of the two facts only one may be left undeleted, as the array must match in length too.
  expect(await rowsOf('family_book_facts', 'deleted = 0')).toMatchObject([
    { value: 'added_text', dirty: 1 },
  ]);
  await setFamilyFact('bear', 'text_form', null);
  await setFamilyFact('bear', 'language_of_text', 'ja');
  expect(await listShelfBooks()).toMatchObject([
    { id: 'bear', family_text_form: null, language: 'ja', has_family_cover: true },
  ]);
});

// Each bound falls back by itself: in the first case `min` comes from `min_age` and `max` from
// `listen_age`. A reversed or half-open range gives null.
test.each([
  [
    { min_age: 3, listen_age: { max: 6 } },
    { min: 3, max: 6 },
  ],
  [{ min_age: 6, max_age: 3 }, null],
  [{ min_age: 3 }, null],
  ['{"min_age": 3,', null],
])('the age to listen at, of %j', async (insight, age) => {
  await insertBooks({ id: 'bear', insight, shelved: true });
  const [book] = await listShelfBooks();
  // With several paths `json_extract` returns an array even where values are missing, so an
  // insight without a usable age still counts as one. Only the broken JSON gives NULL.
  expect(book).toMatchObject({ listen_age: age, has_insight: typeof insight !== 'string' });
});

test('damaged and unsuitable books can still be shown', async () => {
  const odd = {
    ai_status: 'failed',
    kind: '',
    pages: 0,
    text_form: 'x',
    buy_links: '7',
    insight: '{',
  };
  await insertBooks(
    { id: 'odd', ...odd },
    { id: 'dark', title: 'Dark', audience: 'restricted', shelved: true },
  );
  expect(await getBook('odd')).toMatchObject({
    ai_status: 'none',
    kind: 'single',
    pages: null,
    text_form: null,
    buy_links: null,
    insight: null,
  });
  // `odd` has no shelf row, so only `dark` is listed. The shelf hides its title, while
  // `getBookTitles` still gives the real one.
  expect(await listShelfBooks()).toMatchObject([{ title: '不合适的内容' }]);
  expect(await getBookTitles(['dark'])).toEqual(new Map([['dark', 'Dark']]));
});

test('a set counts through its volumes and names them', async () => {
  await insertBooks(
    { id: 'set', title: 'Bears', kind: 'set', shelved: true },
    { id: 'v1', title: 'One', kind: 'volume', parent_id: 'set', shelved: true },
    { id: 'v2', title: '待识别', kind: 'volume', parent_id: 'set', shelved: true },
  );
  expect(await countShelfBooks()).toBe(2);
  // `v2`, titled 待识别, and the unknown id `none` get no entry at all, so a caller has to expect
  // gaps in the map.
  expect(await getBookTitles(['v1', 'v2', 'set', 'none'])).toEqual(
    new Map([
      ['v1', 'Bears·One'],
      ['set', 'Bears'],
    ]),
  );
});

test('a returned book tells who lent it', async () => {
  await insert(
    'book_locations',
    { id: 'lib', name: 'Library', kind: 'lender' },
    { id: 'home', name: 'Hall' },
  );
  // Neither book has a row in `books`: the left joins must still give their state. `c` has no
  // shelf row and is left out.
  await insert(
    'family_books',
    { id: '1', book_id: 'a', location_id: 'lib', deleted: 1, away_reason: 'returned' },
    { id: '2', book_id: 'b', location_id: 'home' },
  );
  expect(await shelfStateFor(['a', 'b', 'c'])).toEqual(
    new Map([
      ['a', { onShelf: false, lender: 'Library' }],
      ['b', { onShelf: true, lender: null }],
    ]),
  );
});

test('books read before are listed until they are read again', async () => {
  await insertBooks(
    { id: 'b', title: 'Bear' },
    { id: 'a', title: 'Ant' },
    { id: 'c', title: 'Cat' },
  );
  const fact = (id: string, book_id: string, value: string) => ({
    id,
    book_id,
    value,
    field: 'read_before',
  });
  await insert(
    'family_book_facts',
    fact('1', 'b', 'x'),
    fact('2', 'a', 'z'),
    fact('3', 'a', 'y'),
    fact('4', 'c', 'x'),
  );
  await insert('reading_logs', { id: 'l', book_id: 'c', child_id: 'mia', read_at: '2024-05-01' });
  // `a` has two facts but is listed once, and the log of `c` takes it off the list.
  expect(await listReadBefore()).toMatchObject([{ id: 'a', source: 'y' }, { id: 'b' }]);
  expect(await getReadBookIds(null)).toEqual(new Set(['c']));
  expect(await getReadBookIds('tom')).toEqual(new Set());

  // An only child has read them all. Of siblings, nobody knows who has.
  await insert('children', { id: 'mia', name: 'Mia' });
  // `c` belongs here although it has been read since, unlike in `listReadBefore`.
  expect(await getKnownBeforeIds()).toEqual(new Set(['a', 'b', 'c']));
  await insert('children', { id: 'tom', name: 'Tom' });
  expect(await getKnownBeforeIds()).toEqual(new Set());
});
