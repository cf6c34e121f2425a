import { type AwayReason, toAwayReason } from './away';
import { type Book, BOOK_COLUMNS, type BookRow, toBook } from './books';
import { getDb, type Sql } from './db';
import { WANTED } from './set-parts';
import { SHELF_COLUMNS, type ShelfBook, type ShelfBookRow, toShelfBook } from './shelf-books';

export interface SetVolumeState {
  /** Its `volume_no` is its number in this set. */
  book: Book;
  state: 'none' | 'live' | 'away' | 'removed';
  away: AwayReason | null;
  setId: string | null;
}

interface PartRow extends BookRow {
  shelf_deleted: number | null;
  away_reason: string | null;
  shelf_set_id: string | null;
  is_member: number;
  member_no: number | null;
}

/**
 * All books that belong to a set in any way, in the order of their numbers there: its own volumes;
 * its members, which are single books or another set's volumes that the catalogue counts among this
 * set, too; and whatever else the family has filed there, because the shelf shows that under the
 * set's card.
 */
async function partsOf(setId: string): Promise<PartRow[]> {
  const db = await getDb();
  const rows = await db.getAll<PartRow>(
    `${WANTED} SELECT ${BOOK_COLUMNS}, fb.deleted AS shelf_deleted, fb.away_reason,
       fb.set_id AS shelf_set_id, m.book_id IS NOT NULL AS is_member, m.no AS member_no
     FROM books b
     LEFT JOIN set_members m ON m.set_id IN wanted AND m.book_id = b.id
     LEFT JOIN family_books fb ON fb.book_id = b.id
     WHERE b.id IN related AND b.kind <> 'set'
     ORDER BY CASE WHEN m.book_id IS NULL THEN b.volume_no ELSE m.no END, b.title`,
    [JSON.stringify([setId])],
  );
  return rows.map((row) => (row.parent_id === setId ? row : { ...row, volume_no: row.member_no }));
}

/** The sets on whose pages a book is found. */
export async function listSetIdsOf(bookId: string, tx?: Sql): Promise<string[]> {
  const db = tx ?? (await getDb());
  const sets = await db.getAll<{ id: string }>(
    `SELECT parent_id AS id FROM books WHERE id = ? AND parent_id <> ''
     UNION SELECT set_id FROM set_members WHERE book_id = ?
     UNION SELECT set_id FROM family_books WHERE book_id = ? AND set_id <> ''`,
    [bookId, bookId, bookId],
  );
  return sets.map(({ id }) => id);
}

const isOnShelf = (row: PartRow) => row.shelf_deleted === 0;

/** Whether a book is a volume or member of the set, and wasn't only filed there by the family. */
const isPart = (setId: string) => (row: PartRow) =>
  row.is_member === 1 || (row.kind === 'volume' && row.parent_id === setId);

function stateOf(row: PartRow): SetVolumeState['state'] {
  if (row.shelf_deleted === null) return 'none';
  if (isOnShelf(row)) return 'live';
  return toAwayReason(row.away_reason) ? 'away' : 'removed';
}

/** The books of a set that are on the shelf. */
export const listVolumes = async (setId: string): Promise<Book[]> =>
  (await partsOf(setId)).filter(isOnShelf).map(toBook);

export async function listAllVolumes(setId: string): Promise<Book[]> {
  const parts = (await partsOf(setId)).filter(isPart(setId));
  return parts.map((row) => toBook(isOnShelf(row) ? row : { ...row, family_cover: null }));
}

export async function listSetShelfState(setId: string): Promise<SetVolumeState[]> {
  const parts = (await partsOf(setId)).filter(isPart(setId));
  return parts.map((row) => ({
    book: toBook(row),
    state: stateOf(row),
    away: toAwayReason(row.away_reason),
    setId: row.shelf_set_id,
  }));
}

export async function listMissingVolumes(
  setId: string,
): Promise<Pick<SetVolumeState, 'book' | 'away'>[]> {
  const parts = await listSetShelfState(setId);
  return parts.filter(({ state }) => state !== 'live').map(({ book, away }) => ({ book, away }));
}

