import { getDb, type Sql } from './db';
import { type Location, type LocationChain, locationTree } from './location-tree';
import { FOLLOWED_SET } from './set-parts';

const LOCATION_COLUMNS = `l.id, l.name, l.kind, l.photo_url, l.created_at, l.parent_id, l.role,
  l.region, l.sort_order,
  (SELECT p.location_id FROM location_photos p WHERE p.location_id = l.id) AS local_photo`;

/**
 * All places that aren't deleted, the oldest first. They are sorted by `created_at`, because a sync
 * may bring older places later. Without `kind`, lenders are included.
 */
export async function listLocations(kind: 'home' | null = null): Promise<Location[]> {
  const db = await getDb();
  return db.getAll<Location>(
    `SELECT ${LOCATION_COLUMNS} FROM book_locations l
     WHERE l.deleted = 0 AND l.kind = COALESCE(?, l.kind) ORDER BY l.created_at, l.rowid`,
    [kind],
  );
}

export async function getLocation(id: string): Promise<Location | null> {
  const db = await getDb();
  return db.getFirst<Location>(
    `SELECT ${LOCATION_COLUMNS} FROM book_locations l WHERE l.id = ? AND l.deleted = 0`,
    [id],
  );
}

/** The first of these places that hasn't been deleted. */
export async function firstPlaceLeft(ids: string[]): Promise<string | null> {
  for (const id of ids) if (await getLocation(id)) return id;
  return null;
}

export async function getLocationChain(leaf: Location): Promise<LocationChain> {
  return locationTree(await listLocations()).chainOf(leaf);
}

/**
 * Where a book stands, or whom it is borrowed from: its own place, else that of its set. For a book
 * that has left the shelf, only its own place counts.
 */
export const PLACE = `COALESCE(fb.location_id, (SELECT s.location_id FROM family_books s
  WHERE fb.deleted = 0 AND s.deleted = 0 AND s.book_id = ${FOLLOWED_SET}))`;

/** Whether `l` is the lender of a book `b` with the shelf row `fb`. */
export const LENDS = `l.id = ${PLACE} AND l.deleted = 0 AND l.kind = 'lender'`;

/**
 * Books on the shelf with their places, without the sets themselves. SQLite finds the sets in an
 * index: in a row of `books`, `kind` comes after the long evaluation, so reading it there is slow.
 */
export const PLACED_BOOKS = `SELECT fb.book_id, ${PLACE} AS place
  FROM family_books fb JOIN books b ON b.id = fb.book_id
  WHERE fb.deleted = 0 AND fb.book_id NOT IN (SELECT id FROM books WHERE kind = 'set')`;

/**
 * Finds those of `PLACED_BOOKS` that stand at certain places, without reading the whole shelf. The
 * query has to define these places first, as `there`.
 */
export const STANDING = `
  here AS (SELECT book_id FROM family_books WHERE deleted = 0 AND location_id IN there),
  near AS (SELECT book_id FROM here
    UNION SELECT book_id FROM family_books WHERE set_id IN here
    UNION SELECT id FROM books WHERE parent_id IN here),
  standing AS (SELECT * FROM (${PLACED_BOOKS} AND fb.book_id IN near) WHERE place IN there)`;

interface EffectiveLocation {
  location: Location;
  /** The book has no place of its own, but stands where its set does. */
  inherited: boolean;
  chain: LocationChain;
}

export async function getEffectiveBookLocation(bookId: string): Promise<EffectiveLocation | null> {
  const db = await getDb();
  const row = await db.getFirst<{ place: string | null; inherited: number }>(
    `SELECT ${PLACE} AS place, fb.location_id IS NULL AS inherited
     FROM family_books fb LEFT JOIN books b ON b.id = fb.book_id
     WHERE fb.book_id = ? AND fb.deleted = 0`,
    [bookId],
  );
  const places = row?.place ? await listLocations() : [];
  const location = places.find(({ id }) => id === row?.place);
  if (!row || !location) return null;
  return {
    location,
    inherited: row.inherited === 1,
    chain: locationTree(places).chainOf(location),
  };
}

