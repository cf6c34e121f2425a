/*
 * Keeps the sets that a family makes up itself, and tells the shelf how to fold books into sets.
 * Membership is stored in `family_books.set_id`, so a set has no list of its own, and changes to
 * it are updates of shelf rows. Each write also sets `dirty` = 1, by which the sync finds the row,
 * and a set ends by being marked as deleted, not by losing its row. Changes that touch several
 * rows run in one transaction, and its `tx` is handed on to every helper, because a statement
 * outside of it would wait for its end.
 */
import { Limits } from '@/constants/limits';
import { beginning } from '@/lib/beginning';
import { localDateTime } from '@/lib/day';
import { compareMembers, type FoldSets } from '@/lib/shelf-fold';

import { type AwayReason, toAwayReason } from './away';
import { keepPlaces, rejoinPlaces } from './book-places';
import { getDb, newId, type Sql } from './db';
import { mustBeThere, orGone } from './gone';
import { inTransaction } from './in-transaction';
import { kvGet } from './kv';
import { SHELF_COLUMNS, type ShelfBook, type ShelfBookRow, toShelfBook } from './shelf-books';

/**
 * Trimmed before it is cut, so that leading spaces don't use up the limit.
 */
const titleOf = (typed: string) => beginning(typed.trim(), Limits.setTitle);

/** Puts these books into a new set of the family's own. */
export async function createFamilySet(title: string, bookIds: string[], tx?: Sql): Promise<string> {
  const id = newId();
  await inTransaction(tx, async (db) => {
    await db.run(
      `INSERT INTO family_sets (id, title, created_by, created_at, dirty) VALUES (?, ?, ?, ?, 1)`,
      [id, titleOf(title), await kvGet('user_id', db), localDateTime()],
    );
    // A volume may have its place only through its catalogue set. `keepPlaces` wraps the change of
    // set so that such a book still stands there afterwards, now with a place of its own.
    await keepPlaces(bookIds, db, () =>
      db.run(
        `UPDATE family_books SET set_id = ?, dirty = 1
         WHERE book_id IN (SELECT value FROM json_each(?))`,
        [id, JSON.stringify(bookIds)],
      ),
    );
  });
  return id;
}

export async function renameFamilySet(id: string, title: string): Promise<void> {
  const db = await getDb();
  const sql = `UPDATE family_sets SET title = ?, dirty = 1 WHERE id = ? AND deleted = 0`;
  await orGone(db.run(sql, [titleOf(title), id]));
}

export async function setFamilySetCover(id: string, bookId: string): Promise<void> {
  const db = await getDb();
  const sql = `UPDATE family_sets SET cover_book_id = ?, dirty = 1 WHERE id = ? AND deleted = 0`;
  // Nothing checks here that the book is in the set. The choice only counts in `listFamilySets` as
  // long as the book is among the members on the shelf.
  await orGone(db.run(sql, [bookId, id]));
}

/** Ends a set of the family's own. Its books go back to the sets that the catalogue has them in. */
export async function dissolveFamilySet(id: string): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    // Has to be read before `set_id` is cleared below: after that, nothing tells which books were
    // in the set.
    const members = await tx.getAll<{ book_id: string }>(
      `SELECT book_id FROM family_books WHERE set_id = ?`,
      [id],
    );
    await tx.run(`UPDATE family_sets SET deleted = 1, dirty = 1 WHERE id = ?`, [id]);
    await tx.run(`UPDATE family_books SET set_id = NULL, dirty = 1 WHERE set_id = ?`, [id]);
    await rejoinPlaces(
      members.map((member) => member.book_id),
      tx,
    );
  });
}

/** Ends a set that has no books left. Books that have left the shelf still count as its books. */
export async function pruneFamilySet(id: string, tx?: Sql): Promise<boolean> {
  return inTransaction(tx, async (db) => {
    const member = await db.getFirst(`SELECT 1 FROM family_books WHERE set_id = ? LIMIT 1`, [id]);
    if (member) return false;
    // A set that has ended already isn't marked as changed once more, but the result is true for
    // it as well.
    await db.run(`UPDATE family_sets SET deleted = 1, dirty = 1 WHERE id = ? AND deleted = 0`, [
      id,
    ]);
    return true;
  });
}

/**
 * Books that have moved to another set meanwhile stay there. Returns whether this set has ended,
 * because no book is left in it.
 */
export async function takeOutOfFamilySet(id: string, bookIds: string[]): Promise<boolean> {
  return (await getDb()).withTransaction(async (tx) => {
    await tx.run(
      `UPDATE family_books SET set_id = NULL, dirty = 1
       WHERE set_id = ? AND book_id IN (SELECT value FROM json_each(?))`,
      [id, JSON.stringify(bookIds)],
    );
    await rejoinPlaces(bookIds, tx);
    // Runs on the same `tx`, so it already sees the books as taken out, and both changes are
    // committed together or not at all.
    return pruneFamilySet(id, tx);
  });
}

