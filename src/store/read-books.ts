import { factsOfCopy } from './book-facts';
import { displayTitle } from './books';
import { countChildren } from './children';
import { getDb } from './db';
import { logsOf } from './log-filters';

const IS_READ_BEFORE = `field = 'read_before' AND deleted = 0`;

/** A book that the family read before it used this app, according to an imported list. */
export interface ReadBeforeBook {
  id: string;
  title: string;
  cover_url: string | null;
  /** Where the list came from. */
  source: string;
}

/** Every `ReadBeforeBook` without a reading log. */
export async function listReadBefore(): Promise<ReadBeforeBook[]> {
  const db = await getDb();
  const rows = await db.getAll<ReadBeforeBook & { audience: string | null }>(
    `SELECT b.id, b.title, b.audience, COALESCE(fb.cover_url, b.cover_url) AS cover_url,
       MIN(f.value) AS source
     FROM family_book_facts f JOIN books b ON b.id = f.book_id
     LEFT JOIN family_books fb ON fb.book_id = b.id AND fb.deleted = 0
     WHERE f.field = 'read_before' AND f.deleted = 0
       AND NOT EXISTS (SELECT 1 FROM reading_logs g WHERE g.book_id = b.id AND g.deleted = 0)
     GROUP BY b.id ORDER BY b.title`,
  );
  return rows.map(({ audience, ...book }) => ({
    ...book,
    title: displayTitle(book.title, audience),
  }));
}

export async function getReadBeforeIds(): Promise<Set<string>> {
  const db = await getDb();
  const rows = await db.getAll<{ book_id: string }>(
    `SELECT DISTINCT book_id FROM family_book_facts WHERE ${IS_READ_BEFORE}`,
  );
  return new Set(rows.map((row) => row.book_id));
}

/**
 * Those of `getReadBeforeIds` that are no news to a child. With siblings, nobody knows which of them
 * has read a book, so there are none.
 */
export const getKnownBeforeIds = async (): Promise<Set<string>> =>
  (await countChildren()) > 1 ? new Set() : getReadBeforeIds();

/** The source of the imported list that names this book as read; null if there is none. */
export const getReadBefore = async (bookId: string): Promise<string | null> =>
  (await factsOfCopy(bookId)).get('read_before') ?? null;

/** The books that one child has read, or without a child the whole family. */
export async function getReadBookIds(childId: string | null): Promise<Set<string>> {
  const db = await getDb();
  const of = logsOf(childId);
  const rows = await db.getAll<{ book_id: string }>(
    `SELECT DISTINCT book_id FROM reading_logs WHERE ${of.sql}`,
    of.params,
  );
  return new Set(rows.map((row) => row.book_id));
}
