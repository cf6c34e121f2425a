/*
 * Upgrades real SQLite files with `migrate` and checks both the layout and the rows that come out.
 * Files start empty, from the script of an earlier version, or from today's layout with something
 * taken away or added. Many tests run `migrate` twice on one file, since it has to recognise what
 * is done already. The last test cuts the upgrade off after each number of calls in turn and lets
 * a second run finish it.
 */
import { copyFile } from 'node:fs/promises';
import { join } from 'node:path';

import { readLocalPhoto } from '@/lib/location-photo-files';
import { documents } from '@/platform/files';
import { openSqlite, type SqlConnection, type SqliteDriver } from '@/platform/sqlite';

import { migrate } from './migrate';
import { TABLES } from './schema';
import { databaseFolder } from '../../tests/support/sqlite';

const pathOf = (name: string) => join(databaseFolder(), name);

/**
 * Collects each connection for closing after the test. One that a test has closed itself may fail
 * to close again, which is ignored.
 */
const opened: SqliteDriver[] = [];
let files = 0;

/**
 * The default name is worked out at each call without a name, so each of those gets a new file.
 * Passing a name that was used before opens the same file again.
 */
async function fileOf(script = '', name = `file-${(files += 1)}.db`) {
  const db = await openSqlite(name);
  opened.push(db);
  await db.exec(script);
  return db;
}

afterEach(async () => {
  jest.restoreAllMocks();
  for (const db of opened.splice(0)) await db.close().catch(() => {});
});

/**
 * Column names are sorted before they are joined, because a column added by an upgrade stands last
 * in its table, but elsewhere in a new one. Types and defaults aren't compared.
 */
async function layoutOf(db: SqlConnection) {
  const columns = await db.getAll<{ name: string; columns: string }>(
    `SELECT t.name, (SELECT group_concat(name) FROM (SELECT name FROM pragma_table_info(t.name) ORDER BY name)) AS columns
     FROM sqlite_master t WHERE type = 'table' ORDER BY t.name`,
  );
  const indexes = await db.getAll(
    `SELECT name FROM sqlite_master WHERE type = 'index' ORDER BY name`,
  );
  return { columns, indexes };
}

/** The first version: the family's books, readings and plans, without the columns for a sync. */
const FIRST = `
CREATE TABLE books (id TEXT PRIMARY KEY, isbn TEXT, title TEXT NOT NULL, author TEXT, publisher TEXT,
  cover_url TEXT, insight TEXT, ai_status TEXT, shelf TEXT);
CREATE UNIQUE INDEX idx_books_isbn ON books (isbn);
CREATE TABLE reading_logs (id TEXT PRIMARY KEY, book_id TEXT, read_at TEXT, duration_min INTEGER, note TEXT);
CREATE INDEX idx_logs_book ON reading_logs (book_id);
CREATE TABLE plans (id TEXT PRIMARY KEY, content TEXT);
CREATE TABLE kv (key TEXT PRIMARY KEY, value TEXT NOT NULL);
INSERT INTO books (id, isbn, title, ai_status) VALUES ('1', '978', 'Bear', 'done'), ('2', NULL, 'Cat', NULL);
INSERT INTO reading_logs VALUES ('a', '1', '2020-05-01 20:00:00', 10, 'again!'), ('b', '2', '2020-05-02 20:00:00', NULL, NULL),
  ('c', 'gone', '2020-05-02 20:00:00', NULL, NULL);
INSERT INTO plans VALUES ('p', '{}');
INSERT INTO kv VALUES ('sync_cursor', '7'), ('celebrated_plan_mia', '1'), ('ui_lang', 'en');
`;

