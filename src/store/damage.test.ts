import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import type * as Modules from '../../tests/support/phone-modules';

const mockNotes = new Set<string>();
jest.mock('@/platform/tab-notes', () => ({
  leaveNote: (name: string) => mockNotes.add(name),
  takeNote: (name: string) => mockNotes.delete(name),
}));

/** The app as it starts on a phone with these files. */
function start(folder: string): typeof Modules {
  let started!: typeof Modules;
  jest.isolateModules(() => (started = jest.requireActual('../../tests/support/phone-modules')));
  started.sqlite.useDatabaseFolder(folder);
  return started;
}

const newFolder = () => mkdtempSync(join(tmpdir(), 'wrenfold-damage-'));
const PAGE = 4096;

/** The file of a library with unsent rows, and on which pages SQLite keeps each table and index. */
async function library(change = '') {
  const folder = newFolder();
  const { db, kv, rows } = start(folder);
  const books = Array.from({ length: 200 }, (_, at) => ({
    id: `book-${at}`,
    author: 'a'.repeat(99),
  }));
  await rows.insertBooks(...books, { id: 'new', pending: 1 });
  const log = { book_id: 'new', read_at: '2026-03-01 20:00:00' };
  // Only an index finds these rows: without one, the app only tries row numbers up to 1000.
  const logs = books.map(({ id }, at) => ({ ...log, rowid: 2000 + at, id, dirty: at % 50 === 0 }));
  await rows.insert('reading_logs', ...logs);
  await rows.insert('scan_shots', { book_id: 'new', image: 'picture' });
  for (const key of ['user_id', 'sync_cursor', 'last_synced_at']) await kv.kvSet(key, '7');
  const open = await db.getDb();
  await open.exec(change);
  const leaves = await open.getAll<{ name: string; pageno: number }>(
    `SELECT name, pageno FROM dbstat WHERE pagetype = 'leaf'`,
  );
  await open.exec('PRAGMA wal_checkpoint(TRUNCATE)');
  return {
    file: readFileSync(join(folder, 'quarlo.db')),
    leavesOf: (name: string) =>
      leaves.filter((leaf) => leaf.name === name).map((leaf) => leaf.pageno),
  };
}

const AS_BEFORE = `DROP INDEX idx_reading_logs_unsent;
  CREATE INDEX idx_reading_logs_dirty ON reading_logs (dirty) WHERE dirty = 1;`;

let whole: Awaited<ReturnType<typeof library>>;
let older: typeof whole;
beforeAll(async () => {
  whole = await library();
  older = await library(AS_BEFORE);
});

function without(page: number, of = whole): Buffer {
  const file = Buffer.from(of.file);
  return file.fill('garbage', (page - 1) * PAGE, page * PAGE);
}

/**
 * Opens the library and reads from it. Damage shows at once, or when the damaged part is read; the
 * app restarts then, and this function begins again.
 */
async function open(folder: string): Promise<typeof Modules> {
  const phone = start(folder);
  const restarted = new Promise<void>((resolve) => phone.db.restartSlot.fill(resolve));
  try {
    const db = await phone.db.getDb();
    await db.getAll(`SELECT * FROM books`);
    await db.getAll(`SELECT * FROM reading_logs ORDER BY book_id`);
    return phone;
  } catch {
    await restarted;
    return open(folder);
  }
}

test.each<[string, () => Buffer, unsent: number[], user: string | null]>([
  ['a gap among its books', () => without(whole.leavesOf('books')[1]!), [4, 1, 1], '7'],
  ['a gap among its readings', () => without(whole.leavesOf('reading_logs')[0]!), [2, 1, 1], '7'],
  [
    'a gap from before an update',
    () => without(older.leavesOf('reading_logs')[0]!, older),
    [2, 1, 1],
    '7',
  ],
  ['a broken index', () => without(whole.leavesOf('idx_logs_book')[0]!), [4, 1, 1], '7'],
  ['no end', () => whole.file.subarray(0, whole.file.length - 3 * PAGE), [4, 1, 1], '7'],
  ['a beginning that is none', () => without(1), [0, 0, 0], null],
])('a library with %s goes on with what was not sent', async (_, damaged, left, user) => {
  const folder = newFolder();
  writeFileSync(join(folder, 'quarlo.db'), damaged());
  const seen = async () => {
    const { rows, kv } = await open(folder);
    const tables = ['reading_logs', 'books', 'scan_shots'].map((table) => rows.rowsOf(table));
    const counts = (await Promise.all(tables)).map(({ length }) => length);
    const marks = ['user_id', 'sync_cursor', 'library_mended'].map((key) => kv.kvGet(key));
    return [counts, ...(await Promise.all(marks))];
  };
  expect(await seen()).toEqual([left, user, null, '1']);
  // As if the app had been closed before the new file became the library.
  rmSync(join(folder, 'documents/second-library'));
  expect(await seen()).toEqual([left, user, null, '1']);

  // A wipe leaves nothing of the family, not even what can't be read.
  await (await open(folder)).db.resetLocalData();
  expect(existsSync(join(folder, 'quarlo.db'))).toBe(false);
});

test.each([
  ['nobody waits for anything', false],
  ['something that was asked for is not done', true],
])('a library that the browser has closed is opened by a new start, while %s', async (_, waits) => {
  const { db, unfinished, unsaved } = start(newFolder());
  const restarted = new Promise<void>((resolve) => db.restartSlot.fill(resolve));
  if (waits) void unfinished.unfinished(new Promise(() => {}));
  // A browser that has closed the library fails with an error of this name. Here the name comes
  // from SQLite, which complains that there is no such table.
  const closed = (await db.getDb()).getFirst(`SELECT 1 FROM InvalidStateError`);
  await expect(closed).rejects.toThrow();
  await restarted;
  expect(unsaved.takeUnsaved()).toBe(waits);

  // A write that fails while the page is still open is noted, too.
  const late = (await db.getDb()).withTransaction((tx) => tx.run(`DELETE FROM InvalidStateError`));
  await expect(late).rejects.toThrow();
  expect(unsaved.takeUnsaved()).toBe(true);
});
