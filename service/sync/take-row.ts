import { makeKnown } from '../books/catalogue';
import { placeOf } from '../books/place';
import { isManager, type Member } from '../core/callers';
import { type Fields } from '../core/fields';
import { leavePhoto } from '../core/leave-photo';
import { fillRow, findTwin, getRow, type Row, textOrNull, valuesOf, writeRow } from '../core/rows';
import { keepShutOut } from '../family/child-devices';
import { isRepeated } from './is-repeated';
import { knownTo } from './known-to';
import { isEverybodys, writable } from './may-write';
import { isAsSent, isSame, mergeRow, type State } from './merge-row';
import { type Push, reachedRev } from './pushes';
import { BOOK_IDS, childBehind, readRow, type SentRow } from './read-row';
import { isHidden, settle } from './settle';
import { isStorable } from './storable';
import { TABLES } from './tables';
import { keepLost, keepSent, presentState, stateOf } from './versions';

/** Writes into the family's row what was changed on the phone, and tells the phone what came of it. */
export function takeRow(push: Push, tab: string, raw: Fields): void {
  const { service, who } = push;
  const sent = readRow(service, who, tab, raw);
  const joined = joinedRow(push, sent);
  if (joined) return fillJoined(push, sent, joined);

  const existing = getRow(service.db, who.familyId, tab, sent.id);
  const twin = findTwin(service.db, who.familyId, tab, sent.id, sent.values);
  // The twin is another row for the same book or child. If the sent row exists as well, its change
  // only goes to the twin when the row was deleted because its book had become the twin's.
  const isDouble = existing && twin && (!existing.deleted || sent.deleted);
  if (isDouble || isEverybodys(service, tab, sent.id)) return giveBack(push, sent);
  const row = twin ?? existing ?? null;
  const merged = isRepeated(push, sent, row) ? null : merge(push, sent, row);
  // Somebody else has deleted the row while it was changed on this phone.
  if (merged?.deleted && !sent.deleted) return giveBack(push, sent);
  if (merged && tab === 'book_locations' && hangsOnItself(push, sent.id, merged)) {
    return giveBack(push, sent);
  }
  const now = merged ? store(push, sent, row, merged) : row;
  if (!now) return giveBack(push, sent);
  // Notes that the lost row is back, unless this phone was only allowed to bring a part of it. Then
  // another phone may still bring the rest.
  const isPartly = merged && !isAsSent(TABLES[tab].columns, merged, stateOf(now));
  if (sent.isLost && !(sent.isAgain && isPartly)) keepLost(service.db, now, sent);
  answer(push, sent, now);
}

function merge(push: Push, sent: SentRow, row: Row | null): State | null {
  const known = knownTo(push, sent, row);
  const stored = row && presentState(push, row);
  const isUnaware = row?.id !== sent.id && !(known && sent.clientRev);
  if (stored && isUnaware && sent.deleted && !hasLeft(push, sent, stored)) return null;
  return mergeRow(TABLES[sent.tab], { sent, known, stored });
}

/**
 * A phone has scanned a book that the family already had, without knowing that, and has deleted its
 * own row again. Whether the family's book has left the shelf as well: it stays if only the scan
 * was taken back, or if a borrowed copy was returned to a lender who hasn't lent the family's book.
 */
function hasLeft(push: Push, { isAgain, values }: SentRow, stored: State): boolean {
  const { service, who, unheard } = push;
  const { away_reason: reason, location_id: place } = values;
  // The family's book had left before, and is only back because of this phone's scan.
  if (unheard.shelved.includes(stored.values.book_id)) return true;
  // This row was deleted some time ago, and is only sent again because the service has lost it. The
  // family may have got its present book since.
  if (isAgain || !reason) return false;
  return reason !== 'returned' || place === placeOf(service.db, who.familyId, stored.values);
}

/**
 * Goes up from a place, step by step. It stops after a hundred steps, since a phone might send
 * thousands of places within each other. Without CROSS, SQLite would read all places for each step.
 */
const ABOVE = `
  WITH RECURSIVE above (place) AS (
    SELECT ?
    UNION SELECT data ->> 'parent_id' FROM above
    CROSS JOIN rows ON family_id = ? AND tab = 'book_locations' AND id = place AND deleted = 0
    LIMIT 100
  )
  SELECT 1 FROM above WHERE place = ?`;

/**
 * Whether a place would lie within itself. A bookcase that is put into another one becomes a photo
 * of that one. If two parents each put one of two bookcases into the other, both would be photos,
 * and none a bookcase.
 */
const hangsOnItself = ({ service, who }: Push, id: string, { deleted, values }: State): boolean =>
  !deleted && !!service.db.get(ABOVE, textOrNull(values.parent_id), who.familyId, id);

/**
 * Adds the family's row to the answer. If there is none, the phone is told to delete its own.
 */
