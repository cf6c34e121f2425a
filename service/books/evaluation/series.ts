import { looksLikeSetTitle } from '@/lib/book-title';
import { normAuthor, sameAuthor } from '@/lib/same-work';

import { type Service } from '../../core/service';
import { type Book } from '../catalogue';
import { titleKey } from '../title-keys';

/** The series that a book is said to belong to, with its number there, if that is known. */
export type InSeries = { name: string; no: number | null };

/** "The Silver Chair (The Chronicles of Narnia)": some catalogues put the series behind the title. */
const BEHIND_TITLE = /[（(]([^（）()]+)[）)]\s*$/;

/**
 * The columns of a book's series, which plans and the phones' search go by. Other books of the series
 * may write its name in another way, and then this one does as they do. A box isn't part of a series,
 * though its books are.
 */
export function seriesOf(
  { db }: Service,
  { title, kind }: Pick<Book, 'title' | 'kind'>,
  said: InSeries | null,
): Pick<Book, 'series' | 'series_no'> {
  const name = said?.name ?? BEHIND_TITLE.exec(title)?.[1];
  if (!name || kind === 'set' || looksLikeSetTitle(title)) return { series: null, series_no: null };
  const key = titleKey(name);
  const known = db
    .all<{ series: string }>('SELECT DISTINCT series FROM books WHERE series IS NOT NULL')
    .find(({ series }) => titleKey(series) === key);
  return { series: known?.series ?? said?.name ?? null, series_no: said?.no ?? null };
}

const MOST_KNOWN = 60;

/**
 * Tells the model how the series of these books' authors are written. Otherwise one book would belong to "Narnia",
 * and the next one to "Chronicles of Narnia".
 */
export function writtenSo({ db }: Service, books: Book[]): string[] {
  const asked = books.map(({ author }) => normAuthor(author));
  const known = db
    .all<Book>('SELECT DISTINCT author, series FROM books WHERE series IS NOT NULL')
    .filter(({ author }) => {
      const by = normAuthor(author);
      return asked.some((one) => sameAuthor(one, by));
    });
  const names = [...new Set(known.map(({ series }) => series))].slice(0, MOST_KNOWN);
  return names.length > 0
    ? [`If a series is one of these, write it so: ${JSON.stringify(names)}`]
    : [];
}
