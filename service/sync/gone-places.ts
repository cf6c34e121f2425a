import { getRow, patchRow, textOrNull, valuesOf, writeRow } from '../core/rows';
import { type Service } from '../core/service';

/**
 * Whether places or books on the shelf have changed since the phone's cursor. All earlier changes
 * were looked at before any phone got them.
 */
const HAS_NEWS = `SELECT 1 FROM rows
  WHERE family_id = ? AND rev > ? AND tab IN ('book_locations', 'family_books') LIMIT 1`;

/** Spots that somebody drew on a photo while somebody else deleted it. */
const LEFT_SPOTS = `
  SELECT spot.id FROM rows spot
  JOIN rows photo ON photo.family_id = spot.family_id AND photo.tab = spot.tab
    AND photo.id = spot.data ->> 'parent_id' AND photo.deleted = 1
  WHERE spot.family_id = ? AND spot.tab = 'book_locations' AND spot.deleted = 0
    AND spot.data ->> 'role' = 'spot'`;

/**
 * How far to go up from a deleted place. The app goes up five steps. Without a limit, a thousand
 * places within each other would hold up everybody.
 */
const MOST_STEPS = 8;

/** Books whose place is gone, each with the nearest one above it that is still there. */
const LEFT_BOOKS = `
  WITH RECURSIVE above (family_id, book, place, steps) AS (
    SELECT family_id, id, data ->> 'location_id', 0 FROM rows
    WHERE family_id = ? AND tab = 'family_books' AND deleted = 0
    UNION
    SELECT above.family_id, book, gone.data ->> 'parent_id', steps + 1 FROM above
    JOIN rows gone ON gone.family_id = above.family_id AND gone.tab = 'book_locations'
      AND gone.id = place AND gone.deleted = 1
    WHERE steps < ${MOST_STEPS}
  )
  SELECT book, place FROM above
  JOIN rows there ON there.family_id = above.family_id AND there.tab = 'book_locations'
    AND there.id = place AND there.deleted = 0
  WHERE steps > 0`;

/**
 * The place itself, or the nearest one above it that isn't deleted. If the whole bookcase is gone,
 * returns the topmost place, so that all places of that bookcase count as the same one.
 */
export function placeLeft({ db }: Service, familyId: string, id: string): string {
  let place = id;
  for (let steps = 0; steps < MOST_STEPS; steps += 1) {
    const row = getRow(db, familyId, 'book_locations', place);
    const above = row?.deleted && textOrNull(valuesOf(row).parent_id);
    if (!above) break;
    place = above;
  }
  return place;
}

/**
 * A phone that deletes a spot or a photo moves its books to the place above, as far as it knows of
 * them. Others may have put more books there, or may still do so before they hear of it. This moves
 * those as well. If the whole bookcase is gone, its books have no place.
 */
export function leaveGonePlaces(service: Service, familyId: string, since: number): void {
  const { db } = service;
  if (!db.get(HAS_NEWS, familyId, since)) return;
  for (const { id } of db.all<{ id: string }>(LEFT_SPOTS, familyId)) {
    const spot = valuesOf(getRow(db, familyId, 'book_locations', id)!);
    writeRow(service, familyId, 'book_locations', id, spot, { deleted: true });
  }
  for (const { book, place } of db.all<{ book: string; place: string }>(LEFT_BOOKS, familyId)) {
    patchRow(service, familyId, 'family_books', book, { location_id: place });
  }
}
