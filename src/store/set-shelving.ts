import { SET_NONE } from '@/lib/shelf-fold';

import { restoreFromAway } from './away';
import { keepPlaces, rejoinPlaces } from './book-places';
import { getDb, type Sql } from './db';
import { pruneFamilySet } from './family-sets';
import { Gone } from './gone';
import { inTransaction } from './in-transaction';
import { WANTED } from './set-parts';
import { ensureAllOnShelf } from './shelf';

/** Files books in a set of any kind, on their own (`SET_NONE`) or, with null, with the catalogue. */
export async function setShelfSetId(
  bookIds: string[],
  setId: string | null,
  tx?: Sql,
): Promise<void> {
  if (bookIds.length === 0) return;
  await inTransaction(tx, async (db) => {
    // Books of a set that the other parent has dissolved would lose the one that they were in.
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

/** Files books under a catalogue set, which its own volumes follow anyway. */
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

/** Files the set's further members under it that follow no other set on the shelf. */
const claimLooseMembers = (db: Sql, setId: string) =>
  db.run(
    `UPDATE family_books SET set_id = ?, dirty = 1
     WHERE deleted = 0 AND set_id IS NULL AND book_id IN (
       SELECT m.book_id FROM set_members m JOIN books b ON b.id = m.book_id
       WHERE m.set_id = ? AND b.parent_id IS NOT m.set_id AND NOT EXISTS
         (SELECT 1 FROM family_books p WHERE p.book_id = b.parent_id AND p.deleted = 0))`,
    [setId, setId],
  );

/** Puts volumes on the shelf; `whole` the set with them, and what of it had left. */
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
    // They come to this set, and have stood nowhere before.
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
 * The parts of a set that the family never had, with a yes also those that it has returned. One that
 * somebody has typed in stands there already, under an id of its own.
 */
const NEW_PARTS = `${WANTED} SELECT id FROM books
  WHERE id IN related AND kind <> 'set'
    AND id NOT IN (SELECT book_id FROM family_books
      WHERE deleted = 0 OR away_reason IS NOT 'returned' OR NOT ?)
    AND title NOT IN (SELECT b.title FROM books b JOIN family_books f ON f.book_id = b.id
      WHERE b.meta_source = 'manual' AND f.deleted = 0)`;

/**
 * Puts a book on the shelf as it comes into the house: a new set with its volumes, one that was there
 * before with what had left together with it. A box in the hand isn't empty: where none of its books is
 * at home, those come too that went back one by one.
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
    // At one moment, by which is known later what has come together.
    await ensureAllOnShelf([bookId, ...parts], db, row?.created_at ?? undefined);
    // Wherever they were borrowed from, they have come with the set now, and stand with it.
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
