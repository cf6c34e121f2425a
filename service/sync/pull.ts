import { type PulledRow, type SyncChanges } from '@/api/wire/sync';

import { type Book, wireBook } from '../books/catalogue';
import { type Member } from '../core/callers';
import { type Db } from '../core/database';
import {
  currentRev,
  EVERYBODY,
  getRow,
  nextRev,
  type Row,
  type Values,
  valuesOf,
} from '../core/rows';
import { type Service } from '../core/service';
import { isPlan, wordedPlan } from '../plans/wording';
import { needsNewWords } from './needs-new-words';
import { type Pushed } from './pushes';
import { blank, isStorable, withoutGaps } from './storable';
import { TABLES } from './tables';

type Reader = {
  who: Member;
  /** The phone's language, for the service's own lists and for plans. */
  lang: 'zh' | 'en';
  /**
   * Revisions of rows as the phone itself has sent them. These rows don't go back to it, since that
   * would undo later changes on the phone.
   */
  held: Set<number>;
};
type Change = { rev: number; tab: string; size: number; wire: () => { id: string } | null };

/** What has changed for this device since its cursor, oldest change first. */
export function pullChanges(service: Service, reader: Reader, since: number, pushed: Pushed) {
  const { db, pageSize } = service;
  const translates = needsNewWords(service, reader.who, reader.lang, since);
  const families = [EVERYBODY, reader.who.familyId];
  const books = families.flatMap((family) => booksSince(service, family, since));
  const rows = families.flatMap((family) => rowsSince(service, family, since, reader));
  // An answer ends between two revisions, since all that has the same revision belongs together.
  const end = Math.min(...[books, rows].map((changes) => revAfterPage(changes, pageSize)));
  const page = [...books, ...rows].filter(({ rev }) => rev < end).sort((a, b) => a.rev - b.rev);

  const changes: SyncChanges = {};
  for (const table of ['books', ...Object.keys(TABLES)]) {
    const rows = page.filter(({ tab }) => tab === table).flatMap(({ wire }) => wire() ?? []);
    if (rows.length) changes[table] = rows;
  }
  if (translates) addWorded(service, reader, since, changes);
  giveBack(service, reader, pushed, changes);
  const more = end !== Infinity;
  return { changes, more, cursor: more ? end - 1 : Math.max(since, currentRev(db)) };
}

/**
 * The service keeps an answer in memory until the phone has received it, so its size is limited.
 */
const MOST_BYTES = 4_000_000;

/**
 * The revision of the first change that finds no room in the answer. Infinity if there is room for
 * all.
 */
function revAfterPage(changes: Change[], pageSize: number): number {
  let room = MOST_BYTES;
  const isFull = ({ size }: Change, at: number) => at === pageSize || (room -= size) < 0;
  return changes.sort((a, b) => a.rev - b.rev).find(isFull)?.rev ?? Infinity;
}

const booksSince = ({ db, pageSize }: Service, familyId: string, since: number): Change[] =>
  db
    .all<Book & { known: number }>(
      `SELECT b.*, k.rev AS known FROM known_books k JOIN books b ON b.id = k.book_id
       WHERE k.family_id = ? AND k.rev > ? AND b.merged_into IS NULL ORDER BY k.rev LIMIT ?`,
      familyId,
      since,
      pageSize + 1,
    )
    .map(({ known, ...book }) => ({
      rev: known,
      tab: 'books',
      size: Buffer.byteLength(book.insight ?? ''),
      wire: () => wireBook(book),
    }));

/**
 * Called after a backup of the service was restored. It may contain books that have become others
 * since, and that phones have deleted. So the family's phones get all books once more. Books that
 * came as one change do so again.
 */
export function bringBooksAgain({ db }: Service, familyId: string, upTo: number): void {
  const changes =
    'SELECT DISTINCT rev FROM known_books WHERE family_id = ? AND rev <= ? ORDER BY rev';
  for (const { rev } of db.all<{ rev: number }>(changes, familyId, upTo)) {
    const again = 'UPDATE known_books SET rev = ? WHERE family_id = ? AND rev = ?';
    db.run(again, nextRev(db), familyId, rev);
  }
}

