import { type WishEditionHint } from '@/store/wish-editions';

import { get, path, post } from './request';
import {
  type AiSearchAnswer,
  type BookContributors,
  type BookEdition,
  type BookPreview,
  type BookSeries,
  type CommunityStats,
  type SearchAnswer,
  type SetOfBook,
  type SetVolume,
  type ShareSignature,
} from './wire/books';
import { type QueuedAnswer } from './wire/scanning';

export type * from './wire/books';

export const bookPreview = (bookId: string) =>
  get<BookPreview>(path`/books/${bookId}/preview`, 15_000);

export const bookVolumes = (setId: string) =>
  get<{ volumes?: SetVolume[] }>(path`/books/${setId}/volumes`, 15_000);

export const bookSets = (bookId: string) =>
  get<{ sets?: SetOfBook[] }>(path`/books/${bookId}/sets`, 15_000);

export const bookEditions = (bookId: string) =>
  get<{ editions?: BookEdition[] }>(path`/books/${bookId}/editions`, 15_000);

export const bookSeries = (bookId: string, { all = false } = {}) =>
  get<BookSeries>(path`/books/${bookId}/series` + (all ? '?all=1' : ''), 15_000);

type SearchScope = 'all' | 'db' | 'external';

export const searchBooks = (q: string, scope: SearchScope = 'all') =>
  get<SearchAnswer>(
    `/books/search?q=${encodeURIComponent(q)}&scope=${scope}`,
    scope === 'db' ? 15_000 : 25_000,
  );

interface AiSearchOptions {
  limit?: number;
  /** Titles to leave out. */
  exclude?: string[];
  more?: boolean;
}

export const aiSearchBooks = (q: string, { limit, exclude, more = false }: AiSearchOptions = {}) =>
  post<Partial<AiSearchAnswer>>('/books/ai-search', { q, limit, exclude, more }, 120_000);

export const fetchCommunityStats = (bookId: string) =>
  get<CommunityStats>(path`/books/${bookId}/community`, 15_000);

export const bookContributors = (bookId: string) =>
  get<BookContributors>(path`/books/${bookId}/contributors`, 15_000);

/** Asks for the evaluation of a book that has none. */
export async function requestEnrich(bookId: string): Promise<{ queued: boolean }> {
  const answer = await post<QueuedAnswer | null>(path`/books/${bookId}/enrich`, undefined, 20_000);
  return { queued: answer?.queued !== false };
}

/** Asks for what an older evaluation lacks, such as notes on the content. */
export const supplementInsight = (bookId: string) =>
  post<QueuedAnswer>(path`/books/${bookId}/supplement`, undefined, 20_000);

/**
 * The signature for a link to the book's page on the web site. Without one, the shared link only
 * leads to the site's first page.
 */
export const fetchShareSig = (bookId: string): Promise<ShareSignature | null> =>
  get<ShareSignature | null>(path`/books/${bookId}/share-link`, 8000).catch(() => null);

export function logShareEvent(bookId: string): void {
  post('/events/share', { target: 'book', book_id: bookId }, 10_000).catch(() => undefined);
}

/** Wished books that the family owns in another edition. */
export const wishlistOtherEditions = () =>
  get<{ items?: WishEditionHint[] } | null>('/wishlist/other-editions', 15_000);
