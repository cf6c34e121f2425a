import { type CatalogueBook } from '@/api/wire/books';
import { isUnidentified } from '@/lib/book-title';
import { type SqlValue } from '@/platform/sqlite-types';
import { type Sql } from '@/store/db';
import { type TABLES } from '@/store/schema';

import { remapLocalBooks } from './remap-books';
import { writeMixedRows } from './remote-rows';
import { type BookRemap } from './slots';

interface StoredBook {
  id: string;
  isbn: string | null;
  title: string;
  pending: number;
  /** If the service leaves out this column or one of the next three, the book keeps its value. */
  printed_isbn: string | null;
  isbn_shared: number;
  audience: string | null;
  series: string | null;
}

const textOf = (value: unknown): SqlValue =>
  typeof value === 'object' && value !== null
    ? JSON.stringify(value)
    : ((value ?? null) as SqlValue);

function toLocal(
  book: CatalogueBook,
  isbn: string | null,
  stored: StoredBook | undefined,
): Record<keyof typeof TABLES.books, SqlValue> {
  const ifSent = <T>(sent: T | undefined, kept: T | undefined) =>
    sent === undefined ? (kept ?? null) : sent;
  return {
    id: book.id,
    isbn,
    title: book.title ?? null,
    author: book.author ?? null,
    publisher: book.publisher ?? null,
    cover_url: book.cover_url ?? null,
    meta_source: book.meta_source ?? null,
    insight: book.insight ? JSON.stringify(book.insight) : null,
    ai_status: book.ai_status ?? 'none',
    ai_error: book.ai_error ?? null,
    kind: book.kind ?? 'single',
    parent_id: book.parent_id ?? null,
    volume_no: book.volume_no ?? null,
    buy_links: textOf(book.buy_links),
    text_form: book.text_form ?? null,
    pages: book.pages ?? null,
    price: book.price ?? null,
    pubdate: book.pubdate ?? null,
    producer: book.producer ?? null,
    translator: book.translator ?? null,
    printed_isbn: ifSent(book.printed_isbn, stored?.printed_isbn),
    isbn_shared: Number(Boolean(ifSent(book.isbn_shared, stored?.isbn_shared))),
    audience: ifSent(book.audience, stored?.audience),
    series: ifSent(book.series, stored?.series),
    rev: book.rev ?? 0,
    pending: 0,
  };
}

/**
 * Stores books as the catalogue has them. Two books on a phone can't have the same ISBN. If one
 * comes whose ISBN another book here already has, that other book decides what happens:
 * - A scanned book that waits for its name becomes one with the catalogue's book.
 * - A new book that already has a title keeps the ISBN until the service has heard of that title.
 * - Any other book loses the ISBN.
 */
export async function applyRemoteBooks(tx: Sql, books: CatalogueBook[]): Promise<BookRemap[]> {
  const owners = new Map(books.flatMap(({ id, isbn }) => (isbn ? [[isbn, id]] : [])));
  const stored = await tx.getAll<StoredBook>(
    `SELECT id, isbn, title, pending, printed_isbn, isbn_shared, audience, series FROM books
     WHERE id IN (SELECT value FROM json_each(?)) OR isbn IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(books.map(({ id }) => id)), JSON.stringify([...owners.keys()])],
  );
  for (const book of stored) {
    if (book.pending && book.isbn && !isUnidentified(book)) owners.set(book.isbn, book.id);
  }
  const yielding = stored.filter(({ id, isbn }) => isbn && (owners.get(isbn) ?? id) !== id);
  const remaps = yielding
    .filter(({ pending }) => pending)
    .map(({ id, isbn }) => ({ from: id, to: owners.get(isbn!)! }));
  await remapLocalBooks(tx, remaps);
  if (yielding.length > remaps.length) {
    await tx.run(`UPDATE books SET isbn = NULL WHERE id IN (SELECT value FROM json_each(?))`, [
      JSON.stringify(yielding.map(({ id }) => id)),
    ]);
  }
  const byId = new Map(stored.map((book) => [book.id, book]));
  const rows = books.map((book) => {
    const isbn = book.isbn && owners.get(book.isbn) === book.id ? book.isbn : null;
    return toLocal(book, isbn, byId.get(book.id));
  });
  await writeMixedRows(tx, 'books', rows);
  return remaps;
}
