import { type BookCandidate } from '@/api/books';
import { type ScannedBook } from '@/store/scanned-books';

/** One of several books that carry the same barcode. */
export interface IsbnCandidate {
  id: string;
  title: string;
  author: string | null;
  publisher: string | null;
  cover_url: string | null;
  kind: string;
  on_shelf: boolean;
  /** The service's record, stored when this book is chosen; null for one found on this phone. */
  payload: BookCandidate | null;
  /** How many other families have found the barcode on this book. */
  families?: number;
}

export const pickFromServer = (book: BookCandidate): IsbnCandidate => ({
  id: book.id,
  title: book.title ?? '',
  author: book.author ?? null,
  publisher: book.publisher ?? null,
  cover_url: book.home_cover ?? book.cover_url ?? null,
  kind: book.kind ?? 'single',
  on_shelf: Boolean(book.on_shelf),
  payload: book,
  families: book.families,
});

export const pickFromLocal = (book: ScannedBook): IsbnCandidate => ({
  id: book.id,
  title: book.title,
  author: book.author,
  publisher: book.publisher,
  cover_url: book.cover_url,
  kind: book.kind,
  on_shelf: book.on_shelf,
  payload: null,
});