interface PlacedMember {
  /** The id of the shelf row, not of the book. */
  id: string;
  /**
   * Null if the book has no place, or one that has been deleted.
   */
  place: string | null;
}

/** The set's books at home, except borrowed ones: they keep their lender when the set moves. */
const placedMembers = (db: Sql, setId: string) =>
  db.getAll<PlacedMember>(
    `SELECT fb.id, l.id AS place FROM family_books fb
     LEFT JOIN book_locations l ON l.id = fb.location_id AND l.deleted = 0
     WHERE fb.set_id = ? AND fb.deleted = 0 AND l.kind IS NOT 'lender' ORDER BY fb.rowid`,
    [setId],
  );

/** Where most of the books stand. */
function mainPlaceOf(members: PlacedMember[]): string | null {
  const counts = new Map<string, number>();
  for (const { place } of members) if (place) counts.set(place, (counts.get(place) ?? 0) + 1);
  // Without any placed book this is -Infinity, which no count equals, so the result is null.
  const most = Math.max(...counts.values());
  // In a tie the place that was met first wins, because a Map keeps the order of insertion. The
  // members come in the order of their shelf rows, so a, b, b, a gives 'a' each time.
  return [...counts].find(([, count]) => count === most)?.[0] ?? null;
}

/** Moves the set; books that stand apart from the others stay there unless `all` are to go. */
export async function setFamilySetLocation(
  id: string,
  locationId: string,
  all: boolean,
): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    // Checked inside the transaction, so that no other write can come between the checks and the
    // move.
    await mustBeThere('family_sets', id, tx);
    await mustBeThere('book_locations', locationId, tx);
    const members = await placedMembers(tx, id);
    const main = mainPlaceOf(members);
    // Books that are there already are skipped and so don't count as changed. With books in a, a,
    // b and one without a place, a move to c takes both from a and the one without a place; the
    // one in b goes along only with `all`.
    const moved = members.filter(
      ({ place }) => place !== locationId && (all || !place || place === main),
    );
    await tx.run(
      `UPDATE family_books SET location_id = ?, dirty = 1
       WHERE id IN (SELECT value FROM json_each(?))`,
      [locationId, JSON.stringify(moved.map((member) => member.id))],
    );
  });
}

/**
 * Counts the books that `setFamilySetLocation` would leave behind without `all`. The two
 * conditions have to stay in step: with books in a, a and b, a move to c leaves 1, and a move to b
 * leaves 0.
 */
export async function countFamilySetStrays(id: string, locationId: string): Promise<number> {
  const members = await placedMembers(await getDb(), id);
  const main = mainPlaceOf(members);
  return members.filter(({ place }) => place && place !== main && place !== locationId).length;
}

export interface FamilySetRow {
  id: string;
  title: string;
  cover_book_id: string | null;
  cover_url: string | null;
}

export async function getFamilySet(id: string): Promise<FamilySetRow | null> {
  const db = await getDb();
  return db.getFirst<FamilySetRow>(
    `SELECT id, title, cover_book_id, cover_url FROM family_sets WHERE id = ? AND deleted = 0`,
    [id],
  );
}

/** The catalogue set that has taken the place of this one. */
export async function getFamilySetMergedInto(id: string): Promise<string | null> {
  const db = await getDb();
  const row = await db.getFirst<{ merged_into: string | null }>(
    `SELECT merged_into FROM family_sets WHERE id = ? AND deleted = 1`,
    [id],
  );
  return row?.merged_into ?? null;
}

/**
 * `set_id` can also name a catalogue set. That has no row in `family_sets`, so the join finds
 * nothing and the result is null.
 */
export async function getFamilySetOfBook(
  bookId: string,
): Promise<Pick<FamilySetRow, 'id' | 'title'> | null> {
  const db = await getDb();
  return db.getFirst(
    `SELECT s.id, s.title FROM family_books fb JOIN family_sets s ON s.id = fb.set_id
     WHERE fb.book_id = ? AND fb.deleted = 0 AND s.deleted = 0`,
    [bookId],
  );
}

export interface FamilySet {
  id: string;
  title: string;
  created_at: string | null;
  /**
   * Books on the shelf, including those whose row in `books` isn't there yet. Books that are away
   * don't count.
   */
  count: number;
  cover_url: string | null;
}

/**
 * The inner query ranks the members of each set, and the one in first place lends its cover.
 * Comparisons yield 0 or 1 and 0 sorts first: so books with a row in `books` lead, then the chosen
 * one, then numbered volumes by number, then titles. The count is taken over the whole set before
 * the other members are dropped. The outer LEFT JOIN keeps sets without books, with a count of 0.
 */
