import { PENDING_TITLE } from '@/lib/book-title';
import { localDateTime } from '@/lib/day';
import { writeLocalPhoto } from '@/lib/location-photo-files';
import { randomUuid } from '@/platform/random';
import { type SqlConnection, type SqlRow } from '@/platform/sqlite';

import { noteLate } from './late-columns';
import { schemaScript, TABLES } from './schema';

/**
 * Brings a file of any earlier version up to date. Which tables and columns are missing is read
 * from the file itself. It is all one transaction, so an upgrade that is cut off leaves the file as
 * it was.
 */
export async function migrate(db: SqlConnection): Promise<void> {
  await db.exec('PRAGMA journal_mode = WAL');
  await db.exec('BEGIN IMMEDIATE');
  try {
    const columns = await columnsByTable(db);
    const oldBooks = await takeOldTable(db, columns, 'books', 'pending');
    const oldLogs = await takeOldTable(db, columns, 'reading_logs', 'dirty');
    await takeOldTable(db, columns, 'plans', 'dirty');
    await db.exec(schemaScript(columns));
    await noteLacking(db, columns);
    await movePhotosToFiles(db);
    await db.exec(MENDED_VALUES);
    await db.exec(ONCE);
    if (oldBooks.length + oldLogs.length > 0) await copyOldRows(db, oldBooks, oldLogs);
    await db.exec('COMMIT');
  } catch (error) {
    await db.exec('ROLLBACK').catch(() => {});
    throw error;
  }
}

type Columns = Map<string, Set<string>>;

async function columnsByTable(db: SqlConnection): Promise<Columns> {
  const rows = await db.getAll<{ table_name: string; column_name: string }>(
    `SELECT t.name AS table_name, c.name AS column_name
     FROM sqlite_master t JOIN pragma_table_info(t.name) c WHERE t.type = 'table'`,
  );
  const found: Columns = new Map();
  for (const { table_name: table, column_name: column } of rows) {
    found.set(table, (found.get(table) ?? new Set()).add(column));
  }
  return found;
}

/** The tables that phones share through the service, whose rows have a revision. */
const SHARED = Object.entries(TABLES).filter(([, columns]) => 'rev' in columns);

/**
 * Other phones may have filled columns that this file did not have until now. So everything is
 * pulled again. Otherwise this phone's next change of such a row would empty those columns for
 * everybody.
 */
async function noteLacking(db: SqlConnection, found: Columns): Promise<void> {
  for (const [table, columns] of SHARED) {
    const known = found.get(table);
    const added = Object.keys(columns).filter((name) => !known?.has(name));
    if (added.length === 0) continue;
    await db.exec(`DELETE FROM kv WHERE key = 'sync_cursor'`);
    if (known) await noteLate(db, table, added);
  }
}

/**
 * Drops a table that lacks `column`, because its layout is too old for missing columns to be added,
 * and returns its rows. A table whose name ends in `__old` was left by an earlier version, whose
 * upgrade was cut off.
 */
async function takeOldTable(
  db: SqlConnection,
  columns: Columns,
  table: string,
  column: string,
): Promise<SqlRow[]> {
  const taken: SqlRow[] = [];
  for (const name of [`${table}__old`, table]) {
    const found = columns.get(name);
    if (!found || (name === table && found.has(column))) continue;
    taken.push(...(await db.getAll(`SELECT * FROM ${name}`)));
    await db.exec(`DROP TABLE ${name}`);
    columns.delete(name);
  }
  return taken;
}

/** Moves pictures of places into files. One that can't be written stays usable in the table. */
async function movePhotosToFiles(db: SqlConnection): Promise<void> {
  const stored = await db.getAll<{ location_id: string }>(
    `SELECT location_id FROM location_photos WHERE image <> '' ORDER BY rowid`,
  );
  for (const { location_id: id } of stored) {
    const photo = await db.getFirst<{ image: string }>(
      `SELECT image FROM location_photos WHERE location_id = ?`,
      [id],
    );
    if (photo && (await writeLocalPhoto(id, photo.image))) {
      await db.run(`UPDATE location_photos SET image = '' WHERE location_id = ?`, [id]);
    }
  }
}

/**
 * Repairs what earlier versions wrote: book ids that begin with "#", times with a "T" in the
 * middle, and other people's notes on a child's own device.
 */
