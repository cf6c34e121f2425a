import { createHash } from 'node:crypto';

import { type SyncRequest, type SyncResponse } from '@/api/wire/sync';

import { makeKnown } from '../books/catalogue';
import { bookBehind } from '../books/find-book';
import { type Member } from '../core/callers';
import { Fields, type FieldsOf } from '../core/fields';
import { Refusal } from '../core/refusal';
import { type Service } from '../core/service';
import { leavePhoto } from './leave-photo';
import { placeBook } from './pending-books';
import { isEverybodys, writable } from './may-write';
import {
  fillRow,
  findTwin,
  getRow,
  isKnownAt,
  textOrNull,
  type Values,
  valuesOf,
  withoutEmpty,
  writeRow,
} from './rows';
import { followPhone, lastSent, noteSent } from './sent-rows';
import { isHidden, settle } from './settle';
import { isStorable, withoutGaps } from './storable';
import { type Table, TABLES } from './tables';

const MAX_ROWS = 1000;
const MAX_TEXT = 200_000;
const BOOK_IDS = ['book_id', 'set_id', 'cover_book_id'];
const KEPT_MS = 30 * 86_400_000;

export const PUSH_SCHEMA = `
CREATE TABLE IF NOT EXISTS pushes (
  user_id TEXT NOT NULL,
  id TEXT NOT NULL,
  session_id TEXT,
  answer TEXT NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (user_id, id)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS pushes_id ON pushes (id);
CREATE INDEX IF NOT EXISTS pushes_at ON pushes (at);
`;

/** What became of a push; a push that arrives again gets the same answer and changes nothing. */
export type Pushed = Required<Pick<SyncResponse, 'push_revs' | 'ambiguous_books'>> & {
  id_map: Required<SyncResponse['id_map']>;
  /** Rows that were not taken: the phone gets them back as they stand. */
  refused: [tab: string, id: string, values: Values][];
  /** What changed just now; a repeated push changes nothing. */
  changed: { tab: string; before: Values | null; after: Values }[];
};

const nothing = (): Pushed => ({
  push_revs: {},
  id_map: { books: {}, rows: {}, goals: {} },
  ambiguous_books: [],
  refused: [],
  changed: [],
});

export function takePush(service: Service, who: Member, body: FieldsOf<SyncRequest>): Pushed {
  const { db, now } = service;
  const pushId = body.text('push_id', 64);
  if (!pushId) return nothing();
  const known = findPush(service, who, pushId);
  if (known) return { ...known, changed: [] };

  for (const id of body.texts('unacked', 20)) {
    const sql = 'SELECT session_id AS session FROM pushes WHERE id = ?';
    const earlier = db.get<{ session: string | null }>(sql, id);
    // A push that its phone has given up on may still be on its way: it no longer counts.
    if (!earlier) keepPush(service, who, id, nothing());
    else if (earlier.session) followPhone(db, who, earlier.session);
  }

  const pushed = nothing();
  for (const pending of body.records('pending_books', 5000)) {
    if (!pending.cut('id', 64)) continue;
    const { id, isbn, bookId, ambiguous } = placeBook(service, who.familyId, pending);
    pushed.id_map.books[id] = bookId;
    if (ambiguous) pushed.ambiguous_books.push({ client_id: id, book_id: bookId, isbn });
  }
  const changes = new Fields(body.raw('changes'));
  let left = MAX_ROWS;
  for (const tab of Object.keys(TABLES)) {
    const rows = changes.records(tab, MAX_ROWS);
    left -= rows.length;
    if (left < 0) throw new Refusal(413, 'sync_push_too_large');
    for (const row of rows) if (row.cut('id', 64)) takeRow({ service, who, pushed }, tab, row);
  }
  keepPush(service, who, pushId, pushed);
  db.run('DELETE FROM pushes WHERE at < ?', now() - KEPT_MS);
  return pushed;
}

function findPush({ db }: Service, who: Member, id: string): Pushed | null {
  const sql = 'SELECT answer FROM pushes WHERE user_id = ? AND id = ?';
  const row = db.get<{ answer: string }>(sql, who.userId, id);
  return row ? JSON.parse(row.answer) : null;
}

const keepPush = ({ db, now }: Service, who: Member, id: string, { changed, ...kept }: Pushed) =>
  db.run(
    'INSERT INTO pushes (user_id, id, session_id, answer, at) VALUES (?, ?, ?, ?, ?)',
    ...[who.userId, id, who.id, JSON.stringify(kept), now()],
  );

type Taking = { service: Service; who: Member; pushed: Pushed };

