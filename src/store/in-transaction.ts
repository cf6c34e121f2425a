import { getDb, type Sql } from './db';

/** Runs the task in the caller's transaction, or in one of its own. */
export const inTransaction = async <T>(
  tx: Sql | undefined,
  task: (tx: Sql) => Promise<T>,
): Promise<T> => (tx ? task(tx) : (await getDb()).withTransaction(task));
