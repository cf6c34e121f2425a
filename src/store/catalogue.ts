import { type SqlValue } from '@/platform/sqlite-types';

import { getDb, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { type TABLES } from './schema';
import { writeRows } from './write-rows';

/** A book of the shared catalogue as the service sends it; what it does not know is left out. */
export interface CatalogueBook {
  id: string;
  isbn?: string | null;
  title?: string;
  author?: string | null;
  publisher?: string | null;
  cover_url?: string | null;
  meta_source?: string | null;
  /** The service's evaluation of the book, not checked yet. */
  insight?: object | null;
  ai_status?: string | null;
  ai_error?: string | null;
  kind?: string | null;
  parent_id?: string | null;
  volume_no?: number | null;
  buy_links?: unknown;
  text_form?: string | null;
  pages?: number | null;
  price?: string | null;
  pubdate?: string | null;
  producer?: string | null;
  translator?: string | null;
  /** The number printed on this book, when the catalogue files that number under another book. */
  printed_isbn?: string | null;
  isbn_shared?: boolean | number | null;
  audience?: string | null;
  series?: string | null;
  rev?: number | null;
}

/** The fields that a stored book keeps when the service sends nothing for them. */
interface Kept {
  id: string;
  /** The ISBN that the row is going to have. */
  isbn: string | null;
  title: string | null;
  cover_url: string | null;
  pages: number | null;
  price: string | null;
  pubdate: string | null;
  producer: string | null;
  translator: string | null;
  printed_isbn: string | null;
  isbn_shared: number;
  audience: string | null;
  series: string | null;
}

interface StoredBook extends Kept {
  pending: number;
  rev: number;
  /** The ISBN that the row has so far. */
  held: string | null;
}

const newBook = (id: string): StoredBook => ({
  id,
  pending: 0,
  rev: 0,
  isbn: null,
  held: null,
  title: null,
  cover_url: null,
  pages: null,
  price: null,
  pubdate: null,
  producer: null,
  translator: null,
  printed_isbn: null,
  isbn_shared: 0,
  audience: null,
  series: null,
});

/** Whether a sync, or a later answer, has brought a newer state of the book than this answer. */
const isOutdated = ({ rev }: CatalogueBook, row: StoredBook) => (rev ?? row.rev) < row.rev;

/**
 * Decides in which row each book is stored, and which row gets its ISBN, since no two may have the
 * same. A pending book of this phone keeps its ISBN, and takes over the catalogue's data unless the
 * catalogue's book has a row already. Any other book that has the ISBN loses it.
 */
function settle(books: CatalogueBook[], stored: StoredBook[]): StoredBook[] {
  const byId = new Map(stored.map((row) => [row.id, row]));
  const byIsbn = new Map(stored.map((row) => [row.isbn, row]));
  return books.map((book) => {
    const { id, isbn } = book;
    const owner = isbn ? byIsbn.get(isbn) : undefined;
    const row = byId.get(id) ?? (owner?.pending ? owner : newBook(id));
    byId.set(id, row);
    if (isbn && owner !== row && !owner?.pending && !isOutdated(book, row)) {
      if (owner) owner.isbn = null;
      byIsbn.delete(row.isbn);
      byIsbn.set(isbn, row);
      row.isbn = isbn;
    }
    return row;
  });
}

/** The columns that are written here. `buy_links` and `text_form` only come with a sync. */
type Shared = Exclude<keyof typeof TABLES.books, 'pending' | 'buy_links' | 'text_form'>;

function merge(book: CatalogueBook, stored: Kept) {
  const ifSent = <T>(sent: T | undefined, kept: T) => (sent === undefined ? kept : sent);
  return {
    id: stored.id,
    isbn: stored.isbn,
    title: book.title ?? stored.title,
    author: book.author ?? null,
    publisher: book.publisher ?? null,
    cover_url: book.cover_url ?? stored.cover_url,
    meta_source: book.meta_source ?? null,
    insight: book.insight ? JSON.stringify(book.insight) : null,
    ai_status: book.ai_status ?? 'none',
    ai_error: book.ai_error ?? null,
    kind: book.kind ?? 'single',
    parent_id: book.parent_id ?? null,
    volume_no: book.volume_no ?? null,
    pages: book.pages ?? stored.pages,
    price: book.price ?? stored.price,
    pubdate: book.pubdate ?? stored.pubdate,
    producer: book.producer ?? stored.producer,
    translator: book.translator ?? stored.translator,
    printed_isbn: ifSent(book.printed_isbn, stored.printed_isbn),
    isbn_shared: Number(book.isbn_shared ?? stored.isbn_shared),
    audience: ifSent(book.audience, stored.audience),
    series: ifSent(book.series, stored.series),
    rev: book.rev ?? 0,
  } satisfies Record<Shared, SqlValue>;
}

/**
 * Stores books of the catalogue at once, without waiting for the next sync. Returns the ids under
 * which they are stored: a book that is still pending on this phone keeps its id. A book that is
 * stored in a newer state stays as it is, since an answer can be slower than a later sync.
 */
export async function saveSharedBooks(books: CatalogueBook[], tx?: Sql): Promise<string[]> {
  return inTransaction(tx, async (db) => {
    const stored = await db.getAll<StoredBook>(
      `SELECT id, pending, rev, isbn, isbn AS held, title, cover_url, pages, price, pubdate, producer,
         translator, printed_isbn, isbn_shared, audience, series
       FROM books
       WHERE id IN (SELECT value FROM json_each(?)) OR isbn IN (SELECT value FROM json_each(?))`,
      [
        JSON.stringify(books.map((book) => book.id)),
        JSON.stringify(books.flatMap((book) => book.isbn || [])),
      ],
    );
    const settled = settle(books, stored);
    const yielding = stored.filter((row) => row.held && row.held !== row.isbn);
    if (yielding.length > 0) {
      await db.run(`UPDATE books SET isbn = NULL WHERE id IN (SELECT value FROM json_each(?))`, [
        JSON.stringify(yielding.map((row) => row.id)),
      ]);
    }
    const rows = new Map<string, ReturnType<typeof merge>>();
    settled.forEach((row, at) => {
      const book = books[at]!;
      if (!isOutdated(book, row)) rows.set(row.id, merge(book, rows.get(row.id) ?? row));
    });
    await writeRows(db, 'books', [...rows.values()]);
    return settled.map((row) => row.id);
  });
}

export const saveSharedBook = async (book: CatalogueBook, tx?: Sql): Promise<string> =>
  (await saveSharedBooks([book], tx))[0]!;

/** Stores a book, unless the stored one is as new or still pending. Returns whether it did. */
export async function saveSharedBookIfNewer(book: CatalogueBook): Promise<boolean> {
  return (await getDb()).withTransaction(async (tx) => {
    const newer = await tx.getFirst(
      `SELECT 1 WHERE NOT EXISTS (SELECT 1 FROM books WHERE id = ? AND (pending = 1 OR rev >= ?))`,
      [book.id, book.rev ?? 0],
    );
    if (newer) await saveSharedBook(book, tx);
    return newer !== null;
  });
}