/** A later version, whose last upgrade was cut off: some of the columns are missing. */
const LATER = `
CREATE TABLE books (id TEXT PRIMARY KEY, isbn TEXT, title TEXT NOT NULL, author TEXT, publisher TEXT, cover_url TEXT,
  insight TEXT, ai_status TEXT NOT NULL DEFAULT 'none', rev INTEGER NOT NULL DEFAULT 0, pending INTEGER NOT NULL DEFAULT 0,
  kind TEXT NOT NULL DEFAULT 'single');
CREATE TABLE family_books (id TEXT PRIMARY KEY, book_id TEXT NOT NULL, note TEXT, away_reason TEXT,
  rev INTEGER NOT NULL DEFAULT 0, dirty INTEGER NOT NULL DEFAULT 0, deleted INTEGER NOT NULL DEFAULT 0);
CREATE TABLE reading_logs (id TEXT PRIMARY KEY, book_id TEXT NOT NULL, child_id TEXT, read_at TEXT NOT NULL, reaction TEXT,
  rev INTEGER NOT NULL DEFAULT 0, dirty INTEGER NOT NULL DEFAULT 0, deleted INTEGER NOT NULL DEFAULT 0);
CREATE TABLE location_photos (location_id TEXT PRIMARY KEY, image TEXT NOT NULL, uploaded INTEGER NOT NULL DEFAULT 0);
CREATE TABLE kv (key TEXT PRIMARY KEY, value TEXT NOT NULL);
INSERT INTO books (id, title) VALUES ('1', 'Bear');
INSERT INTO family_books (id, book_id, note) VALUES ('s', '1', 'torn');
INSERT INTO reading_logs (id, book_id, read_at) VALUES ('a', '##1', '2025-03-01T20:15:00'), ('b', '1', '2025-03-01 20:15:00');
INSERT INTO location_photos VALUES ('hall', 'QUJD', 1), ('attic', 'REVG', 0);
INSERT INTO kv VALUES ('sync_repull_gen', '1'), ('sync_cursor', '7'), ('celebrate_reset_v2', '1'), ('celebrated_plan_mia', '1');
`;

const all = <T>(db: SqlConnection, sql: string) => db.getAll<T>(sql);

/**
 * Books show up only if they have a row in `family_books`, and also if they have no reading.
 * `dated` says merely whether there is a creation time, as the time itself may differ from run to
 * run.
 */
const readings = (db: SqlConnection) =>
  all(
    db,
    `SELECT b.isbn, b.title, b.ai_status, b.pending, f.dirty, f.created_at IS NOT NULL AS dated, l.read_at, l.duration_min, l.note, l.dirty AS log_dirty
    FROM books b JOIN family_books f ON f.book_id = b.id LEFT JOIN reading_logs l ON l.book_id = b.id ORDER BY b.title`,
  );

/**
 * The first version had no `pending` or `dirty`; after the upgrade both are 1 for all its rows.
 * The missing `ai_status` of the second book has become `none`.
 */
const FIRST_READINGS = [
  {
    isbn: '978',
    title: 'Bear',
    ai_status: 'done',
    pending: 1,
    dirty: 1,
    dated: 1,
    read_at: '2020-05-01 20:00:00',
    duration_min: 10,
    note: 'again!',
    log_dirty: 1,
  },
  {
    isbn: null,
    title: 'Cat',
    ai_status: 'none',
    pending: 1,
    dirty: 1,
    dated: 1,
    read_at: '2020-05-02 20:00:00',
    duration_min: null,
    note: null,
    log_dirty: 1,
  },
];

test.each([
  ['new', ''],
  ['first', FIRST],
  ['later', LATER],
])('a %s file gets the layout of today, once', async (_, script) => {
  const db = await fileOf(script);
  await migrate(db);
  const layout = await layoutOf(db);
  // Both sides are sorted by name and joined by commas, the separator that `group_concat` uses by
  // default.
  expect(layout.columns).toEqual(
    Object.entries(TABLES)
      .map(([name, columns]) => ({ name, columns: Object.keys(columns).sort().join() }))
      .sort((a, b) => (a.name < b.name ? -1 : 1)),
  );
  // A fresh file serves as the model for the indexes, so an upgraded file must have neither more
  // nor fewer.
  const fresh = await fileOf();
  await migrate(fresh);
  expect(layout.indexes).toEqual(await layoutOf(fresh).then((of) => of.indexes));

  // `total_changes()` counts the rows that this connection has inserted, updated or deleted, so an
  // equal total shows that the second run wrote none.
  const { total } = (await db.getFirst<{ total: number }>(`SELECT total_changes() AS total`))!;
  await migrate(db);
  expect(await db.getFirst(`SELECT total_changes() AS total`)).toEqual({ total });
});

