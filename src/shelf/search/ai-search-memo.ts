/*
 * Keeps the AI's answers in the local key-value table, so that the same words can be answered
 * again from the phone. Saving and loading meet in one key built from the normalized query. A save
 * also sweeps out the expired memos of other queries, while a load checks the age itself and marks
 * newly owned books before it returns them. Errors are swallowed on both sides, so a failed read
 * looks like a missing memo.
 */
import { type FoundBook } from '@/api/books';
import { parseJson } from '@/lib/json';
import { sameWork } from '@/lib/same-work';
import { normalizedQuery } from '@/lib/search-tokens';
import { getDb } from '@/store/db';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { listAtHome } from '@/store/shelf';

const PREFIX = 'ai_search_memo:';
const LIFE_MS = 30 * 24 * 60 * 60 * 1000;

const keyOf = (query: string) => PREFIX + normalizedQuery(query);

/** Marks the books that have come home since the search, perhaps in another edition. */
async function withOwned(found: FoundBook[]): Promise<FoundBook[]> {
  const owned = await listAtHome(found);
  return found.map((book) => {
    const { isbn, title, author = null } = book;
    // A book without an ISBN is compared by title and author alone; otherwise two missing ISBNs
    // would count as a match.
    const own = owned.find(
      (one) => (isbn && one.isbn === isbn) || sameWork(one.title, one.author, title, author),
    );
    return own ? { ...book, id: own.id, known: true, on_shelf: true } : book;
  });
}

async function load(query: string): Promise<FoundBook[] | null> {
  const key = keyOf(query);
  const memo = parseJson(await kvGet(key)) as { at?: number; candidates?: FoundBook[] } | null;
  if (!Array.isArray(memo?.candidates) || memo.candidates.length === 0) return null;
  if (Date.now() - (memo.at ?? 0) <= LIFE_MS) return withOwned(memo.candidates);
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
  // `substr` takes the prefix literally, where LIKE would read its underscores as wildcards.
  // Broken JSON or a missing `at` counts as time 0, so such rows go as well.
  await db.run(
    `DELETE FROM kv WHERE substr(key, 1, ?) = ?
       AND COALESCE(CASE WHEN json_valid(value) THEN CAST(value ->> 'at' AS REAL) END, 0) < ?`,
    [PREFIX.length, PREFIX, now - LIFE_MS],
  );
}

export const saveAiSearchMemo = async (query: string, candidates: FoundBook[]): Promise<void> => {
  if (candidates.length > 0) await save(query, candidates).catch(() => {});
};
