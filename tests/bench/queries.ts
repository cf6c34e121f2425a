import { type SqlValue } from '@/platform/sqlite-types';
import { getDb } from '@/store/db';

export interface Statement {
  sql: string;
  params?: SqlValue[];
}

/** The queries that the work makes. */
export async function queriesOf(work: () => Promise<unknown>): Promise<Statement[]> {
  const db = await getDb();
  const { getFirst, getAll } = db;
  const made: Statement[] = [];
  db.getFirst = (sql, params) => (made.push({ sql, params }), getFirst(sql, params));
  db.getAll = (sql, params) => (made.push({ sql, params }), getAll(sql, params));
  try {
    await work();
  } finally {
    Object.assign(db, { getFirst, getAll });
  }
  return made;
}

const LARGE_TABLES = ['books', 'family_books', 'reading_logs', 'book_list_items'];

/** The tables that go by this name in a query. */
const tablesCalled = (name: string, sql: string) =>
  Array.from(
    sql.matchAll(new RegExp(`\\b(?:FROM|JOIN) (\\w+) (?:AS )?${name}\\b`, 'g')),
    (match) => match[1]!,
  );

/** The large tables that a query goes through from end to end without the help of an index. */
export async function scansOf({ sql, params }: Statement): Promise<string[]> {
  const db = await getDb();
  const plan = await db.getAll<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, params);
  return plan.flatMap(({ detail }) => {
    const name = /^SCAN (\w+)$/.exec(detail)?.[1];
    if (!name) return [];
    const tables = LARGE_TABLES.includes(name) ? [name] : tablesCalled(name, sql);
    return tables.length > 0 && tables.every((table) => LARGE_TABLES.includes(table)) ? tables : [];
  });
}
