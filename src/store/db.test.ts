/*
 * Tests the local database from its opening to its wipe: the order of writes and transactions,
 * what readers and listeners notice meanwhile, and what a wipe keeps. Many tests start work
 * without awaiting it, hold a transaction open with `pause` or `soon`, and check what the rest
 * does in the meantime. The tests share one database folder, so those that need an empty library
 * wipe it first. The last one loads the modules a second time to act as a new start of the app.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

import { localPhotoUri, writeLocalPhoto } from '@/lib/location-photo-files';
import { documents } from '@/platform/files';

import { addReadingLog } from './reading-logs';
import { getDb, hasFamilyData, localDataRev, resetLocalData, subscribeLocalData } from './db';
import { kvDel, kvGet, kvSet } from './kv';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';
import type * as Modules from '../../tests/support/phone-modules';
import { Chance } from '../../tests/support/chance';
import { databaseFolder, runInAnyOrder, useDatabaseFolder } from '../../tests/support/sqlite';

/**
 * Gives work that is under way, and notices that are sent with a delay, time to happen before a
 * test looks for them or for their absence.
 */
const soon = () => new Promise((resolve) => setTimeout(resolve, 5));

/** A task that waits until it is told to go on. */
function pause() {
  // The promise runs its callback at once, so `goOn` is already the real resolver when it is
  // returned.
  let goOn = () => {};
  const until = new Promise<void>((resolve) => (goOn = resolve));
  return { until, goOn };
}

test('an opening that failed is tried again', async () => {
  const folder = databaseFolder();
  useDatabaseFolder(`${folder}/missing`);
  // The folder doesn't exist, so the opening fails for both callers. If that failed promise were
  // kept, `getDb` would go on failing after the folder is put right. An opening that succeeded is
  // kept: both later calls get the same object.
  await expect(Promise.all([getDb(), getDb()])).rejects.toThrow();
  useDatabaseFolder(folder);
  expect(await getDb()).toBe(await getDb());
  expect(await hasFamilyData()).toBe(false);
});

