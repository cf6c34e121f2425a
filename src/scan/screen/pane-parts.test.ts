/*
 * Pins down which parts paneParts shows in a pane of a given height. Each case changes a common
 * stocking state and lists pairs of a height and the names of the parts expected, joined in the
 * order in which paneParts returns them.
 */
import { type SetOfferRow } from '../sets/set-offer-card';
import { newState, type VisitState } from '../visit/state';
import { paneParts } from './pane-parts';

const access = { canLog: true, inventory: true, isChild: false };
/**
 * Inventory is the mode in which every part can appear, the place and the offer included.
 */
const stocking = newState({
  mode: 'inventory',
  access,
  capture: 'barcode',
  children: [],
  childId: null,
  placeholder: null,
  coverIsbn: null,
  addTo: null,
});
const last = { title: 'Moss', sub: 'Added', bookId: 'moss' };
const action = { label: 'Shoot cover', onPress: () => {} };
/**
 * Just the number of rows counts towards the height, so an empty one will do.
 */
const row = {} as SetOfferRow;
/**
 * The offered book is not the last one, so the result line shows beside the offer unless a case
 * makes the ids equal.
 */
const offer = { rows: [row], volumeId: 'soup', volumeTitle: 'Soup', alone: true, place: null };

// The pane of phones 667 to 844 pixels high, and of a smaller one on which everything can be scrolled to.
test.each<[string, Partial<VisitState>, [number, string][]]>([
  ['a place and settled covers', { last, doneCount: 1 }, [[219, 'modes result strip entry place']]],
  [
    'an unknown book, whose cover the banner asks for',
    { last, doneCount: 1, banner: { text: '', action } },
    [
      [333, 'modes result strip'],
      [354, 'modes result strip'],
    ],
  ],
  ['news', { last, doneCount: 1, banner: { text: '' } }, [[333, 'modes result strip entry']]],
  [
    'a set, and a newer book',
    { last, offer },
    [
      [333, 'modes result'],
      [406, 'modes result entry'],
    ],
  ],
  [
    'a set that tells of the last book itself',
    { last, offer: { ...offer, volumeId: 'moss' } },
    [
      [333, 'modes entry'],
      [416, 'modes entry place'],
    ],
  ],
  ['a set, and an unknown book', { offer, banner: { text: '', action } }, [[333, '']]],
])('under the camera there is room for %s', (_, change, panes) => {
  // For the news at 333, 331 is left at first and 257 after the banner. Modes, result, strip and
  // entry bring it to 205, 155, 77 and 17, and the place, which needs 86, is left out.
  for (const [room, expected] of panes) {
    const parts = Object.entries(paneParts({ ...stocking, ...change }, room));
    expect(parts.flatMap(([name, shows]) => (shows ? name : [])).join(' ')).toBe(expected);
  }
});
