import { getDb, type Sql } from './db';

let asked: { keys: Set<string>; values: Promise<Map<string, string>> } | null = null;

/** What is asked for in one moment, as each part of a page does when it opens, comes with one query. */
function readTogether(db: Sql, key: string): Promise<Map<string, string>> {
  if (!asked) {
    const keys = new Set<string>();
    const read = async () => {
      // Whoever asked in the same moment has done so by then.
      await null;
      asked = null;
      const rows = await db.getAll<{ key: string; value: string }>(
        `SELECT key, value FROM kv WHERE key IN (SELECT value FROM json_each(?))`,
        [JSON.stringify([...keys])],
      );
      return new Map(rows.map((row) => [row.key, row.value]));
    };
    asked = { keys, values: read() };
  }
  asked.keys.add(key);
  return asked.values;
}

/** Settings, marks and small documents by their keys; they count as no change of family data. */
export async function kvGet(key: string, tx?: Sql): Promise<string | null> {
  if (!tx) return (await readTogether(await getDb(), key)).get(key) ?? null;
  const row = await tx.getFirst<{ value: string }>(`SELECT value FROM kv WHERE key = ?`, [key]);
  return row?.value ?? null;
}

export async function kvSet(key: string, value: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(
    `INSERT INTO kv (key, value) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value`,
    [key, value],
  );
}

/** Writes only what is new, and answers whether it was. */
export async function kvKeep(key: string, value: string, tx?: Sql): Promise<boolean> {
  if ((await kvGet(key, tx)) === value) return false;
  await kvSet(key, value, tx);
  return true;
}

export async function kvDel(key: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(`DELETE FROM kv WHERE key = ?`, [key]);
}

/** Removes every key that begins so. */
export async function kvDelAll(prefix: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(`DELETE FROM kv WHERE substr(key, 1, length(?)) = ?`, [prefix, prefix]);
}

/** Those of the files that no entry speaks of. */
export async function kvForgotten(files: string[], tx?: Sql): Promise<string[]> {
  const db = tx ?? (await getDb());
  const rows = await db.getAll<{ name: string }>(
    `WITH kept AS MATERIALIZED (SELECT value FROM kv WHERE instr(value, 'file:'))
     SELECT file.value AS name FROM json_each(?) file
     WHERE NOT EXISTS (SELECT 1 FROM kept WHERE instr(kept.value, file.value))`,
    [JSON.stringify(files)],
  );
  return rows.map(({ name }) => name);
}

/** Removes what is kept under this prefix for something that no entry speaks of any more. */
export async function kvDelForgotten(prefix: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(
    `WITH others AS MATERIALIZED (SELECT value FROM kv WHERE substr(key, 1, length(?1)) <> ?1)
     DELETE FROM kv WHERE substr(key, 1, length(?1)) = ?1
       AND NOT EXISTS (SELECT 1 FROM others WHERE instr(value, substr(key, length(?1) + 1)))`,
    [prefix],
  );
}
