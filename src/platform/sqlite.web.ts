import { openDatabaseAsync } from 'expo-sqlite';

import { connection, transaction } from './sqlite-expo';
import { type OpenSqlite } from './sqlite-types';
import { holdTab } from './tab';

export { removeSqlite } from './sqlite-expo';
export type * from './sqlite-types';

/** The browser has one connection, so the exclusive transaction runs on it too. */
export const openSqlite: OpenSqlite = async (name) => {
  await holdTab();
  const db = await openDatabaseAsync(name);
  const own = connection(db);
  return {
    ...own,
    separateExclusive: false,
    exclusive: (task) => transaction(own, task),
    close: () => db.closeAsync(),
  };
};
