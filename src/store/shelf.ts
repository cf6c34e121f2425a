import { localDateTime } from '@/lib/day';

import { LENDS } from './book-places';
import { type BookKind } from './books';
import { getDb, newId, type Sql } from './db';
import { WANTED } from './set-parts';
import { untilChange } from './until-change';

export const ensureOnShelf = (bookId: string, tx?: Sql): Promise<void> =>
  ensureAllOnShelf([bookId], tx);

/** A book that comes back keeps its old place on the shelf. */
export async function ensureAllOnShelf(
  bookIds: string[],
  tx?: Sql,
  now = localDateTime(),
): Promise<void> {
  if (bookIds.length === 0) return;
  const db = tx ?? (await getDb());
  await db.run(
    `INSERT INTO family_books (id, book_id, created_at, dirty)
     SELECT value ->> 0, value ->> 1, ?, 1 FROM json_each(?) WHERE true
     ON CONFLICT (book_id) DO UPDATE
       SET deleted = 0, away_reason = NULL, away_at = NULL, dirty = 1 WHERE deleted = 1`,
    [now, JSON.stringify(bookIds.map((bookId) => [newId(), bookId]))],
  );
}

/** Counts the volumes of a set, but not the set itself. */
export async function countShelfBooks(): Promise<number> {
  const db = await getDb();
  const row = await db.getFirst<{ count: number }>(
    `SELECT COUNT(*) AS count FROM family_books fb
     JOIN books b ON b.id = fb.book_id AND b.kind <> 'set' WHERE fb.deleted = 0`,
  );
  return row?.count ?? 0;
}

type AtHome = { id: string; isbn: string | null; title: string; author: string | null };

/** The books at home that have the ISBN or the title of one of these. */
export async function listAtHome(of: { isbn?: string | null; title: string }[]): Promise<AtHome[]> {
  const db = await getDb();
  return db.getAll<AtHome>(
    `SELECT b.id, b.isbn, b.title, b.author FROM family_books fb JOIN books b ON b.id = fb.book_id
     WHERE fb.deleted = 0 AND (b.isbn IN (SELECT value ->> 'isbn' FROM json_each(?1))
       OR lower(b.title) IN (SELECT lower(value ->> 'title') FROM json_each(?1)))`,
    [JSON.stringify(of)],
  );
}

/** Whether any book at home has a cover, with which a photographed one can be compared. */
export async function hasCovers(): Promise<boolean> {
  const db = await getDb();
  const row = await db.getFirst(
    `SELECT 1 FROM family_books fb JOIN books b ON b.id = fb.book_id
     WHERE fb.deleted = 0 AND COALESCE(fb.cover_url, b.cover_url) IS NOT NULL LIMIT 1`,
  );
  return row !== null;
}

/** Whether any book at home was checked for content that parents may want to know of. */
export async function isContentKnown(): Promise<boolean> {
  const db = await getDb();
  const row = await db.getFirst(
    `SELECT 1 FROM family_books fb JOIN books b ON b.id = fb.book_id
     WHERE fb.deleted = 0
       AND CASE WHEN json_valid(b.insight) THEN b.insight ->> '$.content_notes' END IS NOT NULL
     LIMIT 1`,
  );
  return row !== null;
}

export async function listShelfBookIds(): Promise<string[]> {
  const db = await getDb();
  const rows = await db.getAll<{ book_id: string }>(
    `SELECT book_id FROM family_books WHERE deleted = 0`,
  );
  return rows.map((row) => row.book_id);
}

/** Whether the book itself is on the shelf. For a volume, it isn't enough that its set is. */
export async function isOnShelf(bookId: string): Promise<boolean> {
  const db = await getDb();
  const found = await db.getFirst(`SELECT 1 FROM family_books WHERE book_id = ? AND deleted = 0`, [
    bookId,
  ]);
  return found !== null;
}

/** The few fields that decide how a book's page is loaded, without the rest of its long row. */
export const getBookKind = untilChange(async (bookId: string) => {
  const db = await getDb();
  return db.getFirst<{ kind: BookKind; parent_id: string | null; on_shelf: number }>(
    `SELECT b.kind, b.parent_id, EXISTS (SELECT 1 FROM family_books fb
       WHERE fb.book_id = b.id AND fb.deleted = 0) AS on_shelf FROM books b WHERE b.id = ?`,
    [bookId],
  );
});

/**
 * Whether a book stands on the shelf, and in which set the family has filed it. A book that has
 * left still names its set.
 */
export async function getFiling(
  bookId: string,
): Promise<{ onShelf: boolean; setId: string | null }> {
  const db = await getDb();
  const row = await db.getFirst<{ deleted: number; set_id: string | null }>(
    `SELECT deleted, set_id FROM family_books WHERE book_id = ?`,
    [bookId],
  );
  return { onShelf: row?.deleted === 0, setId: row?.set_id ?? null };
}

interface ShelfState {
  onShelf: boolean;
  /** Who has lent the book, or whom it went back to. */
  lender: string | null;
}

/** Books that were never on the shelf have no state. */
export async function shelfStateFor(bookIds: string[]): Promise<Map<string, ShelfState>> {
  if (bookIds.length === 0) return new Map();
  const db = await getDb();
  const rows = await db.getAll<{ book_id: string; deleted: number; lender: string | null }>(
    `SELECT fb.book_id, fb.deleted, l.name AS lender FROM family_books fb
     LEFT JOIN books b ON b.id = fb.book_id LEFT JOIN book_locations l ON ${LENDS}
     WHERE fb.book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
  return new Map(rows.map((row) => [row.book_id, { onShelf: !row.deleted, lender: row.lender }]));
}

/**
 * Takes a book off the shelf, and a set with what is filed under it; the readings stay. All of them
 * get the same `away_at`, by which they are found again if the set comes back.
 */
export async function takeOffShelf(bookId: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(
    `${WANTED} UPDATE family_books SET deleted = 1, away_at = ?, dirty = 1
     WHERE deleted = 0 AND book_id IN with_parts`,
    [JSON.stringify([bookId]), localDateTime()],
  );
}