/** Sets that aren't on the shelf, though one of their volumes, or a book filed in them, is. */
export async function listPartialSets(): Promise<ShelfBook[]> {
  const db = await getDb();
  const rows = await db.getAll<ShelfBookRow>(
    `SELECT ${SHELF_COLUMNS}
     FROM books b LEFT JOIN family_books fb ON fb.book_id = b.id AND fb.deleted = 0
     WHERE b.kind = 'set' AND fb.id IS NULL AND b.id IN (
       SELECT v.parent_id FROM family_books f JOIN books v ON v.id = f.book_id WHERE f.deleted = 0
       UNION SELECT set_id FROM family_books WHERE deleted = 0)`,
  );
  return rows.map(toShelfBook);
}

async function countBySet(sql: string): Promise<Map<string, number>> {
  const db = await getDb();
  const rows = await db.getAll<{ set_id: string; count: number }>(
    `SELECT set_id, COUNT(*) AS count FROM (${sql}) WHERE set_id IS NOT NULL GROUP BY set_id`,
  );
  return new Map(rows.map((row) => [row.set_id, row.count]));
}

/** How many volumes and members of each set the phone knows, at home or not. */
export const countCatalogVolumes = (): Promise<Map<string, number>> =>
  countBySet(
    `SELECT parent_id AS set_id FROM books WHERE kind = 'volume'
     UNION ALL SELECT m.set_id FROM set_members m JOIN books b ON b.id = m.book_id
     WHERE b.kind IN ('single', 'volume') AND b.parent_id IS NOT m.set_id`,
  );

export const countVolumesByParent = (): Promise<Map<string, number>> =>
  countBySet(
    `SELECT b.parent_id AS set_id FROM family_books fb JOIN books b ON b.id = fb.book_id
     WHERE fb.deleted = 0`,
  );

/** Each set's volumes on the shelf, or all its volumes if none is on the shelf, in their order. */
export async function listSetVolumeIds(setIds: string[]): Promise<Map<string, string[]>> {
  if (setIds.length === 0) return new Map();
  const db = await getDb();
  const rows = await db.getAll<{ id: string; set_id: string; on_shelf: number }>(
    `SELECT b.id, b.parent_id AS set_id, fb.id IS NOT NULL AS on_shelf
     FROM books b LEFT JOIN family_books fb ON fb.book_id = b.id AND fb.deleted = 0
     WHERE b.kind = 'volume' AND b.parent_id IN (SELECT value FROM json_each(?))
     ORDER BY b.volume_no`,
    [JSON.stringify(setIds)],
  );
  const volumes = new Map<string, typeof rows>();
  for (const row of rows) volumes.set(row.set_id, [...(volumes.get(row.set_id) ?? []), row]);
  return new Map(
    [...volumes].map(([setId, all]) => {
      const shelved = all.filter((row) => row.on_shelf);
      return [setId, (shelved.length > 0 ? shelved : all).map((row) => row.id)];
    }),
  );
}

/** The sets whose volumes on the shelf are all among these books. */
export async function setsWithin(bookIds: string[]): Promise<string[]> {
  const db = await getDb();
  const rows = await db.getAll<{ id: string }>(
    `SELECT b.parent_id AS id FROM family_books fb JOIN books b ON b.id = fb.book_id
     WHERE fb.deleted = 0 AND b.kind = 'volume' AND b.parent_id IS NOT NULL
     GROUP BY b.parent_id HAVING MIN(b.id IN (SELECT value FROM json_each(?)))`,
    [JSON.stringify(bookIds)],
  );
  return rows.map(({ id }) => id);
}

export async function getSetOfVolume(
  bookId: string,
): Promise<{ id: string; title: string; count: number } | null> {
  const db = await getDb();
  return db.getFirst(
    `SELECT s.id, s.title,
       (SELECT COUNT(*) FROM books v WHERE v.parent_id = s.id AND v.kind = 'volume') AS count
     FROM books b JOIN books s ON s.id = b.parent_id WHERE b.id = ? AND b.kind = 'volume'`,
    [bookId],
  );
}
