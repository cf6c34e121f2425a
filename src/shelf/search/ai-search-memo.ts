import { type FoundBook } from '@/api/books';
import { parseJson } from '@/lib/json';
import { normalizedQuery } from '@/lib/search-tokens';
import { getDb } from '@/store/db';
import { kvDel, kvGet, kvSet } from '@/store/kv';

const PREFIX = 'ai_search_memo:';
const LIFE_MS = 30 * 24 * 60 * 60 * 1000;

const keyOf = (query: string) => PREFIX + normalizedQuery(query);

async function load(query: string): Promise<FoundBook[] | null> {
  const key = keyOf(query);
  const memo = parseJson(await kvGet(key)) as { at?: number; candidates?: FoundBook[] } | null;
  if (!Array.isArray(memo?.candidates) || memo.candidates.length === 0) return null;
  if (Date.now() - (memo.at ?? 0) <= LIFE_MS) return memo.candidates;
  await kvDel(key);
  return null;
}

/**
 * What the AI found for the same words in the last month. A new search takes long, and may cost
 * money.
 */
export const loadAiSearchMemo = (query: string): Promise<FoundBook[] | null> =>
  load(query).catch(() => null);

async function save(query: string, candidates: FoundBook[]): Promise<void> {
  const now = Date.now();
  await kvSet(keyOf(query), JSON.stringify({ at: now, candidates }));
  const db = await getDb();
  await db.run(
    `DELETE FROM kv WHERE substr(key, 1, ?) = ?
       AND COALESCE(CASE WHEN json_valid(value) THEN CAST(value ->> 'at' AS REAL) END, 0) < ?`,
    [PREFIX.length, PREFIX, now - LIFE_MS],
  );
}

export const saveAiSearchMemo = async (query: string, candidates: FoundBook[]): Promise<void> => {
  if (candidates.length > 0) await save(query, candidates).catch(() => {});
};
