/*
 * Checks which rows seriesRows gives beside book 4, and in what order, both cut short and
 * expanded.
 */
import { type SeriesCard } from '../page/remote-facts';
import { seriesRows } from './series-rows';

const book = (pos: number) => ({ id: `b${pos}`, title: `Book ${pos}`, pos }) as never;
/**
 * Number 6 is absent, so that a case can name it as a gap.
 */
const series = (change: Partial<SeriesCard>): SeriesCard => ({
  name: 'Series',
  books: [1, 2, 3, 4, 5, 7, 8].map(book),
  position: 4,
  missing: [],
  truncated: false,
  ...change,
});
const shown = (card: SeriesCard, expanded: boolean) => {
  const { rows, hasMore } = seriesRows(card, 'b4', expanded);
  return [rows.map((row) => (row.kind === 'gap' ? `gap ${row.pos}` : row.pos)).join(), hasMore];
};

// Without book 4 six are left, one more than fits: the later ones lead and book 3 is cut off.
test.each([
  ['what follows comes first', series({}), false, '5,7,8,1,2', true],
  ['a few books stay in order', series({ books: [1, 4, 5].map(book) }), false, '1,5', false],
  [
    'all of it has its gaps in place',
    series({ missing: [{ pos: 6, title: 'Six' }] }),
    true,
    '1,2,3,5,gap 6,7,8',
    false,
  ],
])('%s', (_, card, expanded, rows, hasMore) => {
  expect(shown(card, expanded)).toEqual([rows, hasMore]);
});
