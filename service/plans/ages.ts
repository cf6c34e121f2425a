import { type Insight } from '../catalogue/books';
import { type Part, wholeOf } from './series';

/**
 * Picture books, first readers and novels: how many pages they have at most, and the ages that they
 * are mostly for.
 */
const KINDS = [
  { most: 56, listen_age: { min: 1, max: 6 }, independent_read_age: { min: 5, max: 7 } },
  { most: 120, listen_age: { min: 4, max: 8 }, independent_read_age: { min: 6, max: 9 } },
  { most: Infinity, listen_age: { min: 6, max: 11 }, independent_read_age: { min: 8, max: 12 } },
];

const agesByPages = ({ pages }: Part['book']): Insight =>
  (pages && KINDS.find(({ most }) => pages <= most)) || {};

/**
 * Gives ages to books that nobody has evaluated: those of another part of the same set or series,
 * or else those that go with their number of pages.
 */
export function withAges<T extends Part & { insight: Insight }>(books: T[]): T[] {
  const known = new Map<string | null, Insight>();
  for (const one of books) if (one.insight.listen_age) known.set(wholeOf(one), one.insight);
  return books.map((one) => {
    const alike = (wholeOf(one) && known.get(wholeOf(one))) || agesByPages(one.book);
    const { listen_age, independent_read_age } = alike;
    if (one.insight.listen_age || !listen_age) return one;
    return { ...one, insight: { ...one.insight, listen_age, independent_read_age } };
  });
}
