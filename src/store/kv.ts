import { getDb, type Sql } from './db';

let asked: { keys: Set<string>; values: Promise<Map<string, string>> } | null = null;

/**
 * Reads all keys that are asked for at the same moment with one query. When a page opens, each of
 * its parts asks for its own.
 */
function readTogether(db: Sql, key: string): Promise<Map<string, string>> {
  if (!asked) {
    const keys = new Set<string>();
    const read = async () => {
      // Gives other callers of the same moment the time to add their keys.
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

/**
 * Reads a setting, a mark or a small document by its key. Writing one doesn't count as a change of
 * family data, so no screen loads again.
 */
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

/** Writes the value only if it differs from the stored one, and returns whether it did. */
export async function kvKeep(key: string, value: string): Promise<boolean> {
  if ((await kvGet(key)) === value) return false;
  await kvSet(key, value);
  return true;
}

export async function kvDel(key: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(`DELETE FROM kv WHERE key = ?`, [key]);
}

/** Removes every key with this prefix. */
export async function kvDelAll(prefix: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(`DELETE FROM kv WHERE substr(key, 1, length(?)) = ?`, [prefix, prefix]);
}

/** Of these file names, those that no entry mentions. */
export async function kvForgotten(files: string[]): Promise<string[]> {
  const db = await getDb();
  const rows = await db.getAll<{ name: string }>(
    `WITH kept AS MATERIALIZED (SELECT value FROM kv WHERE instr(value, 'file:'))
     SELECT file.value AS name FROM json_each(?) file
     WHERE NOT EXISTS (SELECT 1 FROM kept WHERE instr(kept.value, file.value))`,
    [JSON.stringify(files)],
  );
  return rows.map(({ name }) => name);
}

/**
 * Keys with this prefix end with the name of something, such as a photo. Removes those whose name
 * no entry outside this prefix mentions any more.
 */
export async function kvDelForgotten(prefix: string): Promise<void> {
  const db = await getDb();
  await db.run(
    `WITH others AS MATERIALIZED (SELECT value FROM kv WHERE substr(key, 1, length(?1)) <> ?1)
     DELETE FROM kv WHERE substr(key, 1, length(?1)) = ?1
       AND NOT EXISTS (SELECT 1 FROM others WHERE instr(value, substr(key, length(?1) + 1)))`,
    [prefix],
  );
}
