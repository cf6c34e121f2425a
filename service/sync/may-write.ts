import { onShelf, wasRead } from '../books/shelf';
import { isManager, may, type Member } from '../core/callers';
import { type Db } from '../core/database';
import { EVERYBODY, getRow, type Row, type Values, valuesOf } from '../core/rows';
import { type Service } from '../core/service';
import { isAllowed } from '../family/rights';
import { TABLES } from './tables';

export const isEverybodys = ({ db }: Service, tab: string, id: unknown): boolean =>
  typeof id === 'string' && Boolean(getRow(db, EVERYBODY, tab, id));

/**
 * What the sender may write of a row: all that was sent, only what follows from a change of its
 * book or child, or nothing.
 */
export function writable(
  service: Service,
  who: Member,
  tab: string,
  target: Row | undefined,
  { sent, deleted }: { sent: Values; deleted: boolean },
): Values | null {
  if (tab === 'children' && deleted && !isManager(who)) return null;
  if (mayWrite(service, who, tab, target, sent)) return sent;
  // Somebody who may not write a row can't bring it back after it was deleted, either.
  if (!target || target.deleted || !isInSight(who, target)) return null;
  if (deleted) return endsWithBook(service, who, target) ? {} : null;
  return following(service, who, target, sent);
}

function mayWrite(
  service: Service,
  who: Member,
  tab: string,
  target: Row | undefined,
  sent: Values,
): boolean {
  const { grownUp, child } = TABLES[tab];
  if (tab === 'book_list_items' && isEverybodys(service, 'book_lists', sent.list_id)) return false;
  if (target && !(isInSight(who, target) && isOpenTo(service, who, target))) return false;
  if (!who.childId) return grownUp(who);
  return child === 'always' || (child !== 'never' && isAllowed(service, who, child));
}

/** A child's device doesn't get the rows of other children. */
const isInSight = (who: Member, { tab, child_id: childId }: Row): boolean =>
  !who.childId || !TABLES[tab].perChild || !childId || childId === who.childId;

/**
 * Whether the sender may change a row in spite of its author. Managers may change all readings, and
 * other grown-ups those without an author. A child's notes belong to that child alone, but
 * grown-ups may change each other's.
 */
function isOpenTo({ db }: Service, who: Member, row: Row): boolean {
  const author = (valuesOf(row).user_id as string | null) ?? null;
  if (author === who.userId) return true;
  if (row.tab === 'reading_logs') return isManager(who) || (!author && !who.childId);
  if (row.tab !== 'family_notes') return true;
  const isChilds = `SELECT 1 FROM members WHERE family_id = ? AND user_id = ? AND role = 'child'`;
  return !who.childId && !db.get(isChilds, who.familyId, author);
}

/**
 * Whether somebody who may not write a row may still delete it because of its book. If a book is
 * removed from the shelf, its readings may be deleted with it. A book that was read is no longer
 * picked for a plan.
 */
function endsWithBook(service: Service, who: Member, { tab, book_id: bookId }: Row): boolean {
  if (!bookId) return false;
  const about = [service.db, who.familyId, bookId] as const;
  if (tab === 'plan_picks') {
    return (who.childId !== null || may(who, 'log')) && (wasRead(...about) || isReadSet(...about));
  }
  return tab === 'reading_logs' && !who.childId && may(who, 'inventory') && !onShelf(...about);
}

/** A set that was picked counts as read when any of its books was read. */
const isReadSet = (db: Db, familyId: string, setId: string): boolean =>
  db
    .all<{ id: string }>(
      `SELECT b.id FROM rows r JOIN books b ON b.id = r.book_id
       WHERE r.family_id = ? AND r.tab = 'family_books'
         AND (b.parent_id = ? OR r.data ->> 'set_id' = ?)`,
      ...[familyId, setId, setId],
    )
    .some(({ id }) => wasRead(db, familyId, id));

/**
 * What may still change in a row that the sender may not write: its book, if that has become
 * another one, and the child of readings from before the family had one.
 */
function following(service: Service, who: Member, target: Row, sent: Values): Values | null {
  const follows: Values = {};
  const { book_id: bookId, child_id: childId } = sent;
  const isOther = bookId && bookId !== target.book_id;
  if (isOther && isAllowed(service, who, 'inventory')) follows.book_id = bookId;
  const isNobodys = target.tab === 'reading_logs' && !target.child_id;
  if (isNobodys && childId && !who.childId) follows.child_id = childId;
  return Object.keys(follows).length ? follows : null;
}
