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
    ['title', 'price', 'pages'],
    { title: ' Moon ', price: ' ', pages: '32页', author: 'Not ticked' },
    true,
    { values: { title: 'Moon', pages: '32' }, readFields: ['price'], readAll: false },
  ],
] as const)('a correction of %s', (_, ticked, typed, hasPhotos, correction) => {
  expect(collectCorrection(ticked, typed, hasPhotos)).toEqual(correction);
});
