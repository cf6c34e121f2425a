import { type Insight } from '../catalogue/books';
import { type Part, wholeOf } from './series';

/** Hardly any picture book has more pages. */
export const PICTURE_PAGES = 56;
/**
 * Picture books, first readers and novels: how many pages they have at most, and the ages that they
 * are mostly for.
 */
const KINDS = [
  {
    most: PICTURE_PAGES,
    listen_age: { min: 1, max: 6 },
    independent_read_age: { min: 5, max: 7 },
  },
  { most: 120, listen_age: { min: 4, max: 8 }, independent_read_age: { min: 6, max: 9 } },
  { most: Infinity, listen_age: { min: 6, max: 11 }, independent_read_age: { min: 8, max: 12 } },
];

const agesByPages = ({ pages }: Part['book']): Insight =>
  (pages && KINDS.find(({ most }) => pages <= most)) || {};

/** Of a novel for teenagers, an evaluation may only say when they can read it by themselves. */
export const listenAgeIn = ({ listen_age, independent_read_age }: Insight) =>
  listen_age ?? independent_read_age;

/**
 * Gives ages to books that nobody has evaluated: those of another part of the same set or series,
 * or else those that go with their number of pages.
 */
export function withAges<T extends Part & { insight: Insight }>(books: T[]): T[] {
  const known = new Map<string | null, Insight>();
  for (const one of books) if (listenAgeIn(one.insight)) known.set(wholeOf(one), one.insight);
  return books.map((one) => {
    const { insight } = one;
    const ofAnother = (wholeOf(one) && known.get(wholeOf(one))) || agesByPages(one.book);
    const told = listenAgeIn(insight) ? insight : ofAnother;
    const listen_age = listenAgeIn(told);
    if (insight.listen_age || !listen_age) return one;
    const { independent_read_age } = told;
    return { ...one, insight: { ...insight, listen_age, independent_read_age } };
  });
}
