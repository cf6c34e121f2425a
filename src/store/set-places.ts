import { firstPlaceLeft, getParentLocationId, listLocations, PLACE } from './book-places';
import { getDb, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { type Location } from './location-tree';
import { WANTED } from './set-parts';

const SET_PLACE = `(SELECT location_id FROM family_books WHERE book_id = ?)`;

/**
 * Puts a set at a place, or takes its place away. Its books follow if they stood where the set was,
 * or if their own place has been deleted; with `all`, also those that stand elsewhere at home.
 * Books from another lender stay with that lender.
 */
export async function setSetLocation(
  setId: string,
  locationId: string | null,
  all: boolean,
  tx?: Sql,
): Promise<void> {
  await inTransaction(tx, async (db) => {
    await db.run(
      `${WANTED} UPDATE family_books SET location_id = NULL, dirty = 1
       WHERE deleted = 0 AND book_id IN filed AND location_id IS NOT NULL
         AND (location_id IN (?, ${SET_PLACE}) OR location_id NOT IN
           (SELECT id FROM book_locations WHERE deleted = 0 AND (kind = 'lender' OR NOT ?)))`,
      [JSON.stringify([setId]), locationId, setId, Number(all)],
    );
    await db.run(
      `UPDATE family_books SET location_id = ?, dirty = 1 WHERE book_id = ? AND deleted = 0`,
      [locationId, setId],
    );
  });
}

/**
 * Puts a book at a place; a set takes its volumes along. If the book's set stands there already,
 * the book gets no place of its own, so that it follows the set.
 */
export async function fileAt(bookId: string, locationId: string): Promise<void> {
  const withSet = (await getParentLocationId(bookId)) === locationId;
  await setSetLocation(bookId, withSet ? null : locationId, false);
}

/**
 * Puts a scanned book at the place that was chosen for its batch of scans. `places` are a spot, its
 * photo and its bookcase: the first that still exists gets the book.
 */
export async function fileInBatch(bookId: string, places: string[]): Promise<void> {
  const place = await firstPlaceLeft(places);
  if (place) await fileAt(bookId, place);
}

async function countPlaced(setId: string, filter: string, params: string[]): Promise<number> {
  const db = await getDb();
  const row = await db.getFirst<{ count: number }>(
    `${WANTED} SELECT COUNT(*) AS count FROM family_books fb
     JOIN book_locations l ON l.id = fb.location_id AND l.deleted = 0
     WHERE fb.deleted = 0 AND book_id IN filed AND ${filter}`,
    [JSON.stringify([setId]), ...params],
  );
  return row?.count ?? 0;
}

/** How many of the set's books stand at home, but neither with the set nor at `locationId`. */
export const countSetStrays = (setId: string, locationId: string): Promise<number> =>
  countPlaced(setId, `l.kind <> 'lender' AND l.id <> ? AND l.id IS NOT ${SET_PLACE}`, [
    locationId,
    setId,
  ]);

export const countVolumesWithOwnLocation = (setId: string, exceptBookId: string): Promise<number> =>
  countPlaced(setId, `fb.book_id <> ?`, [exceptBookId]);

interface SetLocationGroup {
  /** Null for the books that have no place. */
  location: Location | null;
  count: number;
}

/** Where the books of a set stand, the place with the most books first. */
export async function getSetLocationGroups(setId: string): Promise<SetLocationGroup[] | null> {
  const db = await getDb();
  const [groups, locations] = await Promise.all([
    db.getAll<{ id: string | null; count: number }>(
      `${WANTED} SELECT l.id, COUNT(*) AS count FROM family_books fb
       JOIN books b ON b.id = fb.book_id AND b.kind <> 'set'
       LEFT JOIN book_locations l ON l.id = ${PLACE} AND l.deleted = 0
       WHERE fb.deleted = 0 AND fb.book_id IN filed
       GROUP BY l.id ORDER BY count DESC`,
      [JSON.stringify([setId])],
    ),
    listLocations(),
  ]);
  if (groups.length === 0) return null;
  const byId = new Map(locations.map((location) => [location.id, location]));
  return groups.map(({ id, count }) => ({ location: byId.get(id ?? '') ?? null, count }));
}
