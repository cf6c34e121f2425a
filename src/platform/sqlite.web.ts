import { openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';

import { connection, transaction } from './sqlite-expo';
import { type OpenSqlite } from './sqlite-types';
import { holdTab } from './tab';

export { removeSqlite } from './sqlite-expo';
export type * from './sqlite-types';

const AGAIN_AFTER_MS = [4000, 8000];

/**
 * On a slow line, SQLite's own code may break off on its way. Two more tries follow before the user
 * hears of it, and each may cost the family data.
 */
async function openFile(name: string, tries = 0): Promise<SQLiteDatabase> {
  try {
    return await openDatabaseAsync(name);
  } catch (error) {
    const ms = AGAIN_AFTER_MS[tries];
    if (!ms || !String(error).includes('NetworkError')) throw error;
    await new Promise((resolve) => setTimeout(resolve, ms));
    return openFile(name, tries + 1);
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
