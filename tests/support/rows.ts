import { type SqlValue } from '@/platform/sqlite-types';
import { getDb } from '@/store/db';

type Row = Record<string, SqlValue | boolean | object | undefined>;

/** Puts rows into a table as another phone or an older app might have left them. */
export async function insert(table: string, ...rows: Row[]): Promise<void> {
  const db = await getDb();
  for (const row of rows) {
    const values = Object.values(row).map((value): SqlValue => {
      if (typeof value === 'boolean') return Number(value);
      return value && typeof value === 'object' ? JSON.stringify(value) : (value ?? null);
    });
    await db.run(
      `INSERT INTO ${table} (${Object.keys(row).join()}) VALUES (${values.map(() => '?').join()})`,
      values,
    );
  }
}

/** Catalogue books by their ids; `shelved` puts them on the family's shelf too. */
export async function insertBooks(
  ...books: (Row & { id: string; shelved?: boolean })[]
): Promise<void> {
  for (const { shelved, ...book } of books) {
    await insert('books', { title: book.id, ...book });
    if (shelved) await insert('family_books', { id: `shelf-${book.id}`, book_id: book.id });
  }
}

export async function rowsOf<T = Record<string, SqlValue>>(
  table: string,
  where = '1',
): Promise<T[]> {
  return (await getDb()).getAll<T>(`SELECT * FROM ${table} WHERE ${where} ORDER BY rowid`);
}
