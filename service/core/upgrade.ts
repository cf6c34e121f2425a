import { type Db, openDatabase } from './database';

type Column = { name: string; type: string; notnull: number; dflt_value: string | null };

const indexes = (db: Db) =>
  db.all<{ name: string; sql: string }>(
    `SELECT name, sql FROM sqlite_schema WHERE type = 'index' AND sql IS NOT NULL`,
  );

/**
 * Brings a data file of an earlier version up to date: its tables get the columns that they lack,
 * and indexes that are defined differently are built again.
 */
export function upgrade(db: Db, schema: string): void {
  const fresh = openDatabase(':memory:');
  fresh.script(schema);
  const columns = (of: Db, table: string) => of.all<Column>(`PRAGMA table_info(${table})`);
  const tables = fresh.all<{ name: string }>(`SELECT name FROM sqlite_schema WHERE type = 'table'`);
  for (const { name } of tables) {
    const known = new Set(columns(db, name).map((column) => column.name));
    if (!known.size) continue;
    for (const column of columns(fresh, name).filter((one) => !known.has(one.name))) {
      const rest = column.dflt_value === null ? '' : ` NOT NULL DEFAULT ${column.dflt_value}`;
      db.script(`ALTER TABLE ${name} ADD COLUMN ${column.name} ${column.type}${rest}`);
    }
  }
  const wanted = new Map(indexes(fresh).map(({ name, sql }) => [name, sql]));
  for (const { name, sql } of indexes(db)) {
    if (wanted.get(name) !== sql) db.script(`DROP INDEX ${name}`);
  }
  fresh.close();
  db.script(schema);
}
