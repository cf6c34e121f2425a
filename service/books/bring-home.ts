import { SET_NONE } from '@/lib/shelf-fold';

import { type Member } from '../core/callers';
import { patchRow, type Row, textOrNull, type Values, valuesOf, writeRow } from '../core/rows';
import { newId, type Service } from '../core/service';
import { replaceAnyEdition } from './same-book/any-edition';
import { makeKnown } from './catalogue';
import { bookBehind } from './find-book';
import { partsOf } from './set-parts';
import { onShelf, shelfRow, shelve } from './shelf';

/** A volume that somebody has typed in stands there already, under an id of its own. */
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

/** Whether some of the set's books came at the same moment: who knows them has sent them along. */
export function cameWithParts(service: Service, familyId: string, setId: string): boolean {
  const cameAt = (id: string) => {
    const row = shelfRow(service.db, familyId, id);
    return row && valuesOf(row).created_at;
  };
  return partsOf(service.db, familyId, setId).some(({ id }) => cameAt(id) === cameAt(setId));
}

/** The volumes that the family never had come at the set's moment: by that phones know later what came together. */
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
 * With a set come the volumes that the family never had, and where it has none of them at home also those
 * that it had returned; what else it took off its shelf stays off.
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
      // Wherever it was borrowed from, it has come with the set now, and stands with it.
      patchRow(service, familyId, 'family_books', row.id, { set_id, location_id: null });
      continue;
    }
    // One that stood by itself does so no longer; a guest may stand with a set of its own.
    const hasOwnSet = homeId && onShelf(db, familyId, homeId);
    const joins = isGuest ? !row.deleted && !filed && !hasOwnSet : filed === SET_NONE;
    if (joins) patchRow(service, familyId, 'family_books', row.id, { set_id });
  }
  bringNewVolumes(service, familyId, setId);
}

/** What had left the shelf together with the set comes back with it, and stands with it. */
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

/** The books of a set that is scanned again, which was away until then as `left`, or stood there empty. */
export function bringAgain(service: Service, familyId: string, setId: string, left?: Values): void {
  const fillsIt = isEmpty(service, familyId, setId);
  if (left) bringBack(service, familyId, setId, left);
  if (fillsIt) bringVolumes(service, familyId, setId, true);
}

/**
 * Puts a book on the shelf as it comes into the house, a set with its volumes; false when it was there, perhaps
 * under its title alone. With `isAsked` the family is asked about each volume that it had returned.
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
