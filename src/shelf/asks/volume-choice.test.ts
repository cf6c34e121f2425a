/*
 * Checks which volumes are ticked at first and what a selection amounts to. Sets are written as
 * short strings, which `volumes` turns into the few fields that both functions read.
 */
import { type Book } from '@/store/books';
import { type SetVolumeState } from '@/store/sets';

import { type ChoiceHints, firstChoice, volumeChoice } from './volume-choice';

/** A set as "2:away 3:none". */
const volumes = (text: string): SetVolumeState[] =>
  text.split(' ').map((part) => {
    const [id, state] = part.split(':') as [string, SetVolumeState['state']];
    return { book: { id } as Book, state, away: null, setId: null };
  });

test.each<[string, string, ChoiceHints, string]>([
  ['all of a new set but what was said not to be there', '1:none 2:removed 3:away', {}, '1 3'],
  ['nothing where the family has some', '1:live 2:none', {}, ''],
  ['the volume in question', '1:none 2:none', { focusId: '2' }, '2'],
  [
    'the rest, and the volume in question',
    '1:live 2:none 3:removed 4:away 5:removed',
    { preselectRest: true, focusId: '5' },
    '2 5',
  ],
  ['never what is on the shelf', '1:live', { preselectRest: true, focusId: '1' }, ''],
])('ticked at first: %s', (_, set, hints, ticked) => {
  // A `Set` keeps the order of insertion, so "2 5" also checks that the ids follow the set.
  expect([...firstChoice(volumes(set), hints)].join(' ')).toBe(ticked);
});

// In the second row all volumes are chosen, but the list may lack some, so `whole` stays false. In
// the last, nothing is left to choose, which makes `all` false, too.
test.each([
  ['1:none 2:none', '1 2', true, { live: 0, all: true, whole: true }],
  ['1:none 2:none', '1 2', false, { live: 0, all: true, whole: false }],
  ['1:live 2:none 3:none', '3', true, { live: 1, all: false, whole: false }],
  ['1:live 2:live', '', true, { live: 2, all: false, whole: false }],
])('%s with %s chosen', (set, chosen, isComplete, expected) => {
  const picked = new Set(chosen.split(' '));
  expect(volumeChoice(volumes(set), picked, isComplete)).toMatchObject(expected);
});
