import {
  type BookContributors,
  bookContributors,
  type BookEdition,
  bookEditions,
  type BookSeries,
  bookSeries,
  type CommunityStats,
  fetchCommunityStats,
  type ReadingLevel,
  type SeriesBook,
  type SetOfBook,
} from '@/api/books';
import { byBook } from '@/jobs/by-book';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { isChildDevice } from '@/shelf/child-device';
import { bookSetRefs, setCatalog } from '@/shelf/asks/set-refs';
import { getBookKind } from '@/store/shelf';

import { shareRuns } from './share-runs';

export interface SeriesCard {
  name: string;
  books: SeriesBook[];
  total?: number;
  position: number | null;
  /** Books of the series that the catalogue lacks. */
  missing: { pos: number; title: string }[];
  count?: number;
  shelfCount?: number;
  readCount?: number;
  truncated: boolean;
}

/** What only the service knows of a book. */
export interface RemoteFacts {
  community: CommunityStats | null;
  editions: BookEdition[];
  series: SeriesCard | null;
  levels: ReadingLevel[];
  contributors: BookContributors | null;
  /** Other sets of the catalogue that hold the book, besides the one that it is a volume of. */
  setRefs: SetOfBook[];
  /** If the book is a volume: how many volumes its set has in the catalogue. */
  parentTotal: number;
  /** The whole series has been loaded. Later answers must not replace it with a shorter list. */
  hasAllSeries: boolean;
  isLoadingSeries: boolean;
}

const NOTHING_REMOTE: RemoteFacts = {
  community: null,
  editions: [],
  series: null,
  levels: [],
  contributors: null,
  setRefs: [],
  parentTotal: 0,
  hasAllSeries: false,
  isLoadingSeries: false,
};

const MOST_BOOKS = 100;

const known = byBook<RemoteFacts>();

export const remoteFactsOf = (bookId: string): RemoteFacts => known.get(bookId) ?? NOTHING_REMOTE;
export const followRemoteFacts = known.follow;

/** Stores new facts of a book, and forgets all but the `MOST_BOOKS` books that were stored last. */
export function keepRemoteFacts(bookId: string, change: Partial<RemoteFacts>): void {
  const facts = { ...remoteFactsOf(bookId), ...change };
  const others = [...known.all()].filter(([id]) => id !== bookId);
  known.set(new Map([...others, [bookId, facts] as const].slice(-MOST_BOOKS)));
}

export function toSeriesCard(answer: BookSeries): SeriesCard | null {
  const { series: name, books = [] } = answer;
  if (!name || books.length < 2) return null;
  return {
    name,
    books,
    total: answer.total,
    position: answer.position ?? null,
    missing: answer.missing ?? [],
    count: answer.count,
    shelfCount: answer.shelf_count,
    readCount: answer.read_count,
    truncated: !!answer.truncated,
  };
}

async function otherSets(bookId: string): Promise<SetOfBook[]> {
  if (await isChildDevice()) return [];
  return (await bookSetRefs(bookId)).filter(({ home, total }) => !home && total >= 2);
}

async function parentTotal(bookId: string): Promise<number> {
  const book = await getBookKind(bookId);
  if (book?.kind !== 'volume' || !book.parent_id) return 0;
  return (await setCatalog(book.parent_id)).length;
}

/** Asks the service for all these facts. If a request fails, its part stays as it was. */
export const refreshRemoteFacts = shareRuns(async (bookId) => {
  const guard = scopeGuard();
  const { hasAllSeries } = remoteFactsOf(bookId);
  const parts: Promise<Partial<RemoteFacts>>[] = [
    fetchCommunityStats(bookId).then((community) => ({ community })),
    bookEditions(bookId).then(({ editions = [] }) => ({ editions })),
    bookSeries(bookId, { all: hasAllSeries }).then((answer) => ({
      series: toSeriesCard(answer),
      levels: answer.levels ?? [],
    })),
    bookContributors(bookId).then((contributors) => ({ contributors })),
    otherSets(bookId).then((setRefs) => ({ setRefs })),
    parentTotal(bookId).then((total) => ({ parentTotal: total })),
  ];
  const answers = await guard(Promise.allSettled(parts));
  const found = answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []));
  // The user may have loaded the whole series meanwhile. This shorter list must not replace it.
  const shrinks = !hasAllSeries && remoteFactsOf(bookId).hasAllSeries;
  const fresh: Partial<RemoteFacts> = Object.assign({}, ...found);
  if (shrinks) delete fresh.series;
  if (found.length > 0) keepRemoteFacts(bookId, fresh);
});

export async function loadAllSeries(bookId: string): Promise<void> {
  if (remoteFactsOf(bookId).isLoadingSeries) return;
  const guard = scopeGuard();
  keepRemoteFacts(bookId, { isLoadingSeries: true });
  const end = (change: Partial<RemoteFacts>) =>
    keepRemoteFacts(bookId, { isLoadingSeries: false, ...change });
  try {
    const series = toSeriesCard(await guard(bookSeries(bookId, { all: true })));
    end(series ? { series, hasAllSeries: true } : {});
  } catch (error) {
    if (!(error instanceof ScopeLeft)) end({});
    throw error;
  }
}
