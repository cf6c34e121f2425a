/*
 * Keeps a short list of searches under one key. Loads and changes pass through the same `turn`, so
 * adds that overlap do not start from the same old list and lose each other's entry.
 */
import { inTurn } from '@/lib/in-turn';
import { parseJson } from '@/lib/json';
import { currentScopeEpoch } from '@/lib/scope';
import { normalizedQuery } from '@/lib/search-tokens';
import { kvDel, kvGet, kvSet } from '@/store/kv';

export const SEARCH_HISTORY_MAX = 10;
const KEY = 'search_history';

const turn = inTurn();

const isEntry = (entry: unknown): entry is string =>
  typeof entry === 'string' && entry.trim() !== '';

async function read(): Promise<string[]> {
  const stored = parseJson(await kvGet(KEY).catch(() => null));
  return Array.isArray(stored) ? stored.filter(isEntry).slice(0, SEARCH_HISTORY_MAX) : [];
}

/** Changes the list and returns it, even if the change can't be stored. */
const change = (by: (entries: string[]) => string[]): Promise<string[]> =>
  turn(async () => {
    const epoch = currentScopeEpoch();
    const before = await read();
    const entries = by(before);
    // If the scope changed during the read, these entries belong to the earlier one and must not
    // be written.
    if (epoch !== currentScopeEpoch()) return [];
    // Compares by identity: a callback that returns the array it was given, as a blank add does,
    // causes no write.
    if (entries !== before) {
      const write = entries.length > 0 ? kvSet(KEY, JSON.stringify(entries)) : kvDel(KEY);
      await write.catch(() => {});
    }
    return entries;
  });

/**
 * Compares normalized forms, so 'OWLS' removes 'Owls'.
 */
const without = (entries: string[], query: string) =>
  entries.filter((entry) => normalizedQuery(entry) !== normalizedQuery(query));

/** What was searched for on this phone's shelf, newest first. */
export const loadSearchHistory = (): Promise<string[]> => turn(read);

export function addSearchHistory(query: string): Promise<string[]> {
  const entry = query.replace(/\s+/g, ' ').trim();
  return change((entries) =>
    entry ? [entry, ...without(entries, entry)].slice(0, SEARCH_HISTORY_MAX) : entries,
  );
}

export const removeSearchHistory = (query: string): Promise<string[]> =>
  change((entries) => without(entries, query));

export const clearSearchHistory = async (): Promise<void> => void (await change(() => []));
