/*
 * Measures the first download of a large family in two ways: its whole time against bare inserts
 * of the same rows, and how long a read has to wait while it goes on. The rows are cut into pages
 * like those of the service, and each page is written in a transaction of its own. The second part
 * sends every statement through its own turn of the event loop, so that reads can come in between.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';

import { type CatalogueBook } from '@/api/wire/books';
import { type PulledRow } from '@/api/wire/sync';
import { type SqlRow } from '@/platform/sqlite-types';
import { getDb, resetLocalData, type Sql } from '@/store/db';
import { listLogsPage } from '@/store/reading-logs';
import { type SyncedTable } from '@/store/schema';
import { applyRemoteBooks } from '@/sync/remote-books';
import { applyRemoteRows } from '@/sync/remote-rows';

import { type FamilyRows, largeFamily } from '../support/large-family';
import { compare, figure, processorTime } from './figure';

/** A touch that is answered later feels lost. */
const MOST_WAIT_MS = 100;

/** As many rows as the service puts into an answer. */
const PAGE = 2000;

/**
 * Cuts each table into pages and keeps the order of the tables. For example, 5,000 books make
 * `ceil(2.5)` = 3 pages of 2,000, 2,000 and 1,000 rows. A table without rows yields no page.
 */
function pagesOf(family: FamilyRows): [table: string, rows: SqlRow[]][] {
  return ['books', 'children', 'family_books', 'reading_logs'].flatMap((table) => {
    const rows = family[table]!;
    return Array.from({ length: Math.ceil(rows.length / PAGE) }, (_, at): [string, SqlRow[]] => [
      table,
      rows.slice(at * PAGE, (at + 1) * PAGE),
    ]);
  });
}

/**
 * Parses the columns that the database keeps as JSON text. A row without such a column doesn't get
 * one, since spreading `false` adds nothing.
 */
const asSent = (row: SqlRow) => ({
  ...row,
  ...('insight' in row && { insight: JSON.parse((row.insight as string | null) ?? 'null') }),
  ...('reason_tags' in row && { reason_tags: JSON.parse((row.reason_tags as string) ?? 'null') }),
});

/**
 * Takes the columns from the first row, so `rows` must not be empty and all its rows need the same
 * keys. `pagesOf` makes no empty page.
 */
async function insertRows(tx: Sql, table: string, rows: SqlRow[]): Promise<void> {
  const columns = Object.keys(rows[0]!);
  const insert = `INSERT INTO ${table} (${columns.join()}) VALUES (${columns.map(() => '?').join()})`;
  for (const row of rows) {
    await tx.run(
      insert,
      columns.map((column) => row[column]!),
    );
  }
}

/** What a new phone has to write when it joins a family that has read for years. */
export async function benchSync(): Promise<void> {
  const pages = pagesOf(largeFamily());
  // Parsed ahead of the measurement, so that its time isn't counted as part of the writing.
  const sent = pages.map(([table, rows]) => [table, rows.map(asSent)] as const);
  const emptied = (write: () => Promise<void>) => async () => {
    const db = await getDb();
    for (const table of ['books', 'children', 'family_books', 'reading_logs']) {
      await db.run(`DELETE FROM ${table}`);
    }
    await write();
  };
  // `connect` can wrap the connection of each transaction. Without an argument the connection is
  // used as it is, for the plain comparison.
  const apply = async (connect = (tx: Sql) => tx) => {
    const db = await getDb();
    for (const [table, rows] of sent) {
      await db.withExclusiveTransaction(async (own) => {
        const tx = connect(own);
        if (table === 'books') await applyRemoteBooks(tx, rows as unknown as CatalogueBook[]);
        else await applyRemoteRows(tx, table as SyncedTable, rows as PulledRow[]);
      });
    }
  };
  const bare = async () => {
    const db = await getDb();
    for (const [table, rows] of pages) {
      await db.withExclusiveTransaction((tx) => insertRows(tx, table, rows));
    }
  };
  await resetLocalData();
  await compare(
    'A first download of 5,000 books and 30,000 logs',
    emptied(() => apply()),
    emptied(bare),
    3,
  );
  await resetLocalData();
  // Moves the write-ahead log into the database file and cuts it to nothing, so that the reads
  // don't start with what the comparison left there.
  await (await getDb()).exec('PRAGMA wal_checkpoint(TRUNCATE)');
  const longest = await longestRead(apply(inTurns));
  figure(
    'A screen that reads meanwhile',
    `waits ${longest.toFixed(0)} ms at most (${MOST_WAIT_MS})`,
    longest <= MOST_WAIT_MS,
  );
}

/** Runs each statement in its own turn of the event loop, as a phone's driver does. */
const inTurns = (tx: Sql): Sql => ({
  ...tx,
  // The wait for `nextTurn` comes before the statement, so other work that is due gets its turn
  // between any two statements of the transaction.
  run: (sql, params) => nextTurn().then(() => tx.run(sql, params)),
  exec: (sql) => nextTurn().then(() => tx.exec(sql)),
  getFirst: (sql, params) => nextTurn().then(() => tx.getFirst(sql, params)),
  getAll: (sql, params) => nextTurn().then(() => tx.getAll(sql, params)),
});

/** How long a screen waits for the newest readings while the work goes on. */
async function longestRead(work: Promise<void>): Promise<number> {
  let isOver = false;
  // `finally` ends the loop below whether the work succeeds or fails.
  const end = work.finally(() => (isOver = true));
  let longest = 0;
  while (!isOver) {
    // The extra turn after the read gives way to the writing, so that the loop can't keep it from
    // going on.
    const read = () => listLogsPage(null).then(() => nextTurn());
    longest = Math.max(longest, await processorTime(read));
  }
  await end;
  return longest;
}