function takeRow({ service, who, pushed }: Taking, tab: string, row: Fields): void {
  const { db } = service;
  const table = TABLES[tab];
  const id = row.cut('id', 64);
  const key = `${tab}:${id}`;
  const sent = readValues(service, who, tab, row);
  const deleted = Boolean(row.raw('deleted'));
  // A merge may have made one child of two since the phone first sent the row.
  const asTold = sent.child_id ? { ...sent, child_id: row.raw('child_id') } : sent;
  const print = createHash('sha256')
    .update(JSON.stringify([asTold, deleted]))
    .digest('base64url');
  const child = tab === 'children' ? childBehind(service, who, id) : id;
  if (child !== id) {
    if (!deleted && !who.childId) fillRow(service, who.familyId, tab, child, sent);
    return;
  }
  const existing = getRow(db, who.familyId, tab, id);
  const refuse = (rowId = id) => void pushed.refused.push([tab, rowId, sent]);

  const sentLast = lastSent(db, who, key, print);
  const clientRev = Number(row.raw('client_rev')) || 0;
  const seen = Math.max(clientRev, sentLast?.rev ?? 0);
  const map = tab === 'goals' ? 'goals' : 'rows';
  if (sentLast?.print === print && clientRev < sentLast.rev) {
    pushed.push_revs[key] = sentLast.rev;
    if (sentLast.became) pushed.id_map[map][id] = sentLast.became;
    return;
  }
  const twin = findTwin(db, who.familyId, tab, id, sent);
  const isGone = existing?.deleted === 1 && !deleted && !isKnownAt(existing, seen);
  const target = twin ?? existing;
  const stands = isGone || (existing && twin) || isEverybodys(service, tab, id);
  const written = stands ? null : writable(service, who, tab, target, { sent, deleted });
  if (!written) return refuse();
  // The phone learns of the other row with the answer, which may be lost.
  const meets = twin && sentLast?.became !== twin.id;
  if (twin) {
    pushed.id_map[map][id] = twin.id;
    // Where a merge made one child of two, the kept one's goals stay as they are.
    const named = row.cut('child_id', 64);
    const isOfJoined = tab === 'goals' && childBehind(service, who, named) !== named;
    if (meets && (deleted || isOfJoined) && !twin.deleted) return refuse(twin.id);
  }
  const stored = target ? valuesOf(target) : null;
  const given = meets && tab === 'family_books' && !twin.deleted ? withoutEmpty(written) : written;
  const isInformed = !target || isKnownAt(target, seen);
  const whole = { ...stored, ...given };
  const values = settle(service, who, tab, { values: whole, target, isInformed });
  if (!isStorable(tab, values)) return refuse();
  const hidden = tab === 'family_notes' && isHidden(who, values, target);
  // A download that stops between the two has the book and not the row.
  for (const name of BOOK_IDS) {
    if (typeof values[name] === 'string') makeKnown(db, who.familyId, values[name]);
  }
  const rev = writeRow(service, who.familyId, tab, target?.id ?? id, values, { deleted, hidden });
  const photo = textOrNull(stored?.photo_url);
  if (photo && (deleted || values.photo_url !== photo)) leavePhoto(service, who, tab, photo);
  pushed.changed.push({ tab, before: stored, after: values });
  pushed.push_revs[key] = rev;
  const isHeld = !twin && (deleted || isAsStored(table, row, values, pushed));
  noteSent(service, who, key, { print, rev, became: twin?.id ?? null, isHeld });
}

/**
 * Whether the phone holds the row as it is stored now. With its new books it learns their ids from
 * this very answer; a phone that names them later needs the row back.
 */
function isAsStored(table: Table, row: Fields, values: Values, { id_map }: Pushed): boolean {
  const named = [...table.columns, 'created_at'].filter((name) => row.raw(name) !== undefined);
  return [...named, ...(table.own ?? [])].every((name) => {
    const sent = row.raw(name) ?? null;
    const value = id_map.books[sent as string] ?? sent;
    return JSON.stringify(value) === JSON.stringify(values[name] ?? null);
  });
}

/** The columns that a phone may write, with books named as the catalogue names them. */
function readValues(service: Service, who: Member, tab: string, row: Fields): Values {
  const values: Values = {};
  for (const name of [...TABLES[tab].columns, 'created_at']) {
    const value = row.raw(name);
    if (value === undefined || JSON.stringify(value).length > MAX_TEXT) continue;
    values[name] = name.endsWith('_id') && (typeof value !== 'string' || !value) ? null : value;
  }
  for (const name of BOOK_IDS) {
    const id = values[name];
    if (typeof id === 'string') values[name] = bookBehind(service, who.familyId, id);
  }
  if (typeof values.child_id === 'string') {
    values.child_id = childBehind(service, who, values.child_id);
  }
  // A child's device speaks for that child alone.
  if (who.childId && TABLES[tab].columns.includes('child_id')) values.child_id = who.childId;
  return withoutGaps(tab, values);
}

/** A merge of two families may have made the child one with another of the same name. */
function childBehind({ db }: Service, { familyId }: Member, id: string): string {
  const sql = 'SELECT became FROM child_aliases WHERE family_id = ? AND id = ?';
  return db.get<{ became: string }>(sql, familyId, id)?.became ?? id;
}
