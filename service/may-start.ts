import { once } from 'node:events';
import { createServer } from 'node:net';

import { type Db, openDatabase } from './core/database';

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

function open(data: string): Db {
  try {
    const db = openDatabase(data);
    // A file that can only be read is opened all the same, but refuses this.
    db.script('BEGIN IMMEDIATE; PRAGMA user_version = 1; ROLLBACK');
    return db;
  } catch (error) {
    throw new NoStart(`DATA=${data} can't be used: ${(error as Error).message}`);
  }
}

/** Without `dev`, the invented books are put aside. Accounts tell nothing: who tries the sample family may have some. */
const isFamilysOwn = (db: Db): boolean =>
  db.get(`SELECT 1 FROM sqlite_schema WHERE name = 'books'`) !== undefined &&
  db.get(`SELECT 1 FROM books WHERE family_id = 'guests'`) !== undefined;

/** Opens the data file, unless `dev` would give everybody the accounts in it. */
export function openData(data: string, dev: boolean): Db {
  const db = open(data);
  if (!dev || !isFamilysOwn(db)) return db;
  db.close();
  throw new NoStart(
    `${data} has been served with NODE_ENV=production: put that before npm start again, or DATA=.data/sample.db to try the sample family`,
  );
}
