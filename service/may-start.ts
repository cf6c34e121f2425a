import { once } from 'node:events';
import { accessSync, constants, existsSync, mkdirSync } from 'node:fs';
import { createServer } from 'node:net';
import { dirname } from 'node:path';

import { type Db, openDatabase, peek } from './core/database';

/** Whoever starts the service can mend it: the message is all that they need. */
export class NoStart extends Error {}

/**
 * Keeps the port until it is let go. Where it is taken, a former service may still run, and would go
 * on with data that a newer one has changed.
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
  // A file that can only be read is opened all the same, but refuses this.
  db.script('BEGIN IMMEDIATE; PRAGMA user_version = 1; ROLLBACK');
  return db;
}

/** Without `dev`, the invented books are put aside. Accounts tell nothing: who tries the sample family may have some. */
const isFamilysOwn = (get: (sql: string) => unknown): boolean =>
  get(`SELECT 1 FROM sqlite_schema WHERE name = 'books'`) !== undefined &&
  get(`SELECT 1 FROM books WHERE family_id = 'guests'`) !== undefined;

const familysOwn = (data: string) =>
  new NoStart(
    `${data} has been served with NODE_ENV=production: put that before npm start again, or DATA=.data/sample.db to try the sample family`,
  );

/** Opens the data file, unless `dev` would give everybody the accounts in it. */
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
    mkdirSync(dirname(data), { recursive: true });
    const isThere = existsSync(data);
    accessSync(isThere ? data : dirname(data), constants.W_OK);
    return isThere && isFamilysOwn((sql) => peek(data, sql));
  });
  if (dev && isOwn) throw familysOwn(data);
}
