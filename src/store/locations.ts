/*
 * Reads and changes the tree of bookcases, photos and spots, whose rows all live in
 * `book_locations`. `listShelves` loads the places and the book counts, and lets `locationTree`
 * put them together. Changes mark their rows `dirty`, and deleting sets a flag instead of removing
 * the row. Where several rows depend on each other, as in adding, merging or deleting, the work
 * runs in one transaction. Pictures are kept apart, in `location_photos` or in files, and are
 * saved or dropped along with their place.
 */
import { encodeRegion, parseRegion, type SpotRegion } from '@/lib/spot-region';

import { listLocations, PLACED_BOOKS, STANDING } from './book-places';
import { getDb, newId, type Sql } from './db';
import { mustBeThere, orGone } from './gone';
import { inTransaction } from './in-transaction';
import { dropLocationPhotos, saveLocalPhoto } from './location-photos';
import { locationTree, orderPhotos, type Spot } from './location-tree';

export interface Bookcase {
  id: string;
  name: string;
  created_at: string;
  photos: {
    id: string;
    photo_url: string | null;
    local_photo: string | null;
    /** How many books stand at the photo itself, not at one of its spots. */
    own: number;
    spots: (Spot & { count: number })[];
  }[];
  count: number;
}

/** Every bookcase with its photos, spots and numbers of books, the newest first. */
export async function listShelves(): Promise<Bookcase[]> {
  const db = await getDb();
  const [places, counts] = await Promise.all([
    listLocations('home'),
    db.getAll<{ place: string; count: number }>(
      `SELECT place, COUNT(*) AS count FROM (${PLACED_BOOKS}) WHERE place IS NOT NULL GROUP BY place`,
    ),
  ]);
  // Places without books have no row in `counts`, so lookups fall back to 0.
  const countAt = new Map(counts.map((row) => [row.place, row.count]));
  const tree = locationTree(places);

  // The tree keeps the order of `places`, oldest first, so reversing it puts the newest first.
  return tree
    .bookcases()
    .reverse()
    .map((bookcase) => {
      // Declared outside the loop over the photos, so that counting runs on: after two spots on
      // the first photo, the next photo starts with 3.
      let ordinal = 0;
      const photos = tree.photosOf(bookcase).map((photo) => ({
        id: photo.id,
        photo_url: photo.photo_url,
        local_photo: photo.local_photo,
        own: countAt.get(photo.id) ?? 0,
        spots: tree.spotsOn(photo).flatMap(({ id, name, region: text }) => {
          const region = parseRegion(text);
          // A spot whose region can't be read is dropped before the counter moves, so the numbers
          // shown have no gaps.
          if (!region) return [];
          ordinal += 1;
          return [{ id, name, region, ordinal, count: countAt.get(id) ?? 0 }];
        }),
      }));
      const all = photos.flatMap((photo) => [photo.own, ...photo.spots.map((spot) => spot.count)]);
      const count = all.reduce((sum, one) => sum + one, 0);
      return {
        id: bookcase.id,
        name: bookcase.name,
        created_at: bookcase.created_at,
        photos,
        count,
      };
    });
}

/**
 * A row without a role counts as a bookcase too, while photos, spots and lenders don't.
 */
const IS_BOOKCASE = `kind = 'home' AND (role IS NULL OR role = 'shelf')`;

/**
 * Each name comes once, at the position of its newest row, so using an old name again moves it to
 * the front.
 */
export async function listRecentLocationNames(limit = 3): Promise<string[]> {
  const db = await getDb();
  const rows = await db.getAll<{ name: string }>(
    `SELECT name FROM book_locations WHERE deleted = 0 AND ${IS_BOOKCASE} AND name <> ''
     GROUP BY name ORDER BY MAX(rowid) DESC LIMIT ?`,
    [limit],
  );
  return rows.map((row) => row.name);
}

/** A place with all that hangs below it. */
const SUBTREE = `WITH RECURSIVE
  places(id, depth) AS (
    SELECT ?, 0
    UNION SELECT l.id, depth + 1 FROM places JOIN book_locations l ON l.parent_id = places.id
    WHERE l.deleted = 0 AND depth < 2
  ), there AS (SELECT id FROM places)`;

/**
 * How many books stand at a place or below it, by themselves or with their sets. `exceptIds` are
 * not counted.
 */
