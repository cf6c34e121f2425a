import { parseJson } from '@/lib/json';
import { kvGet, kvKeep } from '@/store/kv';

/**
 * The ids of what the user was told before, newest first. Null if nothing was ever stored for this
 * key.
 */
export async function readSeen(key: string): Promise<string[] | null> {
  const stored = await kvGet(key);
  const list = parseJson(stored);
  if (stored === null) return null;
  return Array.isArray(list) ? list.filter((id) => typeof id === 'string') : [];
}

export const keepSeen = (key: string, ids: string[], most = Infinity): Promise<unknown> =>
  kvKeep(key, JSON.stringify(ids.slice(0, most)));
