import { type Sql } from './db';
import { inTransaction } from './in-transaction';

/** A book of the shared catalogue as the service sends it; what it does not know is left out. */
export interface CatalogueBook {
  id: string;
  isbn?: string | null;
  title?: string;
  author?: string | null;
  publisher?: string | null;
  cover_url?: string | null;
  meta_source?: string | null;
  insight?: object | null;
  ai_status?: string | null;
  ai_error?: string | null;
  kind?: string | null;
  parent_id?: string | null;
  volume_no?: number | null;
  pages?: number | null;
  price?: string | null;
  pubdate?: string | null;
  producer?: string | null;
  translator?: string | null;
  printed_isbn?: string | null;
  isbn_shared?: boolean | number | null;
  audience?: string | null;
  series?: string | null;
  rev?: number | null;
}

interface Row {
  id: string;
  pending: number;
  /** The ISBN that the row is to have, and the one that it has so far. */
  isbn: string | null;
  held: string | null;
  isNew?: boolean;
}

/**
 * Decides under which row each book is kept, and which row owns its ISBN, for only one may. A book
 * that waits on this phone under that number takes the catalogue's data in; any other yields it.
 */
function settle(books: CatalogueBook[], stored: Row[]): Row[] {
  const byId = new Map(stored.map((row) => [row.id, row]));
  const byIsbn = new Map(stored.map((row) => [row.isbn, row]));
  return books.map(({ id, isbn }) => {
    const owner = isbn ? byIsbn.get(isbn) : undefined;
    const row = byId.get(id) ??
      (owner?.pending ? owner : undefined) ?? {
        id,
        pending: 0,
        isbn: null,
        held: null,
        isNew: true,
      };
    byId.set(id, row);
    if (isbn && owner !== row && !owner?.pending) {
      if (owner) owner.isbn = null;
      byIsbn.delete(row.isbn);
      byIsbn.set(isbn, row);
      row.isbn = isbn;
    }
    return row;
  });
}

const given = (column: string) => `value ->> '${column}'`;

/** What each column becomes, from a book (`value`) and what is stored already. */
const columnsFrom = (stored: (column: string) => string) => {
  const overwritten = (column: string) => [column, given(column)];
  const ifKnown = (column: string) => [column, `COALESCE(${given(column)}, ${stored(column)})`];
  const ifSent = (column: string) => [
    column,
    `CASE WHEN value -> '${column}' IS NULL THEN ${stored(column)} ELSE ${given(column)} END`,
  ];
  return Object.entries({
    ...Object.fromEntries([
      ...['isbn', 'author', 'publisher', 'meta_source', 'ai_error', 'parent_id', 'volume_no'].map(
        overwritten,
      ),
      ...['title', 'cover_url', 'pages', 'price', 'pubdate', 'producer', 'translator'].map(ifKnown),
      ...['printed_isbn', 'audience', 'series'].map(ifSent),
    ]),
    isbn_shared: `COALESCE(${given('isbn_shared')}, ${stored('isbn_shared')}, 0)`,
    insight: `NULLIF(value -> 'insight', 'null')`,
    ai_status: `COALESCE(${given('ai_status')}, 'none')`,
    kind: `COALESCE(${given('kind')}, 'single')`,
    rev: `COALESCE(${given('rev')}, 0)`,
  });
};

const INSERTED = columnsFrom(() => 'NULL');
const INSERT = `INSERT INTO books (id, ${INSERTED.map(([column]) => column).join(', ')})
  SELECT ${given('id')}, ${INSERTED.map(([, value]) => value).join(', ')} FROM json_each(?)`;

const UPDATE = `UPDATE books
  SET ${columnsFrom((column) => `books.${column}`)
    .map(([column, value]) => `${column} = ${value}`)
    .join(', ')}
  FROM json_each(?) WHERE books.id = ${given('id')}`;

/**
 * Keeps what the service told about books, at once and without waiting for the next sync. Returns
 * the ids under which they are found here, which for a book that is still pending is its local one.
 */
export async function saveSharedBooks(books: CatalogueBook[], tx?: Sql): Promise<string[]> {
  return inTransaction(tx, async (db) => {
    const stored = await db.getAll<Row>(
      `SELECT id, pending, isbn, isbn AS held FROM books
       WHERE id IN (SELECT value FROM json_each(?)) OR isbn IN (SELECT value FROM json_each(?))`,
      [
        JSON.stringify(books.map((book) => book.id)),
        JSON.stringify(books.flatMap((book) => book.isbn || [])),
      ],
    );
    const settled = settle(books, stored);
    const rows = new Map(settled.map((row, at) => [row, { ...books[at], ...row }]));
    const write = async (sql: string, of: unknown[]) => {
      if (of.length > 0) await db.run(sql, [JSON.stringify(of)]);
    };
    const yielding = stored.filter((row) => row.held && row.held !== row.isbn);
    await write(
      `UPDATE books SET isbn = NULL WHERE id IN (SELECT value FROM json_each(?))`,
      yielding.map((row) => row.id),
    );
    await write(
      UPDATE,
      [...rows.values()].filter((row) => !row.isNew),
    );
    await write(
      INSERT,
      [...rows.values()].filter((row) => row.isNew),
    );
    return settled.map((row) => row.id);
  });
}

export const saveSharedBook = async (book: CatalogueBook, tx?: Sql): Promise<string> =>
  (await saveSharedBooks([book], tx))[0]!;

/** False when what is stored is as new, or is still this phone's own. */
export async function saveSharedBookIfNewer(book: CatalogueBook, tx?: Sql): Promise<boolean> {
  return inTransaction(tx, async (db) => {
    const newer = await db.getFirst(
      `SELECT 1 WHERE NOT EXISTS (SELECT 1 FROM books WHERE id = ? AND (pending = 1 OR rev >= ?))`,
      [book.id, book.rev ?? 0],
    );
    if (newer) await saveSharedBook(book, db);
    return newer !== null;
  });
}