describe('an open database', () => {
  beforeEach(() => resetLocalData());

  test('a reading logged beside a failing transaction is kept', async () => {
    const db = await getDb();
    const other = pause();
    const failing = db.withTransaction(async (tx) => {
      await tx.run(`INSERT INTO books (id, title) VALUES ('lost', 'Lost')`);
      await other.until;
      throw new Error('no');
    });
    // Asked for while the transaction is still open. If this write slipped into it, the rollback
    // would take the reading along, and if the read beside it did, it would see the book 'lost'.
    const logged = addReadingLog('bear', null, 10);
    const seen = rowsOf('books');
    await soon();
    other.goOn();
    await expect(failing).rejects.toThrow('no');
    expect(await seen).toEqual([]);
    expect(await rowsOf('reading_logs')).toMatchObject([{ id: await logged }]);
  });

  test('transactions and writes keep the order in which they were asked for', async () => {
    const db = await getDb();
    const add = (id: string) => `INSERT INTO books (id, title) VALUES ('${id}', '${id}')`;
    // The first and third wait before they write. Without a queue, 'second' and 'fourth' would
    // overtake them.
    const work = [
      db.withTransaction(async (tx) => void (await soon(), await tx.run(add('first')))),
      db.run(add('second')),
      db.withExclusiveTransaction(async (tx) => void (await soon(), await tx.run(add('third')))),
      db.withTransaction((tx) => tx.run(add('fourth'))),
    ];
    await Promise.all(work);
    expect((await rowsOf('books')).map((row) => row.id)).toEqual([
      'first',
      'second',
      'third',
      'fourth',
    ]);
  });

  test('writes that nobody waits for keep their order too, also after one that failed', async () => {
    const db = await getDb();
    // Statements that are under way together may now finish in another order, so the ids only come
    // out from a to h if each write waits for the one before.
    runInAnyOrder(new Chance(1));
    // Catching at once keeps the error as text for later and avoids an unhandled rejection while
    // the other writes run.
    const failed = db.run(`INSERT INTO nowhere VALUES (1)`).catch(String);
    const ids = [...'abcdefgh'];
    await Promise.all(ids.map((id) => insertBooks({ id })));
    // Back to the normal order, or the tests that follow would be affected too.
    runInAnyOrder(null);
    expect(await failed).toContain('nowhere');
    expect((await rowsOf('books')).map((row) => row.id)).toEqual(ids);
  });

  test('screens go on reading during a long exclusive transaction', async () => {
    const db = await getDb();
    await kvSet('a', '1');
    const page = pause();
    const applying = db.withExclusiveTransaction(async (tx) => {
      await tx.run(`UPDATE kv SET value = '2'`);
      await page.until;
    });
    await soon();
    // Not awaited here: this write has to wait for the exclusive transaction, which only ends
    // after `goOn`. The read below must not wait like that, or the test would hang. It gets '1',
    // since the '2' isn't committed yet.
    const written = db.withTransaction((tx) => kvSet('b', '3', tx));
    expect(await kvGet('a')).toBe('1');
    page.goOn();
    await Promise.all([applying, written]);
    expect([await kvGet('a'), await kvGet('b')]).toEqual(['2', '3']);
  });

  test('settings that are asked for in one moment come with one query, and never from before', async () => {
    const db = await getDb();
    await kvSet('a', '1');
    // The spy sits on the shared connection, so it counts the queries that `kvGet` makes.
    const reads = jest.spyOn(db, 'getAll');
    const read = () => Promise.all(['a', 'b', 'a'].map((key) => kvGet(key)));
    expect(await read()).toEqual(['1', null, '1']);
    expect(reads).toHaveBeenCalledTimes(1);
    // Begun before 'b' is written and deliberately left open. The read after the write must not
    // join this older query, which may have no value for 'b'.
    const first = read();
    await kvSet('b', '2');
    expect(await read()).toEqual(['1', '2', '1']);
    await first;
    reads.mockRestore();
  });

  test('screens hear once of a burst or a transaction, and never of settings', async () => {
    // Lets the notice of the wipe before this test go out, so that the new listener doesn't count
    // it.
    await soon();
    const db = await getDb();
    const heard = jest.fn();
    const leave = subscribeLocalData(heard);
    const since = localDataRev();
    await insertBooks({ id: 'a' }, { id: 'b' }, { id: 'c' });
    await expect(insertBooks({ id: 'a' })).rejects.toThrow();
    // Each of the three inserted rows raises the count by one, and the failed insert adds nothing.
    // The listener still hears only once.
    expect(localDataRev()).toBe(since + 3);
    await soon();
    expect(heard).toHaveBeenCalledTimes(1);

    await kvSet('a', '1');
    await kvSet('a', '2');
    await kvDel('none');
    // A write to the settings must be recognised in plain SQL as well, despite the line break, the
    // small letters and the capitals of the table name.
    await db.run(`\n  insert or replace into KV (key, value) VALUES ('a', '3')`);
    await soon();
    expect([localDataRev(), heard.mock.calls.length]).toEqual([since + 3, 1]);

    await db.withTransaction(async (tx) => {
      await tx.run(`DELETE FROM books`);
      // Even after a pause the listener has heard nothing new, because the transaction is still
      // open. Its one call comes after the end.
      await soon();
      expect(heard).toHaveBeenCalledTimes(1);
    });
    await soon();
    expect([localDataRev(), heard.mock.calls.length]).toEqual([since + 5, 2]);
    leave();
    await insertBooks({ id: 'd' });
    await soon();
    expect(heard).toHaveBeenCalledTimes(2);
  });
});