/** The place that the book itself was given. */
export async function getBookLocation(bookId: string): Promise<Location | null> {
  const db = await getDb();
  return db.getFirst<Location>(
    `SELECT ${LOCATION_COLUMNS} FROM family_books fb
     JOIN book_locations l ON l.id = fb.location_id AND l.deleted = 0
     WHERE fb.book_id = ? AND fb.deleted = 0`,
    [bookId],
  );
}

/** The places that the books themselves were given. */
export async function getOwnLocations(bookIds: string[]): Promise<Map<string, LocationChain>> {
  if (bookIds.length === 0) return new Map();
  const db = await getDb();
  const rows = await db.getAll<{ book_id: string; location_id: string }>(
    `SELECT book_id, location_id FROM family_books WHERE deleted = 0 AND location_id IS NOT NULL
     AND book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
  if (rows.length === 0) return new Map();
  const places = await listLocations();
  const tree = locationTree(places);
  const byId = new Map(places.map((place) => [place.id, place]));
  return new Map(
    rows.flatMap(({ book_id: bookId, location_id: id }) => {
      const place = byId.get(id);
      return place ? [[bookId, tree.chainOf(place)] as const] : [];
    }),
  );
}

/** Null takes the book's own place away. It then stands where its set does. */
export async function setBookLocation(
  bookId: string,
  locationId: string | null,
  tx?: Sql,
): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(
    `UPDATE family_books SET location_id = ?, dirty = 1 WHERE book_id = ? AND deleted = 0`,
    [locationId, bookId],
  );
}

const LIVE_PLACES = `(SELECT id FROM book_locations WHERE deleted = 0)`;

/**
 * Runs `file`, which moves the books to another set. Without a place of their own they stand where
 * their set does. If the new set has no place, they keep the one where they stood before.
 */
export async function keepPlaces(
  bookIds: string[],
  tx: Sql,
  file: () => Promise<unknown>,
): Promise<void> {
  const stood = await tx.getAll(
    `SELECT book_id, place FROM (${PLACED_BOOKS})
     WHERE place IN ${LIVE_PLACES} AND book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
  await file();
  await tx.run(
    `UPDATE family_books SET location_id = lost.place, dirty = 1
     FROM (SELECT fb.id, stood.value ->> 'place' AS place FROM json_each(?) stood
       JOIN family_books fb ON fb.book_id = stood.value ->> 'book_id'
       JOIN books b ON b.id = fb.book_id
       WHERE COALESCE(${PLACE}, '') NOT IN ${LIVE_PLACES}) lost
     WHERE family_books.id = lost.id`,
    [JSON.stringify(stood)],
  );
  await rejoinPlaces(bookIds, tx);
}

/**
 * If a book and its catalogue set have the same place, the book's own place is taken away. So the
 * book moves along with the set.
 */
export async function rejoinPlaces(bookIds: string[], tx: Sql): Promise<void> {
  await tx.run(
    `UPDATE family_books AS fb SET location_id = NULL, dirty = 1
     WHERE deleted = 0 AND book_id IN (SELECT value FROM json_each(?)) AND location_id = (
       SELECT s.location_id FROM books b JOIN family_books s ON s.deleted = 0
         AND s.book_id = ${FOLLOWED_SET} WHERE b.id = fb.book_id)`,
    [JSON.stringify(bookIds)],
  );
}

/** The set that the book stands with, as long as that set is on the shelf, and its place. */
async function followedSet(bookId: string) {
  const db = await getDb();
  return db.getFirst<{ book_id: string; location_id: string | null; kind: string | null }>(
    `SELECT s.book_id, l.id AS location_id, l.kind FROM books b
     LEFT JOIN family_books fb ON fb.book_id = b.id AND fb.deleted = 0
     JOIN family_books s ON s.deleted = 0 AND s.book_id = ${FOLLOWED_SET}
     LEFT JOIN book_locations l ON l.id = s.location_id AND l.deleted = 0
     WHERE b.id = ?`,
    [bookId],
  );
}

export const getFollowedSetId = async (bookId: string): Promise<string | null> =>
  (await followedSet(bookId))?.book_id ?? null;

export const getParentLocationId = async (bookId: string): Promise<string | null> =>
  (await followedSet(bookId))?.location_id ?? null;

export const isSetBorrowed = async (bookId: string): Promise<boolean> =>
  (await followedSet(bookId))?.kind === 'lender';
