import { type Book, wireBook } from '../books/catalogue';
import { type Member } from '../core/callers';
import { type Service } from '../core/service';
import { type Pushed } from './push';
import { currentRev, EVERYBODY, getRow, type Row, type Values, valuesOf } from './rows';
import { TABLES } from './tables';

/** Enough for a first download of a well-read family within one pass. */
const PAGE = 2000;

type Changes = Record<string, Values[]>;
/** Who reads, and in which language the service's own lists are wanted. */
export type Reader = { who: Member; lang: 'zh' | 'en' };
type Found = { rev: number; tab: string; row: Values };

/** What has changed for this device since its cursor, oldest change first. */
export function pullChanges(
  service: Service,
  { who, lang }: Reader,
  since: number,
  pushed: Pushed,
) {
  const { db } = service;
  const same = new Set(pushed.same);
  const found: Found[] = [];
  let end = Infinity;
  const take = <Line extends { rev: number }>(lines: Line[], add: (line: Line) => Found | null) => {
    // A page ends between two changes: rows of one change travel together.
    if (lines.length > PAGE) end = Math.min(end, lines[PAGE].rev - 1);
    for (const line of lines) {
      const wire = add(line);
      if (wire) found.push(wire);
    }
  };
  for (const family of [EVERYBODY, who.familyId]) {
    take(
      db
        .all<Book & { known: number }>(
          `SELECT b.*, k.rev AS known FROM known_books k JOIN books b ON b.id = k.book_id
         WHERE k.family_id = ? AND k.rev > ? AND b.merged_into IS NULL ORDER BY k.rev LIMIT ?`,
          family,
          since,
          PAGE + 1,
        )
        .map((book) => ({ book, rev: book.known })),
      ({ book: { known, ...book }, rev }) => ({ rev, tab: 'books', row: wireBook(book) }),
    );
    take(
      db.all<Row>(
        'SELECT * FROM rows WHERE family_id = ? AND rev > ? ORDER BY rev LIMIT ?',
        family,
        since,
        PAGE + 1,
      ),
      (row) => {
        const wire = same.has(`${row.tab}:${row.id}`) ? null : wireRow({ who, lang }, row);
        return wire && { rev: row.rev, tab: row.tab, row: wire };
      },
    );
  }
  found.sort((a, b) => a.rev - b.rev);
  if (found.length > PAGE) end = Math.min(end, found[PAGE].rev - 1);
  const more = end !== Infinity;

  const changes: Changes = {};
  for (const tab of ['books', ...Object.keys(TABLES)]) {
    const rows = found.filter((one) => one.tab === tab && one.rev <= end).map(({ row }) => row);
    if (rows.length) changes[tab] = rows;
  }
  giveBack(service, { who, lang }, pushed, changes);
  return { changes, more, cursor: more ? end : Math.max(since, currentRev(db)) };
}

/** Rows that were not taken go back as they stand, or as gone when they never were. */
function giveBack(
  { db }: Service,
  { who, lang }: Reader,
  { refused }: Pushed,
  changes: Changes,
): void {
  for (const [tab, id, sent] of refused) {
    const row = getRow(db, who.familyId, tab, id) ?? getRow(db, EVERYBODY, tab, id);
    const wire = (row && wireRow({ who, lang }, row)) ?? { ...sent, id, rev: 0, deleted: 1 };
    changes[tab] = [...(changes[tab] ?? []).filter((known) => known.id !== id), wire];
  }
}

/** A row as this device may see it, or nothing. */
function wireRow({ who, lang }: Reader, row: Row): Values | null {
  const values = row.family_id === EVERYBODY ? inLanguage(valuesOf(row), lang) : valuesOf(row);
  const wire = { ...values, id: row.id, rev: row.rev, deleted: row.deleted };
  if (row.hidden && values.user_id !== who.userId) return null;
  const elsewhere = who.childId && TABLES[row.tab].perChild && row.child_id;
  if (!elsewhere || row.child_id === who.childId) return wire;
  const wasHere = row.left_child === who.childId || row.left_child === '*';
  return wasHere ? { ...blank(values), id: row.id, rev: row.rev, deleted: 1 } : null;
}

const inLanguage = (values: Values, lang: 'zh' | 'en'): Values =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      typeof value === 'object' && value ? (value as Record<string, unknown>)[lang] : value,
    ]),
  );

/** Keeps what names other rows, since a phone can't store a row without it. */
const blank = (values: Values): Values =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      name.endsWith('_id') || typeof value !== 'string' ? value : '',
    ]),
  );

export function pullTombstones({ db }: Service, since: number) {
  const rows = db.all<{ rev: number; book_id: string }>(
    'SELECT * FROM book_tombstones WHERE rev > ? ORDER BY rev LIMIT ?',
    since,
    PAGE,
  );
  return {
    tomb_cursor: rows.at(-1)?.rev ?? since,
    book_tombstones: rows.map(({ book_id }) => ({ id: book_id })),
  };
}
