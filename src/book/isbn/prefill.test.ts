/*
 * Checks how an answer of the service becomes form values: the rows for a set's other books, the
 * set's title, the ownership and the volume that an ISBN belongs to.
 */
import { filledRows, titleRow } from '../titles/title-list';
import { addFromBox, haveOf, prefillSetRows, prefillVolume, setTitleIn } from './prefill';

const titles = (rows: { title: string }[]) => rows.map(({ title }) => title);
/**
 * One empty row, so that no typed title holds back the prefill.
 */
const blank = () => [titleRow()];

// The count includes this book: 5 leaves four rows, 1 is raised to one row, and 30 would leave 29
// but is cut to twelve. ' …' has no letters left after folding and counts as blank.
test.each([
  ['as many as there should be', { suggest_count: 5 }, ['', '', '', '']],
  ['at least one', { suggest_count: 1 }, ['']],
  ['never more than twelve', { suggest_count: 30 }, Array(12).fill('')],
  [
    'each title once',
    { suggest_volumes: ['The Fox', 'the fox!', ' …', 'Owl'] },
    ['The Fox', 'Owl'],
  ],
  [
    'what was asked before, without this book',
    { case: { status: 'open', volumes: ['Me', 'A'], self_no: 1 }, suggest_volumes: ['a', 'B'] },
    ['A', 'B'],
  ],
])('the other books of a set: %s', (_, answer, expected) =>
  expect(titles(prefillSetRows(blank(), answer))).toEqual(expected),
);

test('what was typed while the service looked stays', () => {
  const typed = [titleRow('Mine')];
  // `toBe` asks for the very same array, not an equal one. The box titles below are added to typed
  // ones instead, without the empty row and the repeated 'mine'.
  expect(prefillSetRows(typed, { suggest_volumes: ['Theirs'] })).toBe(typed);
  expect(titles(addFromBox([...typed, titleRow()], ['mine', 'Owl']))).toEqual(['Mine', 'Owl']);
  expect(titles(filledRows(prefillVolume({ suggest_count: 3 }).rows(typed)))).toEqual(['Mine']);
});

test('an open case speaks first, a closed one not at all', () => {
  const asked = { set_title: 'Box', have_all: false, volumes: [], self_no: 1 };
  const open = { case: { ...asked, status: 'open' }, suggest_title: 'Other' };
  const closed = { ...open, case: { ...asked, status: 'rejected' } };
  expect([setTitleIn(open), haveOf(open)]).toEqual(['Box', 'this']);
  expect([setTitleIn(closed), haveOf(closed)]).toEqual(['Other', null]);
});

/**
 * The last title is the longest, but its ISBN rules it out before titles are compared.
 */
const volumes = [
  { id: 'fox', title: 'The Fox', has_isbn: false },
  { id: 'returns', title: 'The Fox Returns', has_isbn: false },
  { id: 'taken', title: 'The Fox Returns Home', has_isbn: true },
];

// Folded, 'The Fox Returns' contains both free titles, and 13 letters beat 6.
test.each([
  ['the whole title before a part of it', 'The Fox Returns', 'returns', ''],
  ['a part, when nothing fits better', 'The Fox: a story', 'fox', ''],
  ['a book that is not listed', 'Owl', 'other', 'Owl'],
  ['nothing is known', null, null, ''],
])('the volume of an ISBN: %s', (_, suggest_volume, pick, name) =>
  expect(prefillVolume({ volumes, suggest_volume })).toMatchObject({ pick, name }),
);
