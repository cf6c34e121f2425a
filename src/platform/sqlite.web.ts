import { openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';

import { connection, transaction } from './sqlite-expo';
import { type OpenSqlite } from './sqlite-types';
import { holdTab } from './tab';

export { removeSqlite } from './sqlite-expo';
export type * from './sqlite-types';

const AGAIN_AFTER_MS = 4000;

/**
 * On a slow line, SQLite's own code may break off on its way. The file can still be opened once the
 * service answers again. Each try may cost the family data, so the next one comes after twice the
 * time.
 */
async function openFile(name: string, againAfter = AGAIN_AFTER_MS): Promise<SQLiteDatabase> {
  try {
    return await openDatabaseAsync(name);
  } catch (error) {
    if (!String(error).includes('NetworkError')) throw error;
    await new Promise((resolve) => setTimeout(resolve, againAfter));
    return openFile(name, 2 * againAfter);
  }
}

/** The browser has one connection, so the exclusive transaction runs on it too. */
export const openSqlite: OpenSqlite = async (name) => {
  await holdTab();
  const db = await openFile(name);
  const own = connection(db);
  return {
    ...own,
    separateExclusive: false,
    exclusive: (task) => transaction(own, task),
    close: () => db.closeAsync(),
  };
};