export async function countBooksAtLocation(id: string, ...exceptIds: string[]): Promise<number> {
  const db = await getDb();
  // The place itself has depth 0, its photos 1 and their spots 2. The parameters follow the
  // question marks: the first belongs to SUBTREE, the second to the exceptions. Without exceptions
  // the list is `[]`, which excludes nothing.
  const row = await db.getFirst<{ count: number }>(
    `${SUBTREE}, ${STANDING}
     SELECT COUNT(*) AS count FROM standing
     WHERE book_id NOT IN (SELECT value FROM json_each(?))`,
    [id, JSON.stringify(exceptIds)],
  );
  return row?.count ?? 0;
}

/** Adds a bookcase by its first photo. */
export async function createLocation(name: string, photo: string, tx?: Sql): Promise<string> {
  const id = newId();
  // The row and its picture are written in one transaction, so that a bookcase isn't left without
  // its first photo.
  await inTransaction(tx, async (db) => {
    await db.run(`INSERT INTO book_locations (id, name, role, dirty) VALUES (?, ?, 'shelf', 1)`, [
      id,
      name.trim(),
    ]);
    await saveLocalPhoto(db, id, photo);
  });
  return id;
}

/**
 * Puts the photo last. With the keys 0, 1 and 2 it gets 3. If no photo of the bookcase has a key
 * yet, MAX gives NULL and so does the sum, and the photos stay in the order in which they were
 * taken.
 */
export async function addShelfPhoto(bookcaseId: string, photo: string): Promise<string> {
  const id = newId();
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    // Checked inside the transaction, so that the bookcase can't be deleted between the check and
    // the insert.
    await mustBeThere('book_locations', bookcaseId, tx);
    await tx.run(
      `INSERT INTO book_locations (id, role, parent_id, sort_order, dirty)
       VALUES (?, 'photo', ?, (
         SELECT MAX(sort_order) + 1 FROM book_locations
         WHERE deleted = 0 AND (id = ? OR (role = 'photo' AND parent_id = ?))), 1)`,
      [id, bookcaseId, bookcaseId, bookcaseId],
    );
    await saveLocalPhoto(tx, id, photo);
  });
  return id;
}

/**
 * A caller may pass its own `id` to know it beforehand; otherwise each call makes a new one.
 */
export async function createSpot(
  photoId: string,
  region: SpotRegion,
  name = '',
  tx?: Sql,
  id = newId(),
): Promise<string> {
  const db = tx ?? (await getDb());
  await mustBeThere('book_locations', photoId, db);
  await db.run(
    `INSERT INTO book_locations (id, name, role, parent_id, region, dirty)
     VALUES (?, ?, 'spot', ?, ?, 1)`,
    [id, name.trim(), photoId, encodeRegion(region)],
  );
  return id;
}

/**
 * A deleted spot, or a place that isn't a spot, matches no row. The write goes to `orGone` without
 * being awaited first.
 */
export async function updateSpotRegion(id: string, region: SpotRegion): Promise<void> {
  const db = await getDb();
  const write = db.run(
    `UPDATE book_locations SET region = ?, dirty = 1 WHERE id = ? AND role = 'spot' AND deleted = 0`,
    [encodeRegion(region), id],
  );
  await orGone(write);
}

/** A spot may go without a name. */
export async function renameSpot(id: string, name: string): Promise<void> {
  const db = await getDb();
  const write = db.run(
    `UPDATE book_locations SET name = ?, dirty = 1 WHERE id = ? AND role = 'spot' AND deleted = 0`,
    [name.trim(), id],
  );
  await orGone(write);
}

/** Renames any place or lender; a blank name changes nothing. */
export async function renameLocation(id: string, name: string): Promise<void> {
  if (!name.trim()) return;
  const db = await getDb();
  const sql = `UPDATE book_locations SET name = ?, dirty = 1 WHERE id = ? AND deleted = 0`;
  await orGone(db.run(sql, [name.trim(), id]));
}

interface PhotoRow {
  id: string;
  sort_order: number | null;
}

/**
 * The query puts the bookcase's own row first, since `id <> ?` is 0 for it, and the rest by age.
 * `orderPhotos` then moves photos with a `sort_order` to the front. Its sort is stable, so the
 * others keep the query's order.
 */
const shelfPhotoRows = async (db: Sql, bookcaseId: string) =>
  orderPhotos(
    await db.getAll<PhotoRow>(
      `SELECT id, sort_order FROM book_locations
       WHERE deleted = 0 AND (id = ? OR (role = 'photo' AND parent_id = ?))
       ORDER BY id <> ?, created_at, rowid`,
      [bookcaseId, bookcaseId, bookcaseId],
    ),
  );

