import { wipeLocalPhotos } from '@/lib/location-photo-files';
import { slot } from '@/lib/slot';
import { hasUnfinished } from '@/lib/unfinished';
import { randomUuid } from '@/platform/random';
import { openSqlite, removeSqlite, type SqlConnection, type SqliteDriver } from '@/platform/sqlite';

import { isDamage, replaceLibrary } from './damage';
import { libraryFile } from './library-file';
import { bumpLocalRev, isFamilyWrite, tellAtEnd } from './local-changes';
import { migrate } from './migrate';
import { hasUnsent, type Keeps, resetTables } from './reset';
import { statementQueue } from './statement-queue';
import { noteUnsaved, seesClosed } from './unsaved';

export { bumpLocalRev, countWrite, localDataRev, subscribeLocalData } from './local-changes';

/** What a store function runs its statements on: the database, or the caller's transaction. */
export interface Sql extends SqlConnection {
  /**
   * For work that can't be undone, such as deleting a file: runs once the transaction is committed,
   * or at once when there is none.
   */
  afterCommit: (work: () => Promise<void>) => void;
}

interface LocalDb extends Sql {
  /**
   * Runs the task in one transaction. Statements that don't use its `tx` wait for its end. So the
   * task hands `tx` to every store function that it calls: otherwise it would wait for itself.
   */
  withTransaction: <T>(task: (tx: Sql) => Promise<T>) => Promise<T>;
  /**
   * The same for long work. On a phone it has a connection of its own, so that screens can go on
   * reading meanwhile.
   */
  withExclusiveTransaction: <T>(task: (tx: Sql) => Promise<T>) => Promise<T>;
  /** Writes the file anew, without what was deleted. Reads wait for it, too. */
  rewrite: () => Promise<void>;
}

const REWRITE = 'VACUUM; PRAGMA wal_checkpoint(TRUNCATE)';

/** A connection that reports each write that has changed a row, so that screens load again. */
const counted = (connection: SqlConnection): SqlConnection => ({
  async run(sql, params) {
    const result = await connection.run(sql, params);
    if (result.changes > 0) bumpLocalRev(sql);
    return result;
  },
  async exec(sql) {
    await connection.exec(sql);
    bumpLocalRev(sql);
  },
  getFirst: connection.getFirst,
  getAll: connection.getAll,
});

/** Runs a transaction and, once it is committed, the work that it has put off until then. */
async function thenAfter<T>(transaction: (later: Sql['afterCommit']) => Promise<T>): Promise<T> {
  const works: (() => Promise<void>)[] = [];
  const result = await transaction((work) => void works.push(work));
  await Promise.allSettled(works.map((work) => work()));
  return result;
}

/** Restarts the app. */
export const restartSlot = slot(() => {});

/**
 * If this write fails because the browser has closed the library, the next start tells the user.
 * Not every caller shows an error.
 */
function noted<T>(write: Promise<T>): Promise<T> {
  write.catch(noteUnsaved);
  return write;
}

function localDb(driver: SqliteDriver): LocalDb {
  const queue = statementQueue((error) => {
    const isDamaged = isDamage(error);
    if (isEnding || !(isDamaged || seesClosed(error))) return;
    isEnding = true;
    startAnew(isDamaged).catch((reason) => console.warn('[library]', reason));
  });
  const shared = counted(driver);
  let isEnding = false;

  /**
   * A browser has a single connection. A write that fails there because the disk is full leaves its
   * transaction open, and all later writes would end up in that. So each write gets a transaction
   * of its own, which is rolled back when it fails.
   */
  const single = counted({
    ...driver,
    run: driver.separateExclusive
      ? driver.run
      : (sql, params) => driver.exclusive((tx) => tx.run(sql, params)),
  });

  const startAnew = (isDamaged: boolean) =>
    queue.alone(async () => {
      if (!isDamaged) {
        // Later statements aren't held back: they fail on the closed file, so callers get an error.
        if (hasUnfinished()) noteUnsaved();
        return restartSlot.call();
      }
      const fresh = await replaceLibrary(driver, bringUpToDate);
      await fresh.close();
      restartSlot.call();
      // Holds back all later statements until the app has restarted. The damaged file might accept
      // a write, which would be lost, because another file is the library now.
      await new Promise(() => {});
    });

  return {
    afterCommit: (work) => void work().catch(() => {}),
    run(sql, params) {
      const write = queue.write(() => single.run(sql, params), sql);
      return isFamilyWrite(sql) ? noted(write) : write;
    },
    exec: (sql) => queue.write(() => shared.exec(sql), sql),
    getFirst: (sql, params) => queue.read(() => shared.getFirst(sql, params), sql),
    getAll: (sql, params) => queue.read(() => shared.getAll(sql, params), sql),
    withTransaction(task) {
      const done = thenAfter((afterCommit) =>
        queue.alone(() =>
          tellAtEnd(async () => {
            await driver.exec('BEGIN IMMEDIATE');
            try {
              const result = await task({ ...shared, afterCommit });
              await driver.exec('COMMIT');
              return result;
            } catch (error) {
              await driver.exec('ROLLBACK').catch(() => {});
              throw error;
            }
          }),
        ),
      );
      return noted(done);
    },
    withExclusiveTransaction(task) {
      const wait = driver.separateExclusive ? queue.apart : queue.alone;
      return thenAfter((afterCommit) =>
        wait(() =>
          tellAtEnd(() => driver.exclusive((tx) => task({ ...counted(tx), afterCommit }))),
        ),
      );
    },
    rewrite: () => queue.alone(() => driver.exec(REWRITE)),
  };
}

