import { shelfPresence } from './away';
import { getDb, newId, type Sql } from './db';
import { listSetIdsOf } from './sets';

/** Finds a pick by its book and child. An empty text stands for no particular child. */
const PICK = `book_id = ? AND COALESCE(child_id, '') = ?`;

/** Picks a book for the child's next plan. The service plans all picked books that are at home. */
export async function addPlanPick(bookId: string, childId: string | null, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  const revived = await db.run(
    `UPDATE plan_picks SET deleted = 0, dirty = 1 WHERE id =
       (SELECT id FROM plan_picks WHERE ${PICK} ORDER BY deleted LIMIT 1)`,
    [bookId, childId ?? ''],
  );
  if (revived.changes > 0) return;
  await db.run(`INSERT INTO plan_picks (id, child_id, book_id, dirty) VALUES (?, ?, ?, 1)`, [
    newId(),
    childId || null,
    bookId,
  ]);
}

export async function removePlanPick(
  bookId: string,
  childId: string | null,
  tx?: Sql,
): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(`UPDATE plan_picks SET deleted = 1, dirty = 1 WHERE ${PICK} AND deleted = 0`, [
    bookId,
    childId ?? '',
  ]);
}

/** The child's picks that end when this book is read: the book itself, and sets that it is in. */
export async function picksReadWith(
  bookId: string,
  childId: string | null,
  tx?: Sql,
): Promise<string[]> {
  const db = tx ?? (await getDb());
  const picks = await db.getAll<{ book_id: string }>(
    `SELECT DISTINCT book_id FROM plan_picks
     WHERE deleted = 0 AND COALESCE(child_id, '') = ? AND book_id IN (SELECT value FROM json_each(?))`,
    [childId ?? '', JSON.stringify([bookId, ...(await listSetIdsOf(bookId, db))])],
  );
  return picks.map(({ book_id }) => book_id);
}

export async function isPlanPicked(bookId: string, childId: string | null): Promise<boolean> {
  const db = await getDb();
  const found = await db.getFirst(
    `SELECT 1 FROM plan_picks WHERE ${PICK} AND deleted = 0 LIMIT 1`,
    [bookId, childId ?? ''],
  );
  return found !== null;
}

export interface PickedBook {
  id: string;
  book_id: string;
  title: string;
  cover_url: string | null;
}

/** The child's picks at home, the first pick first. A set is at home if any of its books is. */
export async function listPlanPicks(childId: string | null): Promise<PickedBook[]> {
  const db = await getDb();
  const picks = await db.getAll<PickedBook>(
    `SELECT MIN(p.id) AS id, p.book_id, b.title, COALESCE(f.cover_url, b.cover_url) AS cover_url
     FROM plan_picks p JOIN books b ON b.id = p.book_id
       LEFT JOIN family_books f ON f.book_id = p.book_id
     WHERE p.deleted = 0 AND COALESCE(p.child_id, '') = ?
     GROUP BY p.book_id ORDER BY MIN(p.rowid)`,
    [childId ?? ''],
  );
  const atHome = await Promise.all(picks.map(({ book_id }) => shelfPresence(book_id)));
  return picks.filter((_, at) => atHome[at]);
}