/**
 * `json_each` gives each id its index in the array as `key`, so `["c","a"]` sets c to 0 and a to
 * 1. IS NOT also compares with NULL, and rows that have the right number already aren't marked
 * `dirty`.
 */
const writePhotoOrder = (db: Sql, photos: PhotoRow[]) =>
  db.run(
    `UPDATE book_locations SET sort_order = wanted.key, dirty = 1 FROM json_each(?) wanted
     WHERE book_locations.id = wanted.value AND sort_order IS NOT wanted.key`,
    [JSON.stringify(photos.map((photo) => photo.id))],
  );

/** Puts the photos in this order; those that are not named follow as they were. */
export async function reorderShelfPhotos(bookcaseId: string, photoIds: string[]): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    const photos = await shelfPhotoRows(tx, bookcaseId);
    // Ids that aren't photos of this bookcase vanish here, as `flatMap` flattens the empty array.
    const named = photoIds.flatMap((id) => photos.find((photo) => photo.id === id) ?? []);
    // `named` holds the same objects as `photos`, so the Set drops the second mention of each:
    // naming c out of a, b, c gives c, a, b.
    await writePhotoOrder(tx, [...new Set([...named, ...photos])]);
  });
}

/**
 * Turns a bookcase that has a single photo into the last photo of another bookcase. Its books and
 * spots stay on that photo.
 */
export async function mergeShelfInto(sourceId: string, targetId: string): Promise<boolean> {
  if (!sourceId || sourceId === targetId) return false;
  return (await getDb()).withTransaction(async (tx) => {
    // Returns a row if the source has further photos, or if the target isn't a live place at home
    // or is a spot. `IS NOT 'spot'` also accepts a role of NULL, which `<>` wouldn't.
    const refused = await tx.getFirst(
      `SELECT 1 WHERE EXISTS (SELECT 1 FROM book_locations
           WHERE parent_id = ? AND role = 'photo' AND deleted = 0)
         OR NOT EXISTS (SELECT 1 FROM book_locations
           WHERE id = ? AND deleted = 0 AND kind = 'home' AND role IS NOT 'spot')`,
      [sourceId, targetId],
    );
    if (refused) return false;
    const photos = await shelfPhotoRows(tx, targetId);
    // Numbers the target's photos from 0 without gaps, so that `photos.length` is the next free
    // number. Photos without a number would otherwise sort behind the new one.
    await writePhotoOrder(tx, photos);
    const { changes } = await tx.run(
      `UPDATE book_locations SET role = 'photo', parent_id = ?, name = '', sort_order = ?, dirty = 1
       WHERE id = ? AND deleted = 0 AND kind = 'home' AND role IS NOT 'spot'`,
      [targetId, photos.length, sourceId],
    );
    // No row changes if the source is deleted, a spot or a lender, and the result is false then.
    return changes > 0;
  });
}

/**
 * Deletes a place with what hangs below it. The books of a spot or photo move up to the photo or
 * bookcase that it belonged to; those of a bookcase have no place then.
 */
export async function deleteLocation(id: string, tx?: Sql): Promise<void> {
  await inTransaction(tx, async (db) => {
    // Has to come before the update that sets `deleted`, because SUBTREE follows live rows only.
    const places = await db.getAll<{ id: string }>(`${SUBTREE} SELECT id FROM there`, [id]);
    const gone = places.map((place) => place.id);
    const ids = JSON.stringify(gone);
    // `above` is the deleted place itself, and all books in its subtree go to its parent: those at
    // a spot of a deleted photo go straight to the bookcase. A bookcase doesn't match the
    // condition on `role`, so its books keep the id of the deleted row.
    await db.run(
      `UPDATE family_books SET location_id = above.parent_id, dirty = 1
       FROM book_locations above
       WHERE above.id = ? AND above.role IN ('photo', 'spot') AND above.parent_id IS NOT NULL
         AND family_books.deleted = 0 AND location_id IN (SELECT value FROM json_each(?))`,
      [id, ids],
    );
    await db.run(
      `UPDATE book_locations SET deleted = 1, dirty = 1 WHERE id IN (SELECT value FROM json_each(?))`,
      [ids],
    );
    await dropLocationPhotos(db, gone);
  });
}
