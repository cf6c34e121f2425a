import { parseJson } from '@/lib/json';
import { kvGet, kvKeep } from '@/store/kv';
import { type LastingKey } from '@/store/reset';

/**
 * A key for what the user was told. It has to stand among the lasting ones in `store/reset.ts`:
 * otherwise, the same news would be told again after the next sign-in. The two others are of news that
 * isn't announced when it comes for the first time.
 */
export type SeenKey = LastingKey | 'child_notices_seen' | 'cover_updates_seen';

/**
 * The ids of what the user was told before, newest first. Null if nothing was ever stored for this
 * key.
 */
export async function readSeen(key: SeenKey): Promise<string[] | null> {
  const stored = await kvGet(key);
  const list = parseJson(stored);
  if (stored === null) return null;
  return Array.isArray(list) ? list.filter((id) => typeof id === 'string') : [];
}

export const keepSeen = (key: SeenKey, ids: string[], most = Infinity): Promise<unknown> =>
  kvKeep(key, JSON.stringify(ids.slice(0, most)));