const rowsSince = (
  { db, pageSize }: Service,
  familyId: string,
  since: number,
  reader: Reader,
): Change[] =>
  db
    .all<Row>(
      'SELECT * FROM rows WHERE family_id = ? AND rev > ? ORDER BY rev LIMIT ?',
      familyId,
      since,
      pageSize + 1,
    )
    .map((row) => ({
      rev: row.rev,
      tab: row.tab,
      size: Buffer.byteLength(row.data),
      wire: () => (reader.held.has(row.rev) ? null : wireRow(db, reader, row)),
    }));

/**
 * After a change of language: adds the service's lists and the plans that the phone already has, in
 * the new language.
 */
function addWorded({ db }: Service, reader: Reader, since: number, changes: SyncChanges): void {
  const known = db.all<Row>(
    `SELECT * FROM rows WHERE (family_id = ? OR (family_id = ? AND tab = 'plans'))
       AND rev <= ? AND deleted = 0`,
    ...[EVERYBODY, reader.who.familyId, since],
  );
  for (const row of known) {
    const wire = reader.held.has(row.rev) ? null : wireRow(db, reader, row);
    if (wire) (changes[row.tab] ??= []).push(wire);
  }
}

/**
 * Sends rows back as the family has them. If there is no such row, the phone is told to delete it.
 */
function giveBack({ db }: Service, reader: Reader, { back }: Pushed, changes: SyncChanges): void {
  for (const [tab, id, sent] of back) {
    const row = getRow(db, reader.who.familyId, tab, id) ?? getRow(db, EVERYBODY, tab, id);
    const familys = row && wireRow(db, reader, row);
    const wire = familys ? { ...familys, id } : { ...sent, id, rev: 0, deleted: 1 };
    if (!isStorable(tab, wire)) continue;
    changes[tab] = [...(changes[tab] ?? []).filter((known) => known.id !== id), wire];
  }
}

/** A row as this device may see it, or nothing. */
function wireRow(db: Db, { who, lang }: Reader, row: Row): PulledRow | null {
  // Columns that the family's row lacks are sent as null. Otherwise the phone would keep its own
  // values there.
  const empty = Object.fromEntries(TABLES[row.tab].columns.map((name) => [name, null]));
  const stored = withoutGaps(row.tab, { ...empty, ...valuesOf(row) });
  if (!isStorable(row.tab, stored)) return null;
  const values = inLanguage(db, row, stored, lang);
  const wire = { ...values, id: row.id, rev: row.rev, deleted: row.deleted };
  // Hidden notes go only to whoever wrote them. A child's device gets only the child's own notes,
  // since those of the parents aren't meant for it.
  const isPersonal = row.hidden || (who.childId && row.tab === 'family_notes');
  if (isPersonal && values.user_id !== who.userId) return null;
  const elsewhere = who.childId && TABLES[row.tab].perChild && row.child_id;
  if (!elsewhere || row.child_id === who.childId) return wire;
  const wasHere = row.left_child === who.childId || row.left_child === '*';
  return wasHere ? { ...blank(values), id: row.id, rev: row.rev, deleted: 1 } : null;
}

/** The service's own texts come in the phone's language, the family's as they were written. */
function inLanguage(db: Db, row: Row, values: Values, lang: Reader['lang']): Values {
  if (row.tab === 'plans' && isPlan(values.content)) {
    return { ...values, content: wordedPlan(db, row.family_id, values.content, lang) };
  }
  if (row.family_id !== EVERYBODY) return values;
  return Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      typeof value === 'object' && value ? (value as Record<string, unknown>)[lang] : value,
    ]),
  );
}

export function pullTombstones({ db, pageSize }: Service, familyId: string, since: number) {
  const rows = db.all<{ rev: number; id: string; into: string | null }>(
    `SELECT t.rev, t.book_id AS id, own.merged_into AS "into" FROM book_tombstones t
     LEFT JOIN books own ON own.id = t.book_id AND own.family_id = ?
     WHERE t.rev > ? ORDER BY t.rev LIMIT ?`,
    ...[familyId, since, pageSize],
  );
  return {
    tomb_cursor: rows.at(-1)?.rev ?? since,
    book_tombstones: rows.map(({ id, into }) => ({ id, ...(into && { into }) })),
  };
}
