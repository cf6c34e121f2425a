import { type SeriesBook } from '@/api/books';

import { type SeriesCard } from '../page/remote-facts';

const SHOWN = 5;

/** A book of the series, or a number for which the catalogue has no book. */
type SeriesRow = ({ kind: 'book' } & SeriesBook) | { kind: 'gap'; pos: number; title: string };

const posOf = (row: { pos: number | null }) => row.pos ?? 0;

/**
 * The other books of a series: at first a few, beginning with those that come next; expanded, all
 * of them and the gaps.
 */
export function seriesRows(
  { books, position, missing }: SeriesCard,
  bookId: string,
  expanded: boolean,
): { rows: SeriesRow[]; hasMore: boolean } {
  const others = books
    .filter(({ id }) => id !== bookId)
    .map((book) => ({ kind: 'book' as const, ...book }));
  if (expanded) {
    const gaps = missing.map((gap) => ({ kind: 'gap' as const, ...gap }));
    const rows: SeriesRow[] = [...others, ...gaps];
    if (gaps.length > 0) rows.sort((a, b) => posOf(a) - posOf(b));
    return { rows, hasMore: false };
  }
  const isLater = (book: SeriesBook) => posOf(book) > position!;
  const ordered =
    position && others.length > SHOWN
      ? [...others.filter(isLater), ...others.filter((book) => !isLater(book))]
      : others;
  return {
    rows: ordered.slice(0, SHOWN),
    hasMore: others.length > SHOWN || missing.length > 0,
  };
}
