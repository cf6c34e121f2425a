import { parseJson } from '@/lib/json';

import { getDb, type Sql } from './db';
import { kvGet, kvSet } from './kv';
import { TABLES } from './schema';

/** Who wrote a log, a note or a word, under the name the family knew them by at that moment. */
export interface Signer {
  userId: string | null;
  userName: string | null;
}

export async function currentSigner(tx?: Sql): Promise<Signer> {
  const userId = (await kvGet('user_id', tx)) || null;
  if (!userId) return { userId, userName: null };
  const members = parseJson(await kvGet('family_members', tx));
  const me = Array.isArray(members) ? members.find((member) => member?.id === userId) : null;
  return { userId, userName: me?.relation || me?.display_name || null };
}

/** Every column with the id of the user who wrote the row. */
const SIGNED = Object.entries(TABLES).flatMap(([table, columns]) =>
  ['user_id', 'created_by'].filter((name) => name in columns).map((name) => ({ table, name })),
);

/**
 * Notes who uses this phone, and enters this user in rows that name no writer. Such rows appear
 * after the app was deleted and installed again: iOS keeps its sign-in, but not its data, so the
 * app doesn't know the user until the service answers. On a phone that has never synced, nobody
 * else can have written them.
 */
export async function keepUser(userId: string): Promise<void> {
  const known = await kvGet('user_id');
  if (known === userId) return;
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    await kvSet('user_id', userId, tx);
    if (known || (await kvGet('sync_cursor', tx))) return;
    for (const { table, name } of SIGNED) {
      await tx.run(`UPDATE ${table} SET ${name} = ? WHERE ${name} IS NULL`, [userId]);
    }
  });
}
