import { fetchSchoolCandidates, type SchoolCandidate } from '@/api/plans';
import { parseJson } from '@/lib/json';
import { currentScopeEpoch } from '@/lib/scope';
import { type Book } from '@/store/books';
import { kvGet, kvSet } from '@/store/kv';
import { getShelfReadCounts } from '@/store/reading-stats';
import { listShelfBookIds } from '@/store/shelf';

import { findBook } from '../list-parts/find-next';

export interface Candidate extends SchoolCandidate {
  book: Book;
}

const cacheKey = (childId: string | null) => `school_next:${childId ?? 'none'}`;

const isCandidate = (item: unknown): item is SchoolCandidate =>
  typeof item === 'object' && item !== null && 'book_id' in item;

export const candidatesIn = (items: unknown): SchoolCandidate[] =>
  Array.isArray(items) ? items.filter(isCandidate) : [];

export const cachedCandidates = async (childId: string | null): Promise<SchoolCandidate[]> =>
  candidatesIn(parseJson(await kvGet(cacheKey(childId)).catch(() => null)));

export const keepCandidates = (childId: string | null, items: SchoolCandidate[]): Promise<void> =>
  kvSet(cacheKey(childId), JSON.stringify(items)).catch(() => undefined);

/** Adds its book to each candidate. Leaves out those whose books haven't arrived on this phone. */
export async function withBooks(items: SchoolCandidate[]): Promise<Candidate[]> {
  const books = await Promise.all(items.map(({ book_id }) => findBook(book_id)));
  return items.flatMap((item, at) => (books[at] ? [{ ...item, book: books[at] }] : []));
}

/** The books on the shelf that the child hasn't read. */
export async function listUnreadAtHome(childId: string | null): Promise<ReadonlySet<string>> {
  const [shelf, read] = await Promise.all([listShelfBookIds(), getShelfReadCounts(childId)]);
  return new Set(shelf.filter((id) => !read.has(id)));
}

const prefetching = new Set<string>();

/**
 * Fetches next books ahead of time, so that the plan for reading alone has something to show as
 * soon as it is chosen.
 */
export async function prefetchSchoolCandidates(childId: string | null, n: number): Promise<void> {
  const key = cacheKey(childId);
  if (prefetching.has(key)) return;
  prefetching.add(key);
  const epoch = currentScopeEpoch();
  try {
    const { items } = await fetchSchoolCandidates(childId, [], n);
    if (epoch === currentScopeEpoch()) await keepCandidates(childId, candidatesIn(items));
  } catch {
    // The candidates from the last time will do.
  } finally {
    prefetching.delete(key);
  }
}
