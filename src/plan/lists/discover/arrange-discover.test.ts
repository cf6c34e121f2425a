/*
 * Runs `arrangeDiscover` over four small lists with a table of cases. Each case names the wishes
 * that differ from the defaults, then the tab and the groups of ids that must come out.
 */
import { type ListSummary } from '@/store/book-lists';

import { arrangeDiscover, type Wanted } from './arrange-discover';

const list = (id: string, origin: string | null, months: [number, number], ...tags: string[]) =>
  ({ id, origin, age_min_months: months[0], age_max_months: months[1], tags }) as ListSummary;
/**
 * The list with a null origin is the one expected under `editor`.
 */
const LISTS = [
  list('nobody', null, [0, 36]),
  list('prize', 'award', [48, 96], 'science'),
  list('prize-two', 'award', [72, 96], 'poetry'),
  list('class', 'textbook', [72, 84], 'science'),
];

test.each<[string, Partial<Wanted>, string, Record<string, string[]>]>([
  [
    'everything by its source',
    {},
    'all',
    { textbook: ['class'], award: ['prize', 'prize-two'], editor: ['nobody'] },
  ],
  ['one source', { tab: 'award' }, 'award', { award: ['prize', 'prize-two'] }],
  ['a topic of one source alone', { tab: 'award', tag: 'poetry' }, 'all', { award: ['prize-two'] }],
  [
    'a child for whom the source has none',
    { tab: 'award', months: 20 },
    'all',
    { editor: ['nobody'] },
  ],
  ['nothing', { months: 200 }, 'all', {}],
])('shows %s', (_, wanted, tab, groups) => {
  const shown = arrangeDiscover(LISTS, { months: undefined, tag: null, tab: 'all', ...wanted });
  // As an object, the groups are compared without regard to their order; the order of ids within a
  // group still counts.
  const found = shown.groups.map(({ origin, lists }) => [origin, lists.map(({ id }) => id)]);
  expect([shown.tab, Object.fromEntries(found)]).toEqual([tab, groups]);
  expect(shown.count).toBe(Object.values(groups).flat().length);
});
