import { SET_NONE } from '@/lib/shelf-fold';

import { type Member } from '../core/callers';
import { patchRow, type Row, textOrNull, type Values, valuesOf, writeRow } from '../core/rows';
import { newId, type Service } from '../core/service';
import { replaceAnyEdition } from './same-book/any-edition';
import { makeKnown } from './catalogue';
import { bookBehind } from './find-book';
import { partsOf } from './set-parts';
import { onShelf, shelfRow, shelve } from './shelf';

/**
 * Finds a book at home whose title the family has typed, and which has the same title as a volume. It
 * is that volume: if the volume were shelved, too, the book would be there twice.
 */
const TYPED = `SELECT 1 FROM books b CROSS JOIN rows r ON r.book_id = b.id
  WHERE b.title_key = ? AND b.meta_source = 'manual'
    AND r.family_id = ? AND r.tab = 'family_books' AND r.deleted = 0`;

const LEFT_TOGETHER = `SELECT r.* FROM rows r JOIN books b ON b.id = r.book_id
  WHERE r.family_id = ?1 AND r.tab = 'family_books' AND r.deleted = 1
    AND r.data ->> 'away_reason' IS ?2 AND r.data ->> 'away_at' = ?3
    AND COALESCE(r.data ->> 'set_id', b.parent_id) = ?4`;

const isEmpty = ({ db }: Service, familyId: string, setId: string): boolean =>
  !partsOf(db, familyId, setId).some(({ id }) => onShelf(db, familyId, id));

/** Whether the family has ever had one of the set's books. */
export const hadParts = (service: Service, familyId: string, setId: string): boolean =>
  partsOf(service.db, familyId, setId).some(({ id }) => shelfRow(service.db, familyId, id));

/**
 * Whether some of the set's books came to the shelf at the same moment as the set. If so, the phone
 * that sent the set knew its books, and has sent them along.
 */
export function cameWithParts(service: Service, familyId: string, setId: string): boolean {
  const cameAt = (id: string) => {
    const row = shelfRow(service.db, familyId, id);
    return row && valuesOf(row).created_at;
  };
  return partsOf(service.db, familyId, setId).some(({ id }) => cameAt(id) === cameAt(setId));
}

/**
 * Shelves those books of a set that the family never had, with the set's own `created_at`. Phones tell
 * by that date what came together, for example when a scan is taken back.
 */
export function bringNewVolumes(service: Service, familyId: string, setId: string): void {
  const { db } = service;
  const { created_at } = valuesOf(shelfRow(db, familyId, setId)!);
  for (const { id, title_key, parent_id: homeId } of partsOf(db, familyId, setId)) {
    if (shelfRow(db, familyId, id) || db.get(TYPED, title_key, familyId)) continue;
    makeKnown(db, familyId, id);
    const values = { book_id: id, set_id: homeId === setId ? null : setId, created_at };
    writeRow(service, familyId, 'family_books', newId(service), values);
  }
}

/**
 * Shelves the volumes that come with a set: those that the family never had and, with `fillsIt`, also
 * those that it had returned. `fillsIt` is true by default if none of the volumes is at home. Volumes
 * that left for another reason stay away.
 */
export function bringVolumes(
  service: Service,
  familyId: string,
  setId: string,
  fillsIt = isEmpty(service, familyId, setId),
): void {
  const { db } = service;
  for (const { id, parent_id: homeId } of partsOf(db, familyId, setId)) {
    const row = shelfRow(db, familyId, id);
    if (!row) continue;
    const isGuest = homeId !== setId;
    const set_id = isGuest ? setId : null;
    const { away_reason: reason, set_id: filed } = valuesOf(row);
    if (fillsIt && row.deleted && reason === 'returned') {
      shelve(service, { familyId }, id);
      // The volume's old place may be the lender that it went back to. Without a place, the volume
      // stands where the set does.
      patchRow(service, familyId, 'family_books', row.id, { set_id, location_id: null });
      continue;
    }
    // A volume that the family kept apart joins its set. A book of a gift box stays where it is if the
    // family has filed it elsewhere, or has the book's own set at home.
    const hasOwnSet = homeId && onShelf(db, familyId, homeId);
    const joins = isGuest ? !row.deleted && !filed && !hasOwnSet : filed === SET_NONE;
    if (joins) patchRow(service, familyId, 'family_books', row.id, { set_id });
  }
  bringNewVolumes(service, familyId, setId);
}

/**
 * Brings back the books that had left the shelf together with the set. Those that were at the set's
 * place get none of their own, so that they stand wherever the set does.
 */
function bringBack(service: Service, familyId: string, setId: string, left: Values): void {
  const { away_reason: reason, away_at: at, location_id: place } = left;
  const along = service.db.all<Row>(
    LEFT_TOGETHER,
    familyId,
    textOrNull(reason),
    textOrNull(at),
    setId,
  );
  for (const row of along) {
    shelve(service, { familyId }, row.book_id!);
    if (valuesOf(row).location_id !== place) continue;
    patchRow(service, familyId, 'family_books', row.id, { location_id: null });
  }
}

/**
 * Brings the books of a set that the family has had before, and that comes again. `left` is what the
 * set's shelf row said while it was away; without it the set is at home, perhaps empty.
 */
export function bringAgain(service: Service, familyId: string, setId: string, left?: Values): void {
  const fillsIt = isEmpty(service, familyId, setId);
  if (left) bringBack(service, familyId, setId, left);
  if (fillsIt) bringVolumes(service, familyId, setId, true);
}

/**
 * Puts a book on the shelf as it comes into the house, a set with its volumes. False when the book was
 * at home already, even if only its title was known. With `isAsked`, a new set doesn't bring back
 * volumes that the family had returned, since the family is asked about each of them.
 */
export function bringHome(
  service: Service,
  { familyId }: Pick<Member, 'familyId'>,
  broughtId: string,
  isAsked = false,
): boolean {
  if (!onShelf(service.db, familyId, broughtId)) {
    replaceAnyEdition(service, familyId, broughtId);
  }
  const bookId = bookBehind(service, familyId, broughtId);
  const before = shelfRow(service.db, familyId, bookId);
  const isComing = before?.deleted !== 0;
  if (isComing) shelve(service, { familyId }, bookId);
  if (before) bringAgain(service, familyId, bookId, isComing ? valuesOf(before) : undefined);
  else bringVolumes(service, familyId, bookId, !isAsked && isEmpty(service, familyId, bookId));
  return isComing;
}
