import { openDatabaseAsync } from 'expo-sqlite';

import { connection } from './sqlite-expo';
import { type OpenSqlite } from './sqlite-types';

export type * from './sqlite-types';

export const openSqlite: OpenSqlite = async (name) => {
  const db = await openDatabaseAsync(name);
  return {
    ...connection(db),
    separateExclusive: true,
    async exclusive<T>(task: (of: ReturnType<typeof connection>) => Promise<T>) {
      let result!: T;
      await db.withExclusiveTransactionAsync(async (own) => {
        result = await task(connection(own));
      });
      return result;
    },
    close: () => db.closeAsync(),
  };
};
