import { type PulledRow } from '@/api/wire/sync';
import { type SqlRow, type SqlValue } from '@/platform/sqlite-types';
import { type Sql } from '@/store/db';
import { SENT_AGAIN } from '@/store/dirty-rows';
import { type SyncedTable } from '@/store/schema';
import { writeRows } from '@/store/write-rows';

import { stamp } from './stamp';

type Convert = (value: unknown) => SqlValue;

const asSent: Convert = (value) => {
  if (value === null || value === undefined) return null;
  if (typeof value === 'boolean') return Number(value);
  return typeof value === 'object' ? JSON.stringify(value) : (value as SqlValue);
};
const asFlag: Convert = (value) => (value ? 1 : 0);
const orNull =
  (convert: Convert): Convert =>
  (value) =>
    value === null ? null : convert(value);
const asJson = orNull(JSON.stringify);

const CONVERT: Record<string, Convert> = {
  focuses: asJson,
  content: asJson,
  reason_tags: asJson,
  senses: asJson,
  lang_mix: asJson,
  deleted: asFlag,
  show_in_coread: asFlag,
  private: orNull(asFlag),
  read_at: stamp,
  away_at: orNull(stamp),
  nudged_at: orNull(stamp),
  logged_at: orNull(stamp),
};

/**
 * Columns that aren't simply taken from the service: they belong to the sync, or keep their first
 * value.
 */
const APART = ['id', 'rev', 'dirty', 'created_at'];

/** A family has one shelf row for each book, and one row of goals for each child. */
const ONE_FOR_EACH: Partial<Record<SyncedTable, string>> = {
  family_books: 'book_id',
  goals: 'child_id',
};

type LocalRow = SqlRow & { id: string; dirty: number; rev: number };

const idList = (ids: Iterable<unknown>) => JSON.stringify([...ids]);

export const deleteRows = async (tx: Sql, table: string, ids: Iterable<string>): Promise<void> => {
  await tx.run(`DELETE FROM ${table} WHERE id IN (SELECT value FROM json_each(?))`, [idList(ids)]);
};

/**
 * Writes rows that may differ in their columns. `writeRows` takes only rows with the same columns,
 * so each kind is written separately.
 */
export async function writeMixedRows(tx: Sql, table: string, rows: Iterable<SqlRow>) {
  const shapes = new Map<string, SqlRow[]>();
  for (const row of rows) {
    const shape = Object.keys(row).join();
    const alike = shapes.get(shape);
    if (alike) alike.push(row);
    else shapes.set(shape, [row]);
  }
  for (const alike of shapes.values()) await writeRows(tx, table, alike);
}

/** The row as this phone will store it. Columns that the service leaves out stay as they are. */
function merge(columns: string[], pulled: PulledRow, own: LocalRow | undefined): SqlRow {
  const row: SqlRow = { ...own, id: pulled.id };
  for (const name of columns) {
    if (name === 'created_at') row.created_at = own?.created_at ?? stamp(pulled.created_at);
    else if (name === 'read_at' && !own) row.read_at = stamp(pulled.read_at);
    else if (!APART.includes(name) && pulled[name] !== undefined) {
      row[name] = (CONVERT[name] ?? asSent)(pulled[name]);
    }
  }
  return { ...row, rev: pulled.rev ?? 0, dirty: 0 };
}

/**
 * Whether this phone's row stays, instead of the service's one. An unsent change stays, unless the
 * service's row is deleted and this phone didn't know that yet. A row that is sent again because
 * the service has lost it stays, too.
 */
const isOutdated = ({ deleted, rev }: PulledRow, own: LocalRow | undefined): boolean =>
  own?.dirty === SENT_AGAIN ||
  (own?.dirty === 1 && (!deleted || (Boolean(rev) && own.rev >= rev!)));

/**
 * This phone and the service each have a row of their own for the same book or child. Returns the
 * service's row with the values that this phone has yet to send.
 */
function withUnsent(theirs: LocalRow, { created_at: _, ...own }: LocalRow): LocalRow {
  // If only a scan was taken back, the book that the other parent has put on the shelf stays.
  if (own.deleted && !own.away_reason) return theirs;
  // Empty columns don't count: the row of a newly scanned book names no place, and a book that
  // stands somewhere already has to stay there. But a row that this phone has sent before goes out
  // whole. The service compares it with what it got then, and any other value would look like a
  // change.
  const said = Object.entries(own).filter(([, value]) => value !== null || own.rev > theirs.rev);
  const rev = Math.max(own.rev, theirs.rev);
  return { ...theirs, ...Object.fromEntries(said), id: theirs.id, rev };
}

/** Merges the service's rows into a family table. */
export async function applyRemoteRows(
  tx: Sql,
  table: SyncedTable,
  pulled: PulledRow[],
): Promise<void> {
  const one = ONE_FOR_EACH[table];
  const keyOf = (row: SqlRow | PulledRow | undefined) => (one && (row?.[one] as string)) || null;
  const known = await tx.getAll<LocalRow>(
    `SELECT * FROM ${table} WHERE id IN (SELECT value FROM json_each(?))` +
      (one ? ` OR ${one} IN (SELECT value FROM json_each(?))` : ''),
    [idList(pulled.map(({ id }) => id)), ...(one ? [idList(pulled.map(keyOf))] : [])],
  );
  // The database file may have columns that this version of the app doesn't know, since a newer one
  // may have opened it before. These are updated, too: rows are sent whole, so old values would
  // undo what others have written there.
  const columns = await tx.getAll<{ name: string }>(
    `SELECT name FROM pragma_table_info('${table}')`,
  );
  const names = columns.map(({ name }) => name);
  const rows = new Map(known.map((row) => [row.id, row]));
  const holders = new Map(known.map((row) => [keyOf(row), row]));

  const gone = new Set<string>();
  const written = new Map<string, SqlRow>();
  const drop = (row: LocalRow) => {
    gone.add(row.id);
    rows.delete(row.id);
    written.delete(row.id);
    if (holders.get(keyOf(row)) === row) holders.delete(keyOf(row));
  };

  // A row may move to another book, and leave its former book to another row. A book can't have two
  // rows, not even for a moment. So rows that move are deleted before anything is written.
  for (const row of pulled) {
    const own = rows.get(row.id);
    if (!own || keyOf(own) === keyOf(row) || isOutdated(row, own)) continue;
    holders.delete(keyOf(own));
    gone.add(own.id);
  }
  for (const row of pulled) {
    const own = rows.get(row.id);
    // The unsent row keeps its revision, too. By it, the service knows what the user had seen
    // before the change. With a newer one, the row would undo what others have written meanwhile.
    if (isOutdated(row, own)) continue;
    const key = keyOf(row);
    const there = key ? holders.get(key) : undefined;
    const holder = there?.id === row.id ? undefined : there;
    if (holder) {
      // Two devices have each made a row for the same book or child, and only one can stay.
      if (row.deleted) {
        if (own) drop(own);
        continue;
      }
      drop(holder);
    }
    const theirs = merge(names, row, own) as LocalRow;
    const next = holder?.dirty ? withUnsent(theirs, holder) : theirs;
    if (key) holders.set(key, next);
    rows.set(row.id, next);
    written.set(row.id, next);
  }

  if (gone.size > 0) await deleteRows(tx, table, gone);
  await writeMixedRows(tx, table, written.values());
}
