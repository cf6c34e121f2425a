import { type SQLiteDatabase } from 'expo-sqlite';

import { type SqlConnection } from './sqlite-types';

export const connection = (db: SQLiteDatabase): SqlConnection => ({
  async run(sql, params = []) {
    const { changes, lastInsertRowId } = await db.runAsync(sql, params);
    return { changes, lastInsertRowId };
  },
  exec: (sql) => db.execAsync(sql),
  getFirst: (sql, params = []) => db.getFirstAsync(sql, params),
  getAll: (sql, params = []) => db.getAllAsync(sql, params),
});
