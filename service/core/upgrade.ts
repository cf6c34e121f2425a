import { type Db, openDatabase } from './database';

type Column = { name: string; type: string; notnull: number; dflt_value: string | null };

/** Brings a data file of an earlier version up to date: its tables get the columns they lack. */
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
  fresh.close();
  db.script(schema);
}
