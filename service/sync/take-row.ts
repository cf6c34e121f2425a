import { makeKnown } from '../books/catalogue';
import { placeOf } from '../books/place';
import { isManager, type Member } from '../core/callers';
import { type Fields } from '../core/fields';
import { leavePhoto } from '../core/leave-photo';
import { fillRow, findTwin, getRow, type Row, textOrNull, valuesOf, writeRow } from '../core/rows';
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
  // A deleted row goes on in its twin: its book turned out to be another one.
  const isDouble = existing && twin && (!existing.deleted || sent.deleted);
  if (isDouble || isEverybodys(service, tab, sent.id)) return giveBack(push, sent);
  const row = twin ?? existing ?? null;
  const merged = isRepeated(push, sent, row) ? null : merge(push, sent, row);
  // Deleted elsewhere, changed here.
  if (merged?.deleted && !sent.deleted) return giveBack(push, sent);
  if (merged && tab === 'book_locations' && hangsOnItself(push, sent.id, merged)) {
    return giveBack(push, sent);
  }
  const now = merged ? store(push, sent, row, merged) : row;
  if (!now) return giveBack(push, sent);
  // What this phone may not write of a lost row, another one may bring.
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
 * Whether the family's book is gone with the row that a phone had made for it, unaware. Who takes a scan back
 * ends only that row; so does who returns a borrowed copy while the family's book isn't at that lender's.
 */
function hasLeft({ service, who }: Push, { isAgain, values }: SentRow, stored: State): boolean {
  const { away_reason: reason, location_id: place } = values;
  // What is only sent again may have ended long before the family had this one.
  if (isAgain || !reason) return false;
  return reason !== 'returned' || place === placeOf(service.db, who.familyId, stored.values);
}

/**
 * Places may be piled up without an end, but nothing at home is a hundred deep. Without CROSS, SQLite would
 * go through all of them for each step.
 */
const ABOVE = `
  WITH RECURSIVE above (place) AS (
    SELECT ?
    UNION SELECT data ->> 'parent_id' FROM above
    CROSS JOIN rows ON family_id = ? AND tab = 'book_locations' AND id = place AND deleted = 0
    LIMIT 100
  )
  SELECT 1 FROM above WHERE place = ?`;

/** Two parents may put each other's bookcase into their own: both would be photos, and of no bookcase. */
const hangsOnItself = ({ service, who }: Push, id: string, { deleted, values }: State): boolean =>
  !deleted && !!service.db.get(ABOVE, textOrNull(values.parent_id), who.familyId, id);

/** The phone gets the row as it stands, or as gone when there is none. */
const giveBack = ({ pushed }: Push, { tab, id, values }: SentRow, rowId = id) =>
  void pushed.back.push([tab, rowId, values]);

/** What a merge of two families has kept of a child that both had: its profile, or its goals. */
function joinedRow({ service, who }: Push, { tab, id, values, raw }: SentRow): Row | null {
  const named = tab === 'children' ? id : tab === 'goals' && raw.cut('child_id', 64);
  const child = named && childBehind(service, who, named);
  if (!child || child === named) return null;
  const row =
    tab === 'children'
      ? getRow(service.db, who.familyId, tab, child)
      : findTwin(service.db, who.familyId, tab, id, values);
  return row && !row.deleted ? row : null;
}

/** It only gets what it lacks. */
function fillJoined(push: Push, sent: SentRow, joined: Row): void {
  const { service, who } = push;
  const { tab, values, deleted } = sent;
  if (!deleted && writable(service, who, tab, joined, { sent: values, deleted })) {
    fillRow(service, who.familyId, tab, joined.id, values);
  }
  giveBack(push, sent, joined.id);
}

/** Who can't sign for others leaves what they wrote to their own phones, where it has to come again. */
const maySign = (who: Member, { values }: SentRow): boolean =>
  isManager(who) || !values.user_id || values.user_id === who.userId;

/** The row as it stands then; null where the sender may not write it, or no phone could hold it. */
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
  // A download that stops between the two has the book and not the row.
  for (const name of BOOK_IDS) {
    if (typeof values[name] === 'string') makeKnown(service.db, who.familyId, values[name]);
  }
  const id = row?.id ?? sent.id;
  const hidden = tab === 'family_notes' && isHidden(who, values, row);
  writeRow(service, who.familyId, tab, id, values, { deleted, hidden });
  const photo = textOrNull(before?.photo_url);
  if (photo && (deleted || values.photo_url !== photo)) leavePhoto(service, who, tab, photo);
  const comes = row ? row.deleted === 1 : !sent.clientRev;
  pushed.changed.push({ tab, before, after: values, comes });
  return getRow(service.db, who.familyId, tab, id)!;
}

/** Under which revision the phone has the row now, and the row itself where the phone has another one. */
function answer(push: Push, sent: SentRow, row: Row): void {
  const { service, pushed } = push;
  const { tab, id } = sent;
  const stands = stateOf(row);
  // A phone goes by the highest number that it has heard, also where the row is again as it was under a
  // lower one.
  const isOutnumbered = row.rev < reachedRev(push, sent);
  const isTaken = row.id === id && !isOutnumbered && isSame(TABLES[tab].columns, sent, stands);
  pushed.push_revs[`${tab}:${id}`] = isTaken ? row.rev : keepSent(service.db, row, sent);
  if (row.id !== id) pushed.id_map[tab === 'goals' ? 'goals' : 'rows'][id] = row.id;
  if (!isTaken || !isHeld(push, sent, stands)) giveBack(push, sent, row.id);
}

/**
 * Whether the phone has the same words, with those that only the service writes: a column that it leaves out it
 * has yet to get. It learns the ids of its new books from this very answer; where it names them later, it needs
 * the row back.
 */
function isHeld({ pushed }: Push, { tab, raw, deleted }: SentRow, stands: State): boolean {
  const { columns, own = [] } = TABLES[tab];
  const names = [...columns, ...own];
  const idNow = (value: unknown) => pushed.id_map.books[value as string] ?? value;
  const values = Object.fromEntries(names.map((name) => [name, idNow(raw.raw(name))]));
  return isSame(names, { deleted, values }, stands);
}
