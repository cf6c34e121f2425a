import { type DemoChild, type SampleBook } from './children';
import { type DemoReading, draws, pagesOf } from './readings';

type AwayKind = 'returned' | 'given' | 'lost' | 'borrowed' | 'outside';

/** A book that the family doesn't own, or doesn't have any more. */
export interface AwayBook {
  child: DemoChild;
  book: SampleBook;
  kind: AwayKind;
}

/** Only a child with at least so many books has some that came and went. */
const ENOUGH = 20;
const KINDS: AwayKind[] = ['returned', 'returned', 'given', 'lost', 'borrowed', 'outside'];

/**
 * For each kind, how many days ago the book was read, and how many days ago it `left` the shelf.
 * Null if it hasn't left.
 */
export const AWAY_DAYS: Record<AwayKind, { read: number[]; left: number | null }> = {
  returned: { read: [50, 45, 38], left: 30 },
  given: { read: [88, 80], left: 50 },
  lost: { read: [70], left: 35 },
  borrowed: { read: [6, 3], left: null },
  outside: { read: [20], left: null },
};

export const isLent = ({ kind }: AwayBook) => kind === 'returned' || kind === 'borrowed';

/** Takes the last books off a child's shelf. */
export function partWithBooks(child: DemoChild): AwayBook[] {
  if (child.books.length < ENOUGH) return [];
  return child.books.splice(-KINDS.length).map((book, at) => ({ child, book, kind: KINDS[at]! }));
}

/** When these books were read, one list for each. */
export function awayReadings(away: AwayBook[]): Omit<DemoReading, 'book'>[][] {
  const draw = draws(20261106);
  return away.map(({ child: { older }, book, kind }) => {
    const { read } = AWAY_DAYS[kind];
    const pages = pagesOf(book.pages);
    const ended = kind === 'returned' || kind === 'given';
    return read.map((daysAgo, before) => {
      const nth = before + 1;
      const isLast = nth === read.length;
      const page = ended
        ? Math.round((pages * nth) / read.length)
        : Math.min(pages - 1, Math.round(pages * 0.2 * nth));
      return {
        daysAgo,
        hour: older ? 18 : 19,
        minute: 10 + Math.floor(draw() * 40),
        reader: draw() < 0.6 ? 'mom' : 'dad',
        minutes: older ? 25 : 15,
        page: older ? page : null,
        mode: older && kind !== 'outside' ? 'solo' : 'together',
        finished: older && ended && isLast,
        reaction: isLast ? 'loved' : null,
        tag: isLast ? 'asks' : null,
      };
    });
  });
}