const giveBack = ({ pushed }: Push, { tab, id, values }: SentRow, rowId = id) =>
  void pushed.back.push([tab, rowId, values]);

/**
 * When two families became one, a child that both had was joined. If the phone sends the profile or
 * goals that ended with this, returns the row that was kept.
 */
function joinedRow({ service, who }: Push, { tab, id, values, raw }: SentRow): Row | null {
  const named = tab === 'children' ? id : tab === 'goals' && raw.cut('child_id', 64);
  const child = named && childBehind(service, who, named);
  if (!child || child === named) return null;
  // The kept profile counts even if it was deleted since. Otherwise the child would come back under
  // its former id, and without its readings.
  if (tab === 'children') return getRow(service.db, who.familyId, tab, child) ?? null;
  const goals = findTwin(service.db, who.familyId, tab, id, values);
  return goals?.deleted ? null : goals;
}

/** The row that was kept only gets what it lacks. */
function fillJoined(push: Push, sent: SentRow, joined: Row): void {
  const { service, who } = push;
  const { tab, values, deleted } = sent;
  if (!deleted && writable(service, who, tab, joined, { sent: values, deleted })) {
    fillRow(service, who.familyId, tab, joined.id, values);
  }
  giveBack(push, sent, joined.id);
}

/**
 * Whether the sender may bring back a lost row. Only managers can sign for others. Anybody else
 * would become the author of the row, so it has to come from its real author's phone.
 */
const maySign = (who: Member, { values }: SentRow): boolean =>
  isManager(who) || !values.user_id || values.user_id === who.userId;

/**
 * Writes the row, and returns it as it is then. Null if the sender may not write it, or if phones
 * couldn't store it.
 */
function store(push: Push, sent: SentRow, row: Row | null, merged: State): Row | null {
  const { service, who, pushed } = push;
  const { tab } = sent;
  const { deleted } = merged;
  if (!row && sent.isAgain && !maySign(who, sent)) return null;
  const written = writable(service, who, tab, row ?? undefined, { sent: merged.values, deleted });
  if (!written) return null;
  const before = row && valuesOf(row);
  const values = settle(service, who, tab, { ...before, ...written }, row);
  if (!isStorable(tab, values)) return null;
  // The book gets its revision before the row. If a download stops between the two, the phone has a
  // book without its row, and not a row without its book.
  for (const name of BOOK_IDS) {
    if (typeof values[name] === 'string') makeKnown(service.db, who.familyId, values[name]);
  }
  const id = row?.id ?? sent.id;
  const hidden = tab === 'family_notes' && isHidden(who, values, row);
  writeRow(service, who.familyId, tab, id, values, { deleted, hidden });
  const photo = textOrNull(before?.photo_url);
  if (photo && (deleted || values.photo_url !== photo)) leavePhoto(service, who, tab, photo);
  if (tab === 'children' && row?.deleted && !deleted) keepShutOut(service, who.familyId, id);
  const comes = row ? row.deleted === 1 : !sent.clientRev;
  const goes = row?.deleted === 0 && deleted;
  pushed.changed.push({ tab, before, after: values, comes, goes });
  return getRow(service.db, who.familyId, tab, id)!;
}

/**
 * Tells the phone the revision under which it has the row now. If the family's row is different,
 * the phone gets that as well.
 */
function answer(push: Push, sent: SentRow, row: Row): void {
  const { service, pushed } = push;
  const { tab, id } = sent;
  const stands = stateOf(row);
  // A phone keeps the highest revision that it has heard. If the family's row has a lower one, the
  // phone gets a new one, even if both rows are the same.
  const isOutnumbered = row.rev < reachedRev(push, sent);
  const isTaken = row.id === id && !isOutnumbered && isSame(TABLES[tab].columns, sent, stands);
  pushed.push_revs[`${tab}:${id}`] = isTaken ? row.rev : keepSent(service.db, row, sent);
  if (row.id !== id) pushed.id_map[tab === 'goals' ? 'goals' : 'rows'][id] = row.id;
  if (!isTaken || !isHeld(push, sent, stands)) giveBack(push, sent, row.id);
}

/**
 * Whether the phone already has the row just as the family does, including the columns that only
 * the service writes. A column that the phone has left out is one that it has yet to get. The
 * phone's own id of a new book counts as the same if this answer tells the book's new id. Otherwise
 * the phone needs the row back.
 */
function isHeld({ pushed }: Push, { tab, raw, deleted }: SentRow, stands: State): boolean {
  const { columns, own = [] } = TABLES[tab];
  const names = [...columns, ...own];
  const idNow = (value: unknown) => pushed.id_map.books[value as string] ?? value;
  const values = Object.fromEntries(names.map((name) => [name, idNow(raw.raw(name))]));
  return isSame(names, { deleted, values }, stands);
}
