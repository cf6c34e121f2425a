import { once } from 'node:events';
import { accessSync, constants, existsSync } from 'node:fs';
import { createServer } from 'node:net';
import { dirname } from 'node:path';

import { type Db, makeFolderOf, openDatabase, peek } from './core/database';

/** A fault that the person who starts the service can mend. The terminal shows its message alone. */
export class NoStart extends Error {}

/**
 * Occupies the port until the returned function is called. Throws if the port is taken: an earlier
 * service may still be running, and would keep working with data that the new one has changed.
 */
export async function holdPort(port: number, host: string): Promise<() => Promise<unknown>> {
  const door = createServer((early) => early.destroy()).unref();
  try {
    door.listen(port, host);
    await once(door, 'listening');
  } catch (cause) {
    const { code, message } = cause as NodeJS.ErrnoException;
    const why =
      code === 'EADDRINUSE'
        ? `Port ${port} is taken: the service may still be running. End it first, or name another PORT if something else has this one`
        : `HOST=${host} and PORT=${port} can't be used: ${message}`;
    throw new NoStart(why, { cause });
  }
  return () => once(door.close(), 'close');
}

function using<T>(data: string, act: () => T): T {
  try {
    return act();
  } catch (error) {
    throw new NoStart(`DATA=${data} can't be used: ${(error as Error).message}`);
  }
}

function open(data: string): Db {
  const db = openDatabase(data);
  // SQLite opens a read-only file without an error. Only this line, which writes, then fails.
  db.script('BEGIN IMMEDIATE; PRAGMA user_version = 1; ROLLBACK');
  return db;
}

/**
 * Whether the data file belongs to a real family: a start without `dev` marks the invented books as
 * those of guests. Accounts are no sign, since people who try the sample family may make some, too.
 */
const isFamilysOwn = (get: (sql: string) => unknown): boolean =>
  get(`SELECT 1 FROM sqlite_schema WHERE name = 'books'`) !== undefined &&
  get(`SELECT 1 FROM books WHERE family_id = 'guests'`) !== undefined;

const familysOwn = (data: string) =>
  new NoStart(
    `${data} has been served with NODE_ENV=production: put that before npm start again, or DATA=.data/sample.db to try the sample family`,
  );

/** Opens the data file. With `dev`, where anybody can sign in, a real family's file is refused. */
export function openData(data: string, dev: boolean): Db {
  const db = using(data, () => open(data));
  if (!dev || !isFamilysOwn(db.get)) return db;
  db.close();
  throw familysOwn(data);
}

/** Refuses what `openData` would, without opening the file for writing. */
export function lookAtData(data: string, dev: boolean): void {
  if (data === ':memory:') return;
  const isOwn = using(data, () => {
    makeFolderOf(data);
    const isThere = existsSync(data);
    accessSync(isThere ? data : dirname(data), constants.W_OK);
    return isThere && isFamilysOwn((sql) => peek(data, sql));
  });
  if (dev && isOwn) throw familysOwn(data);
}
