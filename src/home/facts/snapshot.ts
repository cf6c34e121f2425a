import { getCurrentChildId } from '@/api/current-child';
import { getServerUrl } from '@/api/server';
import { isUnidentified } from '@/lib/book-title';
import { homeShelf } from '@/milestones/home-shelf';
import { type WeekProgress, weekProgress } from '@/milestones/week-progress';
import { type AwayBook, listAwayBooks } from '@/store/away';
import { countBookLists } from '@/store/book-lists';
import { type Child, listChildren } from '@/store/children';
import { listFamilySets, loadFoldSets } from '@/store/family-sets';
import { listLenders } from '@/store/lenders';
import { getReadBeforeIds, getReadBookIds } from '@/store/read-books';
import { getReadStatsFor, getShelfReadCounts } from '@/store/reading-stats';
import { getScanShots } from '@/store/scan-shots';
import { countCatalogVolumes, listPartialSets } from '@/store/sets';
import { countActiveWishlist } from '@/store/wishlist';

import { type ShelfContent } from './fold';

/** All that the home tab shows of the family's library, loaded together. */
export interface ShelfSnapshot extends ShelfContent {
  /** How many of each set's books this phone knows of, at home or not. */
  catalogVolumeCounts: ReadonlyMap<string, number>;
  awayBooks: AwayBook[];
  awayReadStats: ReadonlyMap<string, { count: number; last: string }>;
  /** How many of each lender's books are still at home. */
  lenderAtHome: ReadonlyMap<string, number>;
  currentChild: Child | null;
  /**
   * The books that the current child has read; without a child, those that anybody has read. The
   * books that an imported list names as read are always among them.
   */
  readIds: ReadonlySet<string>;
  shelfReadCounts: ReadonlyMap<string, number>;
  /** The camera's pictures of books that nobody has identified yet. */
  scanShots: ReadonlyMap<string, string>;
  wishCount: number;
  listsCount: number;
  week: WeekProgress;
}

export async function loadSnapshot(): Promise<ShelfSnapshot> {
  // The addresses of covers begin with the server's, which has to be known before books are drawn.
  await getServerUrl();
  const currentChildId = await getCurrentChildId();
  const [shelfBooks, awayBooks] = await Promise.all([homeShelf(), listAwayBooks()]);
  const awayIds = awayBooks.map((book) => book.id);
  const unidentified = [...shelfBooks, ...awayBooks].filter(isUnidentified);
  const [children, read, readBefore, lenders, rest] = await Promise.all([
    listChildren(),
    getReadBookIds(currentChildId),
    getReadBeforeIds(),
    listLenders(),
    allOf({
      partialSets: listPartialSets(),
      familySets: listFamilySets(),
      foldSets: loadFoldSets(),
      catalogVolumeCounts: countCatalogVolumes(),
      awayReadStats: getReadStatsFor(awayIds),
      shelfReadCounts: getShelfReadCounts(currentChildId),
      scanShots: getScanShots(unidentified.map((book) => book.id)),
      wishCount: countActiveWishlist(),
      listsCount: countBookLists(),
      week: weekProgress(currentChildId),
    }),
  ]);
  return {
    ...rest,
    shelfBooks,
    awayBooks,
    currentChild: children.find(({ id }) => id === currentChildId) ?? null,
    readIds: new Set([...read, ...readBefore]),
    lenderAtHome: new Map(lenders.map(({ id, at_home }) => [id, at_home])),
  };
}

async function allOf<T extends Record<string, Promise<unknown>>>(promises: T) {
  const names = Object.keys(promises);
  const values = await Promise.all(Object.values(promises));
  return Object.fromEntries(names.map((name, at) => [name, values[at]])) as {
    [Name in keyof T]: Awaited<T[Name]>;
  };
}