export async function listFamilySets(): Promise<FamilySet[]> {
  const db = await getDb();
  return db.getAll<FamilySet>(
    `SELECT s.id, s.title, s.created_at, COALESCE(m.count, 0) AS count,
       COALESCE(NULLIF(s.cover_url, ''), m.cover_url) AS cover_url
     FROM family_sets s LEFT JOIN (
       SELECT fb.set_id, COALESCE(fb.cover_url, b.cover_url) AS cover_url,
         COUNT(*) OVER (PARTITION BY fb.set_id) AS count,
         ROW_NUMBER() OVER (PARTITION BY fb.set_id ORDER BY
           b.id IS NULL, b.id IS NOT f.cover_book_id, b.volume_no IS NULL, b.volume_no, b.title) AS place
       FROM family_sets f JOIN family_books fb ON fb.set_id = f.id AND fb.deleted = 0
       LEFT JOIN books b ON b.id = fb.book_id
     ) m ON m.set_id = s.id AND m.place = 1
     WHERE s.deleted = 0 ORDER BY s.created_at DESC, s.rowid DESC`,
  );
}

/**
 * `filter` becomes part of the SQL text, so it may only be a fixed condition from this module,
 * never input. Books without a row in `books` are missing here, so a list can be shorter than the
 * count in `listFamilySets`.
 */
const memberRows = async (setId: string, filter: string) =>
  (await getDb()).getAll<ShelfBookRow & { away_reason: string | null }>(
    `SELECT ${SHELF_COLUMNS}, fb.away_reason FROM family_books fb JOIN books b ON b.id = fb.book_id
     WHERE fb.set_id = ? AND ${filter} ORDER BY fb.rowid`,
    [setId],
  );

export async function listFamilySetBooks(id: string): Promise<ShelfBook[]> {
  return (await memberRows(id, 'fb.deleted = 0')).map(toShelfBook).sort(compareMembers);
}

export async function listFamilySetAway(
  id: string,
): Promise<{ book: ShelfBook; away: AwayReason }[]> {
  const rows = await memberRows(id, 'fb.deleted = 1');
  return rows
    .flatMap((row) => {
      const away = toAwayReason(row.away_reason);
      // A row without a known reason is left out of the list.
      return away ? [{ book: toShelfBook(row), away }] : [];
    })
    .sort((a, b) => compareMembers(a.book, b.book));
}

export interface ShelfFoldSets extends FoldSets {
  /** By set: how many books on the shelf the catalogue counts among it beyond its own volumes. */
  memberOwned: Map<string, number>;
  /** By set: how many of these books the family hasn't filed anywhere itself. */
  memberLoose: Map<string, number>;
}

/** All that the shelf needs to know to fold its books into sets. */
export async function loadFoldSets(): Promise<ShelfFoldSets> {
  const db = await getDb();
  const ids = async (sql: string) =>
    new Set((await db.getAll<{ id: string }>(sql)).map((row) => row.id));
  // A set counts as split if a volume names it as its parent, if it has noted members, or if a
  // book on the shelf is filed in it. The last query leaves out the set's own volumes. It needs IS
  // NOT for that, because `!=` would also drop books without a parent. With two such books on the
  // shelf, one of them filed in a family set, it yields `owned` 2 and `loose` 1.
  const [familySets, catalogSets, splitSets, members] = await Promise.all([
    ids(`SELECT id FROM family_sets WHERE deleted = 0`),
    ids(`SELECT id FROM books WHERE kind = 'set'`),
    ids(
      `SELECT parent_id AS id FROM books WHERE kind = 'volume' AND parent_id IS NOT NULL
       UNION SELECT set_id FROM set_members
       UNION SELECT fb.set_id FROM family_books fb JOIN books s ON s.id = fb.set_id
       WHERE fb.deleted = 0 AND s.kind = 'set'`,
    ),
    db.getAll<{ id: string; owned: number; loose: number }>(
      `SELECT m.set_id AS id, COUNT(*) AS owned, COUNT(*) FILTER (WHERE fb.set_id IS NULL) AS loose
       FROM set_members m JOIN books b ON b.id = m.book_id
       JOIN family_books fb ON fb.book_id = b.id AND fb.deleted = 0
       WHERE b.parent_id IS NOT m.set_id GROUP BY m.set_id`,
    ),
  ]);
  // A set without loose books has no entry in `memberLoose`, so a lookup there gives undefined,
  // not 0.
  return {
    familySets,
    catalogSets,
    splitSets,
    memberOwned: new Map(members.map((row) => [row.id, row.owned])),
    memberLoose: new Map(members.filter((row) => row.loose > 0).map((row) => [row.id, row.loose])),
  };
}
