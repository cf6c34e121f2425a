import { SET_NONE } from '@/lib/shelf-fold';

import { type Db } from '../core/database';
import { getRow, textOrNull, type Values, valuesOf } from '../core/rows';
import { getBook } from './catalogue';
import { shelfRow } from './shelf';

/** The boxed set that a book stands with; null if it stands alone, or in a set that the family has made. */
function followedSet(db: Db, familyId: string, { book_id: bookId, set_id }: Values) {
  const setId = textOrNull(set_id);
  if (setId === SET_NONE) return null;
  if (setId && getRow(db, familyId, 'family_sets', setId)?.deleted === 0) return null;
  if (setId && getBook(db, setId)?.kind === 'set') return setId;
  return getBook(db, textOrNull(bookId) ?? '')?.parent_id ?? null;
}

/** Where a book on the shelf stands, or whom it is borrowed from; its set's place if it has none. */
export function placeOf(db: Db, familyId: string, values: Values): string | null {
  const own = textOrNull(values.location_id);
  if (own) return own;
  const setId = followedSet(db, familyId, values);
  const set = setId && shelfRow(db, familyId, setId);
  return set && !set.deleted ? textOrNull(valuesOf(set).location_id) : null;
}
