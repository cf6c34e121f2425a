import { SET_NONE } from '@/lib/shelf-fold';

import { restoreFromAway } from './away';
import { keepPlaces, rejoinPlaces } from './book-places';
import { getDb, type Sql } from './db';
import { pruneFamilySet } from './family-sets';
import { Gone } from './gone';
import { inTransaction } from './in-transaction';
import { WANTED } from './set-parts';
import { ensureAllOnShelf } from './shelf';

/** Files books in a set, on their own (`SET_NONE`), or, with null, where the catalogue has them. */
export async function setShelfSetId(
  bookIds: string[],
  setId: string | null,
  tx?: Sql,
): Promise<void> {
  if (bookIds.length === 0) return;
  await inTransaction(tx, async (db) => {
    // The other parent may have dissolved this set. Filed there, the books would lose the set that
    // they are in, and be in none.
    const gone = `SELECT 1 FROM family_sets WHERE id = ? AND deleted = 1`;
    if (await db.getFirst(gone, [setId])) throw new Gone();
    await keepPlaces(bookIds, db, () =>
      db.run(
        `UPDATE family_books SET set_id = ?, dirty = 1
         WHERE book_id IN (SELECT value FROM json_each(?))`,
        [setId, JSON.stringify(bookIds)],
      ),
    );
  });
}

export async function getShelfSetId(bookId: string): Promise<string | null> {
  const db = await getDb();
  const row = await db.getFirst<{ set_id: string | null }>(
    `SELECT set_id FROM family_books WHERE book_id = ?`,
    [bookId],
  );
  return row?.set_id ?? null;
}

export const isShelvedAlone = async (bookId: string): Promise<boolean> =>
  (await getShelfSetId(bookId)) === SET_NONE;

/** Files books under a catalogue set. The set's own volumes belong to it without being filed. */
export async function assignToCatalogSet(
  setId: string,
  bookIds: string[],
  tx?: Sql,
): Promise<void> {
  if (bookIds.length === 0) return;
  await inTransaction(tx, (db) => keepPlaces(bookIds, db, () => assign(db, setId, bookIds)));
}

async function assign(db: Sql, setId: string, bookIds: string[]): Promise<void> {
  const wanted = JSON.stringify(bookIds);
  const left = await db.getAll<{ set_id: string }>(
    `${WANTED} SELECT DISTINCT set_id FROM family_books
     WHERE book_id IN wanted AND set_id NOT IN (?, ?)`,
    [wanted, SET_NONE, setId],
  );
  await db.run(
    `${WANTED} UPDATE family_books SET set_id = assigned.set_id, dirty = 1
     FROM (SELECT wanted.book_id,
             CASE WHEN b.id IS NOT NULL AND b.parent_id IS NOT ? THEN ? END AS set_id
           FROM wanted LEFT JOIN books b ON b.id = wanted.book_id) assigned
     WHERE family_books.book_id = assigned.book_id
       AND COALESCE(family_books.set_id, '') <> COALESCE(assigned.set_id, '')`,
    [wanted, setId, setId],
  );
  for (const { set_id: formerId } of left) await pruneFamilySet(formerId, db);
}

/**
 * Files books on the shelf under this set if the catalogue counts them among it, although they
 * aren't its own volumes. Leaves out books that are filed already, and volumes of another set that
 * is at home.
 */
const claimLooseMembers = (db: Sql, setId: string) =>
  db.run(
    `UPDATE family_books SET set_id = ?, dirty = 1
     WHERE deleted = 0 AND set_id IS NULL AND book_id IN (
       SELECT m.book_id FROM set_members m JOIN books b ON b.id = m.book_id
       WHERE m.set_id = ? AND b.parent_id IS NOT m.set_id AND NOT EXISTS
         (SELECT 1 FROM family_books p WHERE p.book_id = b.parent_id AND p.deleted = 0))`,
    [setId, setId],
  );