const MENDED_VALUES = `
UPDATE reading_logs SET book_id = ltrim(book_id, '#'), dirty = 1 WHERE book_id GLOB '#*';
UPDATE plan_picks SET book_id = ltrim(book_id, '#'), dirty = 1 WHERE book_id GLOB '#*';
UPDATE reading_logs SET read_at = replace(read_at, 'T', ' ')
WHERE rowid IN (SELECT rowid FROM reading_logs WHERE instr(read_at, 'T'));
DELETE FROM family_notes WHERE EXISTS (
  SELECT 1 FROM kv child JOIN kv me ON me.key = 'user_id'
  WHERE child.key = 'my_child_id' AND child.value <> '' AND family_notes.user_id <> me.value);
`;

/** Raise this number to make each phone pull everything again, once. */
const REPULL_GEN = 2;

/**
 * Each new shared column or table raises this number, which also makes phones pull everything
 * again. A browser may open an older version of the app after a newer one. The older one stores its
 * own, lower number, so the newer one pulls again what the older one had no column for.
 */
const PULLED_FOR = REPULL_GEN * 1000 + SHARED.flatMap(([, columns]) => Object.keys(columns)).length;

/**
 * Runs at every start, but each part takes effect only once after the upgrade that needs it: the
 * first makes the next sync pull everything again, the second forgets what has been celebrated.
 */
const ONCE = `
DELETE FROM kv WHERE key = 'sync_cursor'
  AND NOT EXISTS (SELECT 1 FROM kv WHERE key = 'sync_repull_gen' AND CAST(value AS INTEGER) >= ${PULLED_FOR});
INSERT INTO kv (key, value) VALUES ('sync_repull_gen', '${PULLED_FOR}')
  ON CONFLICT (key) DO UPDATE SET value = excluded.value WHERE value <> excluded.value;
DELETE FROM kv WHERE key LIKE 'celebrated%'
  AND NOT EXISTS (SELECT 1 FROM kv WHERE key = 'celebrate_reset_v2');
INSERT INTO kv (key, value) VALUES ('celebrate_reset_v2', '1') ON CONFLICT (key) DO NOTHING;
`;

/**
 * The oldest layout held only the family's own books. They come onto the shelf under new ids, as
 * books that the service has yet to find in the catalogue. Their readings follow them.
 */
async function copyOldRows(db: SqlConnection, books: SqlRow[], logs: SqlRow[]): Promise<void> {
  const known = await db.getAll<{ id: string; isbn: string | null }>(`SELECT id, isbn FROM books`);
  const idOfIsbn = new Map(known.map((book) => [book.isbn, book.id]));
  const newIds = new Map(known.map((book) => [book.id, book.id]));
  const copies = books.map((old) => {
    const isbn = (old.isbn as string) || null;
    const id = (isbn && idOfIsbn.get(isbn)) || randomUuid();
    idOfIsbn.set(isbn, id);
    newIds.set(old.id as string, id);
    return { ...old, id, isbn, title: old.title ?? PENDING_TITLE, shelf_id: randomUuid() };
  });
  const readings = logs
    .filter((log) => newIds.has(log.book_id as string))
    .map((log) => ({ ...log, id: randomUuid(), book_id: newIds.get(log.book_id as string)! }));

  await db.run(
    `INSERT INTO books (id, isbn, title, author, publisher, cover_url, insight, ai_status, pending)
     SELECT value ->> 'id', value ->> 'isbn', value ->> 'title', value ->> 'author',
       value ->> 'publisher', value ->> 'cover_url', value ->> 'insight',
       COALESCE(value ->> 'ai_status', 'none'), 1
     FROM json_each(?) WHERE true ON CONFLICT DO NOTHING`,
    [JSON.stringify(copies)],
  );
  await db.run(
    `INSERT INTO family_books (id, book_id, created_at, dirty)
     SELECT value ->> 'shelf_id', value ->> 'id', ?, 1
     FROM json_each(?) WHERE true ON CONFLICT DO NOTHING`,
    [localDateTime(), JSON.stringify(copies)],
  );
  await db.run(
    `INSERT INTO reading_logs (id, book_id, read_at, duration_min, note, dirty)
     SELECT value ->> 'id', value ->> 'book_id', value ->> 'read_at', value ->> 'duration_min',
       value ->> 'note', 1
     FROM json_each(?)`,
    [JSON.stringify(readings)],
  );
}