test('the first version had only a shelf: it is kept, with its readings', async () => {
  const db = await fileOf(FIRST);
  await migrate(db);
  expect(await readings(db)).toEqual(FIRST_READINGS);
  // The sync cursor and the note of the celebrated plan are gone, the language stays, and two
  // markers of finished steps have been added.
  expect(await all(db, `SELECT key FROM kv ORDER BY key`)).toEqual(
    ['celebrate_reset_v2', 'sync_repull_gen', 'ui_lang'].map((key) => ({ key })),
  );
});

test('a later file keeps its rows, mended', async () => {
  // Taken before the spy replaces it, so that the mock can call the real function without calling
  // itself.
  const write = documents.write;
  jest.spyOn(documents, 'write').mockImplementation((path, base64) => {
    if (path.includes('attic')) throw new Error('the phone is full');
    return write(path, base64);
  });
  const db = await fileOf(LATER);
  await migrate(db);
  // The first reading had `##1` as its book and a T in its time. Both are mended and the row is
  // marked `dirty`, while the second was right already and stays at 0.
  expect(await all(db, `SELECT id, book_id, read_at, dirty FROM reading_logs`)).toEqual([
    { id: 'a', book_id: '1', read_at: '2025-03-01 20:15:00', dirty: 1 },
    { id: 'b', book_id: '1', read_at: '2025-03-01 20:15:00', dirty: 0 },
  ]);
  // The shelf row gets the new column without a value; no creation time is made up for it.
  expect(await all(db, `SELECT note, created_at FROM family_books`)).toEqual([
    { note: 'torn', created_at: null },
  ]);
  // The picture of `hall` has moved to a file and left an empty string behind. That of `attic`
  // couldn't be written, so it stays in the table. Neither changes its `uploaded`.
  expect(await all(db, `SELECT * FROM location_photos`)).toEqual([
    { location_id: 'hall', image: '', uploaded: 1 },
    { location_id: 'attic', image: 'REVG', uploaded: 0 },
  ]);
  expect(await readLocalPhoto('hall')).toBe('QUJD');
  // Unlike in the first version's file, `celebrate_reset_v2` was set before the upgrade, and the
  // celebrated plan is still there afterwards.
  expect(await all(db, `SELECT key FROM kv ORDER BY key`)).toEqual(
    ['celebrate_reset_v2', 'celebrated_plan_mia', 'late_columns', 'sync_repull_gen'].map((key) => ({
      key,
    })),
  );
});

// The last value is the cursor expected after the upgrade: null if it was removed, 7 if it was
// left alone.
test.each([
  ['a shared column', 'ALTER TABLE family_notes DROP COLUMN private', null],
  ['a shared table', 'DROP TABLE list_follows', null],
  ['a column of its own', 'ALTER TABLE page_evidence_drafts DROP COLUMN title', { value: '7' }],
])('a file that lacked %s pulls what others wrote there, once', async (_, older, cursor) => {
  const db = await fileOf();
  // Sets the cursor anew before each upgrade, since the one before may have removed it. The second
  // call then shows that a file whose gap is filled keeps its cursor.
  const cursorAfterUpgrade = async () => {
    await db.exec(`INSERT OR REPLACE INTO kv VALUES ('sync_cursor', '7')`);
    await migrate(db);
    return db.getFirst(`SELECT value FROM kv WHERE key = 'sync_cursor'`);
  };
  await migrate(db);
  await db.exec(older);
  expect(await cursorAfterUpgrade()).toEqual(cursor);
  expect(await cursorAfterUpgrade()).toEqual({ value: '7' });
});

test('what an older version has passed over comes again to the newer one', async () => {
  let newer!: typeof migrate;
  // Loads a second copy of the schema and of `migrate`, and adds a column to that copy only.
  // `newer` thus acts as a later version, while the imported `migrate` doesn't know the column.
  jest.isolateModules(() => {
    const { TABLES: known } = jest.requireActual<{ TABLES: typeof TABLES }>('./schema');
    Object.assign(known.family_books, { mood: 'TEXT' });
    newer = jest.requireActual('./migrate').migrate;
  });
  const db = await fileOf();
  await migrate(db);
  await newer(db);
  // From here on the file has the column already, so its absence can't be what makes `newer`
  // remove the cursor. What counts is that the older version has run in between.
  await db.exec(`INSERT INTO kv VALUES ('sync_cursor', '7')`);
  const cursor = () => db.getFirst(`SELECT value FROM kv WHERE key = 'sync_cursor'`);
  await migrate(db);
  expect(await cursor()).toEqual({ value: '7' });
  await newer(db);
  expect(await cursor()).toBeNull();
});

