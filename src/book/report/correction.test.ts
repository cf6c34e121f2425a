/*
 * Runs collectCorrection over a table of cases: a price typed as one space counts as empty and is
 * left to the photos, and a value whose field isn't ticked is dropped.
 */
import { collectCorrection } from './correction';

test.each([
  ['nothing ticked, no photo', [], {}, false, { lacks: null }],
  ['photos alone', [], {}, true, { values: {}, readFields: [], readAll: true }],
  [
    'the first field without a value',
    ['pages', 'author'],
    { pages: '3' },
    false,
    { lacks: 'author' },
  ],
  [
    'values, and the rest from the photos',
    ['title', 'price'],
    { title: ' Moon ', price: ' ', author: 'Not ticked' },
    true,
    { values: { title: 'Moon' }, readFields: ['price'], readAll: false },
  ],
] as const)('a correction of %s', (_, ticked, typed, hasPhotos, correction) => {
  expect(collectCorrection(ticked, typed, hasPhotos)).toEqual(correction);
});
