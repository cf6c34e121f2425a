import { parseJson } from '@/lib/json';
import { cleanLangMix } from '@/lib/plan-lang';
import { type SqlRow } from '@/platform/sqlite';

import { getDb } from './db';
import { type LateColumns, readLate } from './late-columns';
import { SYNCED_TABLES, type SyncedTable, TABLES } from './schema';

/** These columns hold JSON as text. The phone sends it decoded, or null if it is unreadable. */
const DECODED: Partial<Record<SyncedTable, Record<string, (text: unknown) => unknown>>> = {
  goals: { focuses: parseJson, lang_mix: cleanLangMix },
  plans: { content: parseJson },
  reading_logs: { reason_tags: parseJson },
  family_vocab: { senses: parseJson },
};

/** Value of `dirty` for an unchanged row that the service has lost. Any change makes it 1. */
export const SENT_AGAIN = 2;

/** A text that changes whenever the row does, apart from what the sync itself writes. */
export function dirtyFingerprint(row: SqlRow): string {
  const columns = Object.keys(row).filter((name) => name !== 'dirty' && name !== 'rev');
  return JSON.stringify(columns.sort().map((name) => [name, row[name] ?? null]));
}

export type Prints = Map<string, string>;
type OutgoingRow = Record<string, unknown> & {
  id: string;
  client_rev: number;
  again?: true;
};

export interface DirtyBatch {
  changes: Partial<Record<SyncedTable, OutgoingRow[]>>;
  /** By row id: what the rows looked like when they were taken. */
  prints: Partial<Record<SyncedTable, Prints>>;
  /** Whether some rows found no room in this batch, and wait for the next one. */
  more: boolean;
}

type DirtyRow = SqlRow & { id: string; rev: number };

/**
 * Decodes a column that this version of the app doesn't know. A newer version, which has opened the
 * same file before, may keep JSON there, too.
 */
const ofNewer = (value: unknown) =>
  typeof value === 'string' && /^[[{]/.test(value) ? (parseJson(value) ?? value) : value;

function toOutgoing(table: SyncedTable, row: DirtyRow, late: LateColumns): OutgoingRow {
  const { dirty, rev, ...columns } = row;
  const values = Object.entries(columns).flatMap(([name, value]) => {
    // An update has added this column, and it still has its default value. That isn't sent, because
    // it would replace what other phones have written there.
    if (value === late[table]?.[name]) return [];
    const decode = name in TABLES[table] ? DECODED[table]?.[name] : ofNewer;
    return [[name, decode ? decode(value) : value]];
  });
  return {
    ...Object.fromEntries(values),
    id: row.id,
    client_rev: rev,
    ...(dirty === SENT_AGAIN && { again: true }),
  };
}

const printsOf = (rows: DirtyRow[]): Prints =>
  new Map(rows.map((row) => [row.id, dirtyFingerprint(row)]));

/** Gathers the changed rows for one request, `budget` at most, the oldest of each table first. */
export async function collectDirtyWithPrints(budget = Infinity): Promise<DirtyBatch> {
  const db = await getDb();
  const found = await Promise.all(
    SYNCED_TABLES.map((table) =>
      // The plus keeps SQLite from walking through the whole table for the sake of its order.
      db.getAll<DirtyRow>(`SELECT * FROM ${table} WHERE dirty > 0 ORDER BY +rowid`),
    ),
  );
  const late = await readLate(db);
  const batch: DirtyBatch = { changes: {}, prints: {}, more: false };
  let left = budget;
  SYNCED_TABLES.forEach((table, at) => {
    const taken = found[at]!.slice(0, left);
    left -= taken.length;
    if (taken.length > 0) {
      batch.changes[table] = taken.map((row) => toOutgoing(table, row, late));
      batch.prints[table] = printsOf(taken);
    }
    if (taken.length < found[at]!.length) batch.more = true;
  });
  return batch;
}

export const collectDirty = async (): Promise<DirtyBatch['changes']> =>
  (await collectDirtyWithPrints()).changes;

/** A book that was made on this phone, or that the service has lost, and that is yet to be sent. */
export interface PendingBook {
  id: string;
  isbn: string | null;
  title: string;
  author: string | null;
  publisher: string | null;
  cover_url: string | null;
  meta_source: string | null;
  rev: number;
}

export async function collectPendingBooks(): Promise<PendingBook[]> {
  const db = await getDb();
  return db.getAll<PendingBook>(
    `SELECT id, isbn, title, author, publisher, cover_url, meta_source, rev FROM books WHERE pending = 1`,
  );
}