/** Puts volumes on the shelf; with `whole`, also the set and what had left together with it. */
export async function shelveSetVolumes(
  setId: string,
  volumeIds: string[],
  whole: boolean,
  tx?: Sql,
): Promise<void> {
  if (!whole && volumeIds.length === 0) return;
  await inTransaction(tx, async (db) => {
    if (whole) await restoreFromAway(setId, db);
    await ensureAllOnShelf(volumeIds, db);
    // Not through `keepPlaces`: the volumes have only just come, and stood with no other set.
    await assign(db, setId, volumeIds);
    await rejoinPlaces(volumeIds, db);
    if (whole) await claimLooseMembers(db, setId);
    const alone = await db.getAll<{ book_id: string }>(
      `SELECT book_id FROM family_books
       WHERE set_id = ? AND book_id IN (SELECT id FROM books WHERE parent_id = ?)`,
      [SET_NONE, setId],
    );
    await setShelfSetId(
      alone.map((row) => row.book_id),
      null,
      db,
    );
    if (whole) return;
    // With a volume back at home, the set as such is no longer returned, given away or lost.
    await db.run(
      `UPDATE family_books SET away_reason = NULL, away_at = NULL, dirty = 1
       WHERE book_id = ? AND deleted = 1 AND away_reason IS NOT NULL`,
      [setId],
    );
  });
}

/**
 * The parts of a set that the family has never had; if the second parameter is true, also those
 * that it has returned. A part with the title of a typed book on the shelf is left out: it is that
 * same book, under another id.
 */
const NEW_PARTS = `${WANTED} SELECT id FROM books
  WHERE id IN related AND kind <> 'set'
    AND id NOT IN (SELECT book_id FROM family_books
      WHERE deleted = 0 OR away_reason IS NOT 'returned' OR NOT ?)
    AND title NOT IN (SELECT b.title FROM books b JOIN family_books f ON f.book_id = b.id
      WHERE b.meta_source = 'manual' AND f.deleted = 0)`;

/**
 * Puts a book on the shelf when it comes into the house. A new set brings its volumes, and one that
 * was here before brings what had left together with it. If none of its books was at home, the ones
 * that were returned one by one come back, too: a box that somebody holds in their hands isn't
 * empty.
 */
export async function bringHome(bookId: string, tx?: Sql): Promise<void> {
  await inTransaction(tx, async (db) => {
    const row = await db.getFirst<{ deleted: number; created_at: string | null }>(
      `SELECT deleted, created_at FROM family_books WHERE book_id = ?`,
      [bookId],
    );
    const wanted = JSON.stringify([bookId]);
    const held = await db.getFirst(
      `${WANTED} SELECT 1 FROM family_books WHERE deleted = 0 AND book_id IN related`,
      [wanted],
    );
    if (row?.deleted) await restoreFromAway(bookId, db);
    if (row && held) return;
    const found = await db.getAll<{ id: string }>(NEW_PARTS, [wanted, Number(!held)]);
    const parts = found.map(({ id }) => id);
    if (row && parts.length === 0) return;
    // All get the same `created_at`, which tells later that they have come together.
    await ensureAllOnShelf([bookId, ...parts], db, row?.created_at ?? undefined);
    // These books may still have the place or lender of an earlier time. They have come with the
    // set now, and stand where it does.
    await db.run(
      `UPDATE family_books SET location_id = NULL, dirty = 1
       WHERE location_id IS NOT NULL AND book_id IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(parts)],
    );
    await shelveSetVolumes(bookId, parts, true, db);
  });
}

/** Whether the family has the set, or something of it besides this book. */
export async function setIsMine(
  setId: string,
  bookId: string,
  includeLooseVolumes: boolean,
): Promise<boolean> {
  const db = await getDb();
  const found = await db.getFirst(
    `SELECT 1 WHERE EXISTS (SELECT 1 FROM family_books WHERE book_id = ? AND deleted = 0)
       OR EXISTS (SELECT 1 FROM family_books WHERE set_id = ? AND book_id <> ? AND deleted = 0)
       OR (? AND EXISTS (SELECT 1 FROM books v CROSS JOIN family_books f ON f.book_id = v.id
         WHERE v.parent_id = ? AND v.kind = 'volume' AND v.id <> ?
           AND f.set_id IS NULL AND f.deleted = 0))`,
    [setId, setId, bookId, Number(includeLooseVolumes), setId, bookId],
  );
  return found !== null;
}
