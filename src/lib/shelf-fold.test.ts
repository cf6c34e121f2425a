/*
 * Checks which card a book is shown under and how the books are ordered. `foldOf` decides from the
 * book's own fields and the three sets of ids below, while `compareMembers` falls back to
 * `naturalCompare` when volume numbers cannot decide.
 */
import { compareMembers, foldOf, naturalCompare, SET_NONE } from './shelf-fold';

/**
 * 'split' is in two sets because a split set is still a catalogue set. 'gone' is in none, so a
 * book filed there falls back to its `parent_id`.
 */
const sets = {
  familySets: new Set(['box']),
  catalogSets: new Set(['split', 'whole', 'other']),
  splitSets: new Set(['split']),
};

test.each([
  ['a volume follows its set', { parent_id: 'split' }, 'catalog split'],
  ['unless the family keeps it alone', { parent_id: 'split', set_id: SET_NONE }, 'self'],
  ['or has it in a box', { parent_id: 'split', set_id: 'box' }, 'family box'],
  ['or in another set', { parent_id: 'split', set_id: 'other' }, 'catalog other'],
  ['a box that is gone does not hold it', { parent_id: 'split', set_id: 'gone' }, 'catalog split'],
  ['nor a book alone', { set_id: 'gone' }, 'self'],
  ['a set with known parts has its own card', { id: 'split', kind: 'set', set_id: 'box' }, 'self'],
  ['one without goes into a box', { id: 'whole', kind: 'set', set_id: 'box' }, 'family box'],
  ['but into no other set', { id: 'whole', kind: 'set', set_id: 'other' }, 'self'],
])('%s', (_, book, card) => {
  const fold = foldOf({ id: 'b', kind: 'volume', set_id: null, parent_id: null, ...book }, sets);
  // Joins `to` and `id` in the order in which `ownerOf` writes them, so swapping those properties
  // would fail each row that names a set.
  expect(Object.values(fold).join(' ')).toBe(card);
});

test.each([
  ['Vol 2', 'Vol 10', -1],
  ['VOL 2', 'vol 2', 0],
  ['007', '7', 0],
  ['１２', '12', 0],
  ['p1', 'p1q', -1],
  ['Book', 'Book 1', -1],
  ['b', '2', 1],
])('%s and %s', (a, b, order) => {
  expect(Math.sign(naturalCompare(a, b))).toBe(order);
  // Adding 0 turns the -0 of an equal pair into 0, which `toBe` tells apart.
  expect(Math.sign(naturalCompare(b, a))).toBe(-order + 0);
});

test('volumes of one set go by number, whatever they are called', () => {
  const volume = (volume_no: number | null, title: string) => ({
    parent_id: 's',
    volume_no,
    title,
  });
  expect(compareMembers(volume(1, 'Z'), volume(2, 'A'))).toBeLessThan(0);
  expect(compareMembers(volume(null, 'Z'), volume(2, 'A'))).toBeGreaterThan(0);
});