/** Set by a wipe until nothing of the wiped data is left in any file. */
const FILES_LEFT = 'location_photos_left';

/**
 * Deletes the files that a wipe has left: the pictures of the family's places, and a damaged
 * library that was put aside. The library's own file still holds the wiped rows, so it is written
 * anew. If the app was closed in between, the next start does all this.
 */
async function wipeFilesLeft(db: SqlConnection, rewrite: () => Promise<void>): Promise<void> {
  const left = await db.getFirst(`SELECT 1 FROM kv WHERE key = ?`, [FILES_LEFT]);
  if (!left) return;
  await wipeLocalPhotos();
  await removeSqlite((await libraryFile()).aside);
  // Without room for a second file, the app goes on with the one that there is.
  await rewrite().catch((error) => console.warn('[library]', error));
  await db.run(`DELETE FROM kv WHERE key = ?`, [FILES_LEFT]);
}

async function bringUpToDate(driver: SqliteDriver): Promise<void> {
  await driver.exec('PRAGMA busy_timeout = 10000');
  // With SQLite's default cache of 2 MB, each query of a large library reads the file again.
  await driver.exec('PRAGMA cache_size = -16000');
  await migrate(driver);
  await wipeFilesLeft(driver, () => driver.exec(REWRITE));
}

async function openUpToDate(): Promise<SqliteDriver> {
  const driver = await openSqlite((await libraryFile()).name);
  try {
    await bringUpToDate(driver);
    return driver;
  } catch (error) {
    try {
      if (!isDamage(error)) throw error;
      return await replaceLibrary(driver, bringUpToDate);
    } finally {
      await driver.close().catch(() => {});
    }
  }
}

let opening: Promise<LocalDb> | null = null;

/** The family's library. The first call opens it and brings it up to date. */
export function getDb(): Promise<LocalDb> {
  opening ??= openUpToDate()
    .then(localDb)
    .catch((error) => {
      opening = null;
      throw error;
    });
  return opening;
}

/** For modules outside the store that have to write their own statements. */
export const rawDb = getDb;

export const newId = randomUuid;

/** Whether this phone has any shelf book, child, reading or wish, even a deleted one. */
export async function hasFamilyData(tx?: Sql): Promise<boolean> {
  const db = tx ?? (await getDb());
  const found = await db.getFirst(
    `SELECT 1 WHERE EXISTS (SELECT 1 FROM family_books) OR EXISTS (SELECT 1 FROM children)
       OR EXISTS (SELECT 1 FROM reading_logs) OR EXISTS (SELECT 1 FROM wishlist)`,
  );
  return found !== null;
}

/**
 * Wipes the family's data from this phone. Returns false, and wipes nothing, if `mayGo` says no: it
 * is asked inside the transaction, when nobody else can write any more. With `keepWork`, nothing is
 * wiped either as long as changes wait to be sent.
 */
export async function resetLocalData(keeps: Keeps = {}, mayGo = () => true): Promise<boolean> {
  const db = await getDb();
  const isDone = await db.withTransaction(async (tx) => {
    if ((keeps.keepWork && (await hasUnsent(tx))) || !mayGo()) return false;
    await resetTables(tx, keeps);
    if (!keeps.keepWork) await tx.run(`INSERT INTO kv (key, value) VALUES (?, '1')`, [FILES_LEFT]);
    return true;
  });
  await wipeFilesLeft(db, db.rewrite);
  return isDone;
}
