/*
 * Checks whose answers the split is taken from: one year of age, all children, or nobody. Each
 * case compares only the label.
 */
import { type CommunityStats } from '@/api/books';
import { strings } from '@/strings';

import { reactionSplit } from './reaction-split';

const t = strings('en');
const { bandAll, bandYear } = t.ageReal;
/**
 * Age 3 has 9 + 1 = 10 answers and just meets min_children; age 4 has 9, one too few.
 */
const stats = (change: Partial<CommunityStats> = {}) =>
  ({
    enough: true,
    min_children: 10,
    reaction_split: { loved: 30, ok: 9, bored: 1 },
    reaction_by_year: { 3: { loved: 9, ok: 1, bored: 0 }, 4: { loved: 9, ok: 0, bored: 0 } },
    ...change,
  }) as unknown as CommunityStats;

test.each([
  ['children of the same age', stats(), 3.9, bandYear(3)],
  ['all, where few of that age told', stats(), 4, bandAll],
  ['all, where the age is unknown', stats(), null, bandAll],
  ['nobody, before enough have told', stats({ enough: false }), 3, undefined],
])('opinions come from %s', (_, community, years, label) => {
  expect(reactionSplit(community, years, t)?.label).toBe(label);
});