// The note without a `user_id` counts as the device's own and stays; only the one by `mum` goes.
test('a child’s own device keeps its own notes alone, a parent’s phone all', async () => {
  const db = await fileOf();
  await migrate(db);
  await db.exec(`
    INSERT INTO kv VALUES ('user_id', 'mia');
    INSERT INTO family_notes (id, book_id, user_id, body)
    VALUES ('own', '1', 'mia', 'A bear!'), ('new', '1', NULL, 'Again!'), ('mum', '1', 'mum', 'Ask her why');`);
  // Upgrades the file again before each look, because the notes are removed during `migrate`.
  const notes = async () => {
    await migrate(db);
    return (await all<{ id: string }>(db, `SELECT id FROM family_notes ORDER BY rowid`)).map(
      ({ id }) => id,
    );
  };
  // The user is `mia` here too, but without `my_child_id` nothing is removed.
  expect(await notes()).toEqual(['own', 'new', 'mum']);
  await db.exec(`INSERT INTO kv VALUES ('my_child_id', 'mia')`);
  expect(await notes()).toEqual(['own', 'new']);
});

test('an earlier upgrade that was cut off between copying and cleaning up is finished', async () => {
  const db = await fileOf();
  await migrate(db);
  // Both old tables are still there, and the book has been copied under a new id but its reading
  // hasn't. The shared isbn links the copy to the old row.
  await db.exec(`
    CREATE TABLE books__old (id TEXT PRIMARY KEY, isbn TEXT, title TEXT);
    CREATE TABLE reading_logs__old (id TEXT PRIMARY KEY, book_id TEXT, read_at TEXT, duration_min INTEGER, note TEXT);
    INSERT INTO books__old VALUES ('1', '978', 'Bear');
    INSERT INTO reading_logs__old VALUES ('a', '1', '2020-05-01 20:00:00', 10, NULL);
    INSERT INTO books (id, isbn, title, pending) VALUES ('copy', '978', 'Bear', 1);`);
  await migrate(db);
  // There must be one book only, and the reading that pointed to `1` must now belong to `copy`.
  expect(
    await all(
      db,
      `SELECT b.id, l.duration_min FROM books b JOIN family_books f ON f.book_id = b.id
    JOIN reading_logs l ON l.book_id = b.id`,
    ),
  ).toEqual([{ id: 'copy', duration_min: 10 }]);
});

test('an upgrade that is cut off at any statement loses nothing', async () => {
  // Closed at once, so that the file is complete when it is copied for each round.
  await (await fileOf(FIRST, 'first.db')).close();
  // Has no end condition: each round allows one more call, and the first upgrade that gets through
  // returns from the test.
  for (let killedAfter = 1; ; killedAfter += 1) {
    const name = `killed-${killedAfter}.db`;
    await copyFile(pathOf('first.db'), pathOf(name));
    const db = await fileOf('', name);
    let left = killedAfter;
    // The four wrapped methods share the counter `left`. With `killedAfter` at 3, three calls go
    // through, whichever they are, and all later ones reject.
    const dying =
      <A extends unknown[], T>(act: (...args: A) => Promise<T>) =>
      (...args: A) =>
        left-- > 0 ? act(...args) : Promise.reject(new Error('killed'));
    // Turns the outcome into a flag: false if the upgrade finished, true if it was cut off.
    const killed = await migrate({
      run: dying(db.run),
      exec: dying(db.exec),
      getFirst: dying(db.getFirst) as SqlConnection['getFirst'],
      getAll: dying(db.getAll) as SqlConnection['getAll'],
    }).then(
      () => false,
      () => true,
    );
    // SQLite does this itself when an app opens a file with an unfinished transaction.
    if (killed) await db.exec('ROLLBACK').catch(() => {});
    await db.close();

    // Opens the same file with a working connection, as after a restart, and the second run has to
    // reach the same rows as an undisturbed one.
    const again = await fileOf('', name);
    await migrate(again);
    expect(await readings(again)).toEqual(FIRST_READINGS);
    if (killed) continue;
    // Makes sure that the upgrade was really cut off at ten or more points, and didn't get through
    // in the first rounds.
    expect(killedAfter).toBeGreaterThan(10);
    return;
  }
});