describe('a wipe', () => {
  // Settings of several kinds. `ui_lang`, `shelf_view`, the feed and the celebrated plan outlast
  // each wipe below, while `user_id` has to stay only when an option asks for it.
  const keys = [
    'user_id',
    'sync_cursor',
    'ui_lang',
    'shelf_view',
    'inbox_feed_v2:u:f',
    'celebrated_plan_mia',
    'wish_other_editions',
  ];

  beforeEach(async () => {
    await resetLocalData();
    for (const key of keys) await kvSet(key, '1');
    await insert('family_books', { id: 's', book_id: 'b', deleted: 1 });
  });

  const keptKeys = async () => (await rowsOf('kv')).map((row) => row.key);

  test.each([
    [{}, []],
    [{ keepIdentity: true }, ['user_id']],
    [{ keepOwner: true }, ['user_id']],
  ])('keeps what is not the family: %j', async (keeps, more) => {
    const kept = ['ui_lang', 'shelf_view', 'inbox_feed_v2:u:f', 'celebrated_plan_mia', ...more];
    // The photo is a file outside the database, so emptying the tables alone would leave it
    // behind.
    await writeLocalPhoto('hall', 'QUJD');
    expect(await hasFamilyData()).toBe(true);
    await resetLocalData(keeps);
    expect(await hasFamilyData()).toBe(false);
    expect(await keptKeys()).toEqual(expect.arrayContaining(kept));
    // `arrayContaining` accepts further keys, so the number is checked as well: with four kept
    // keys, `kv` must have exactly six rows.
    expect(await keptKeys()).toHaveLength(kept.length + 2);
    expect(await localPhotoUri('hall')).toBeNull();
  });

  test('leaves nothing in the phone’s files', async () => {
    await insert('family_notes', { id: 'n', book_id: 'b', body: 'Mia is afraid of owls' });
    // Searches the raw bytes of each file with '.db' in its name, which includes SQLite's
    // write-ahead log. A query wouldn't do, as SQLite can leave the text of deleted rows in its
    // files. Finding the note before the wipe proves that the search works.
    const isThere = () =>
      readdirSync(databaseFolder())
        .filter((name) => name.includes('.db'))
        .some((name) => readFileSync(join(databaseFolder(), name)).includes('afraid of owls'));
    expect(isThere()).toBe(true);
    await resetLocalData();
    expect(isThere()).toBe(false);
  });

  test('leaves the work of a family that goes on in another one, once all is sent', async () => {
    await kvSet('coread_timer', '1');
    await insertBooks({ id: 'new', pending: 1 }, { id: 'old' });
    await insert('children', { id: 'mia', name: 'Mia', dirty: 1 });
    // Mia's row is unsent, so the wipe is refused as a whole: it returns false and her row stays.
    expect(await resetLocalData({ keepWork: true })).toBe(false);
    expect(await rowsOf('children')).toHaveLength(1);

    // Now the wipe goes ahead. The pending book 'new' and the timer stay, while the child, the
    // book 'old' and the sync cursor go.
    await (await getDb()).run('UPDATE children SET dirty = 0');
    expect(await resetLocalData({ keepWork: true })).toBe(true);
    expect(await rowsOf('children')).toEqual([]);
    expect(await rowsOf('books')).toMatchObject([{ id: 'new' }]);
    expect([await kvGet('coread_timer'), await kvGet('sync_cursor')]).toEqual(['1', null]);
  });

  test('that is cut off has not begun', async () => {
    const db = await getDb();
    // Makes the wipe fail halfway: SQLite can't create an index with the name of a table.
    await db.exec(`DROP INDEX idx_logs_book; CREATE TABLE idx_logs_book (id)`);
    // The error must undo the steps before it, so both the family's data and the cursor are still
    // there.
    await expect(resetLocalData()).rejects.toThrow('idx_logs_book');
    expect(await hasFamilyData()).toBe(true);
    expect(await kvGet('sync_cursor')).toBe('1');
    // Frees the name again, or the wipe in the next test would fail as well.
    await db.exec(`DROP TABLE idx_logs_book`);
  });
});

test('pictures that a wipe has left, because the app was closed, go at the next start', async () => {
  await writeLocalPhoto('hall', 'QUJD');
  // A removal that never ends stops the wipe at its pictures, as closing the app would. That is
  // why the wipe below isn't awaited.
  const removing = jest.spyOn(documents, 'remove').mockReturnValue(new Promise(() => {}));
  void resetLocalData();
  // Waits until the wipe has got as far as the pictures. Only then is the real `remove` put back.
  while (removing.mock.calls.length === 0) await soon();
  removing.mockRestore();
  expect(await localPhotoUri('hall')).not.toBeNull();

  let started!: typeof Modules;
  // A second copy of the modules has its own state, like a newly started app. It has to be pointed
  // to the same folder to find what the first one left.
  jest.isolateModules(() => (started = jest.requireActual('../../tests/support/phone-modules')));
  started.sqlite.useDatabaseFolder(databaseFolder());
  // Opening the database is all that happens here, so it must be what removes the picture.
  await started.db.getDb();
  expect(await localPhotoUri('hall')).toBeNull();
});
