import { openDatabaseAsync } from 'expo-sqlite';

import { connection, transaction } from './sqlite-expo';
import { type OpenSqlite } from './sqlite-types';

export { removeSqlite } from './sqlite-expo';
export type * from './sqlite-types';

export const openSqlite: OpenSqlite = async (name) => {
  const db = await openDatabaseAsync(name);
  return {
    ...connection(db),
    separateExclusive: true,
    async exclusive(task) {
      const second = await openDatabaseAsync(name, { useNewConnection: true });
      try {
        const own = connection(second);
        await own.exec('PRAGMA busy_timeout = 10000');
        return await transaction(own, task);
      } finally {
        await second.closeAsync().catch(() => {});
      }
    },
    close: () => db.closeAsync(),
  };
};
