/*
 * Runs the set functions against rows in the local database and checks the rows and notices they
 * leave behind. Each test starts from the same two sets, `owls` and the nameless `cats`, which are
 * filled anew beforehand. Questions to the user are answered by `mockAnswer`, so a test sets it
 * before it calls code that asks.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { type FamilySetRow } from '@/store/family-sets';
import { resetLocalData } from '@/store/db';
import { setCurrentUiLang } from '@/strings';

import { insert, insertBooks, rowsOf } from '../../tests/support/rows';
import { told } from '../../tests/support/told';
import { loadCandidates } from './candidates';
import { addToSet, takeOut } from './change-set';
import { commonAuthor, coverBookOf, loadFamilySet } from './load-set';
import { moveSet } from './move-set';
import { useSetEdit } from './use-set-edit';

jest.mock('expo-router', () => ({ useFocusEffect: () => {} }));

// Jest lifts this call above the imports and lets the factory refer to an outer variable only if
// its name begins with `mock`. The variable is read when `ask` is called, by which time it has
// been initialised.
jest.mock('@/platform/dialog', () => ({ ask: async () => mockAnswer }));
let mockAnswer = '';

const owls = { id: 'owls', title: 'Owls' };

/** The set in which each book is filed, by the book's id. */
const filed = async () =>
  Object.fromEntries((await rowsOf('family_books')).map((row) => [row.book_id, row.set_id]));
const liveSets = async () => (await rowsOf('family_sets', 'deleted = 0')).map(({ id }) => id);

// `o10` is filed before `o2`, so the order of insertion can't pass for the order of the set. The
// spaces in ' Ann ' check that authors are compared trimmed.
beforeEach(async () => {
  setCurrentUiLang('en');
  await resetLocalData();
  await insert('family_sets', { id: 'owls', title: 'Owls' }, { id: 'cats', title: '' });
  await insertBooks(
    { id: 'box', title: 'Box', kind: 'set', shelved: true },
    { id: 'vol', title: 'Vol', kind: 'volume', parent_id: 'box', shelved: true },
    { id: 'alone', author: ' Ann ', shelved: true },
  );
  // Comes with no place and not away; `more` is spread last, so it can add to these fields or
  // replace them.
  const row = (book: string, set: string, more = {}) => ({
    id: `shelf-${book}`,
    book_id: book,
    set_id: set,
    ...more,
  });
  // A book that is away keeps its row and its `set_id`, which is why it still counts as part of
  // the set.
  const away = { deleted: 1, away_reason: 'lost' };
  await insertBooks(...['o2', 'o10', 'o-lost', 'cat'].map((id) => ({ id, author: 'Ann' })));
  await insert('book_locations', { id: 'room', name: 'Room' }, { id: 'bed', name: '' });
  await insert('family_books', row('o10', 'owls', { location_id: 'bed' }));
  await insert('family_books', row('o2', 'owls', { location_id: 'room' }));
  await insert('family_books', row('o-lost', 'owls', away), row('cat', 'cats'));
});

// Plain string order would put `o10` before `o2`; the set has to count 2 before 10. The lost book
// is among the entries but not among the two members.
test('a set shows its books in order, with those that are away', async () => {
  const { facts } = await loadFamilySet('owls');
  const { entries, members, groups } = facts!;
  expect(entries.map(({ book, away }) => [book.id, away])).toEqual([
    ['o2', null],
    ['o10', null],
    ['o-lost', 'lost'],
  ]);
  expect([coverBookOf(facts!)?.id, commonAuthor(entries)]).toEqual(['o2', 'Ann']);
  expect([members.length, groups.length]).toEqual([2, 2]);
  // Each of two places holds one book. One of them counts as the set's own place.
  expect(facts!.places.size).toBe(1);
});

// `old` has a deleted row that points to `box`, while `never` has no row at all. Both give no
// facts, and only the first gives an id to go on to.
test('a set that is gone may live on in the catalogue', async () => {
  await insert('family_sets', { id: 'old', title: '', deleted: 1, merged_into: 'box' });
  expect(await loadFamilySet('old')).toEqual({ facts: null, mergedInto: 'box' });
  expect(await loadFamilySet('never')).toEqual({ facts: null, mergedInto: null });
});

test('books leave a set, which lives on as long as one is left, even away', async () => {
  // The other parent has moved the book `cat` to another set meanwhile.
  expect(await takeOut(owls, ['o2', 'o10', 'cat'])).toBe(false);
  // `cat` was in the list but is filed in `cats`, so it stays there. The lost book alone keeps
  // `owls` going until the next call takes it out.
  expect(await filed()).toMatchObject({ o2: null, o10: null, 'o-lost': 'owls', cat: 'cats' });
  expect(await takeOut(owls, ['o-lost'])).toBe(true);
  expect(await liveSets()).toEqual(['cats']);
  expect((await told()).map(([title, , route]) => [title, route])).toEqual([
    ['3 books taken out of “Owls”', '/family-set/owls'],
    ['“Owls” split up', '/(tabs)'],
  ]);
});

test('other books can join: those by the same author first, out of sets that they may end', async () => {
  const options = { memberIds: ['o2', 'o10', 'o-lost'], authors: new Set(['Ann']), untitled: '?' };
  const found = await loadCandidates(options);
  expect(found.map(({ book, inSet }) => [book.id, inSet])).toEqual([
    ['cat', '?'],
    ['alone', null],
    ['vol', 'Box'],
  ]);
  await addToSet(
    owls,
    found.map(({ book }) => book),
  );
  // `cats` has lost its only book and ends with that. The volume joins by itself: `box`, its
  // parent, is filed in no set.
  expect(await filed()).toMatchObject({ cat: 'owls', alone: 'owls', vol: 'owls', box: null });
  expect(await liveSets()).toEqual(['owls']);
});

// The places are listed for `o10`, then `o2`, which start in `bed` and `room`. With “keep”, `o10`
// moves to the hall and `o2` stays where it stands.
test.each([
  ['cancel', ['bed', 'room']],
  ['keep', ['hall', 'room']],
  ['all', ['hall', 'hall']],
])('asked about books that stand elsewhere, “%s” is done', async (answer, places) => {
  await insert('book_locations', { id: 'hall', name: 'Hall' });
  mockAnswer = answer;
  await moveSet(owls, 'hall');
  expect(
    (await rowsOf('family_books', `set_id = 'owls' AND deleted = 0`)).map(
      ({ location_id }) => location_id,
    ),
  ).toEqual(places);
});

// `dissolve` goes on after `act` has returned, since it waits for the answer and the database. The
// check is therefore repeated until the set is gone.
test('a set is split up after a yes', async () => {
  const set = { ...owls } as FamilySetRow;
  const { result } = renderHook(() => useSetEdit({ set, title: 'Owls', onEnd: () => {} }));
  mockAnswer = 'yes';
  act(() => result.current.dissolve());
  await waitFor(async () => expect(await liveSets()).toEqual(['cats']));
});
