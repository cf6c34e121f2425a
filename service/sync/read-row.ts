import { bookColumns, SYNCED_TABLES } from '@/store/schema';

import { bookBehind } from '../books/find-book';
import { type Member } from '../core/callers';
import { type Fields } from '../core/fields';
import { isLost, type Values } from '../core/rows';
import { type Service } from '../core/service';
import { placeLeft } from './gone-places';
import { type State } from './merge-row';
import { withoutGaps } from './storable';
import { TABLES } from './tables';

/** Ten times what the longest field of the app takes. */
const LONGEST_ROW = 20_000;
/** Columns that hold a book's id. A set that a book is filed in mostly is a book, too. */
export const BOOK_IDS = [...new Set(SYNCED_TABLES.flatMap(bookColumns)), 'set_id'];

/** A row as a phone sends it. */
export type SentRow = State & {
  tab: string;
  id: string;
  /** The revision that the phone has seen. */
  clientRev: number;
  /** The service has lost that revision, because a backup was restored. */
  isLost: boolean;
  /** Nothing was changed since. The row is only sent because the service has lost that revision. */
  isAgain: boolean;
  /** The row just as it was sent, with the ids that the phone has for books and children. */
  raw: Fields;
};

/**
 * Reads the columns that a phone may write, with the present ids of books, children and places. A
 * column that would make the row too long counts as not sent. So a row that is already too long can
 * still be changed.
 */
export function readRow(service: Service, who: Member, tab: string, raw: Fields): SentRow {
  const values: Values = {};
  let room = LONGEST_ROW;
  for (const name of [...TABLES[tab].columns, 'created_at']) {
    const value = raw.raw(name);
    const length = value === undefined ? Infinity : JSON.stringify(value).length;
    if (length > room) continue;
    room -= length;
    values[name] = name.endsWith('_id') && (typeof value !== 'string' || !value) ? null : value;
  }
  // A child's device only writes for its own child.
  if (who.childId && TABLES[tab].columns.includes('child_id')) values.child_id = who.childId;
  const clientRev = Number(raw.raw('client_rev')) || 0;
  const lost = isLost(service.db, clientRev);
  return {
    tab,
    id: raw.cut('id', 64),
    clientRev,
    isLost: lost,
    isAgain: lost && raw.raw('again') === true,
    deleted: Boolean(raw.raw('deleted')),
    values: withoutGaps(tab, withPresentIds(service, who, values)),
    raw,
  };
}

/**
 * Replaces ids that have changed since: of books that have become others, also within a plan, and
 * of children that were joined. A deleted place becomes the nearest one above it that is left.
 */
export function withPresentIds(service: Service, who: Member, values: Values): Values {
  const present = { ...values };
  const idNow = (id: unknown) =>
    typeof id === 'string' ? bookBehind(service, who.familyId, id) : id;
  for (const name of BOOK_IDS) {
    if (name in values) present[name] = idNow(values[name]);
  }
  if (values.content) {
    present.content = JSON.parse(JSON.stringify(values.content), (name, value) => {
      if (name === 'swapped_out' && Array.isArray(value)) return value.map(idNow);
      return name === 'book_id' ? idNow(value) : value;
    });
  }
  const { child_id: child, location_id: place } = values;
  if (typeof child === 'string') present.child_id = childBehind(service, who, child);
  if (typeof place === 'string') present.location_id = placeLeft(service, who.familyId, place);
  return present;
}

/** When two families were merged, the child may have been joined with another of the same name. */
export function childBehind({ db }: Service, { familyId }: Member, id: string): string {
  const sql = 'SELECT became FROM child_aliases WHERE family_id = ? AND id = ?';
  return db.get<{ became: string }>(sql, familyId, id)?.became ?? id;
}
