import { type AccessRecord } from '@/api/access';
import { childAgeKnown } from '@/api/current-child';
import { STOCK_FIRST_BELOW } from '@/sync/shelf-count';

import { type BookFilter } from './filters';
import { type ShelfSnapshot } from './snapshot';

export const SUB_TABS = ['shelf', 'wish', 'lists', 'away'] as const;
export type SubTab = (typeof SUB_TABS)[number];

export interface TabFacts {
  access: AccessRecord;
  isGuest: boolean;
  /**
   * How many books the shelf has, counted before they are loaded; `unknown` while the first sync
   * may bring more.
   */
  known: { count: number | null; unknown: boolean };
  noChild: boolean;
  awaitingSync: boolean;
  /** Null until the first load. */
  snapshot: ShelfSnapshot | null;
  subTab: SubTab;
  filter: BookFilter;
}

/** Counts the books. The volumes of a set count, the set itself does not. */
export const countBooks = (books: { kind: string }[]): number =>
  books.filter(({ kind }) => kind !== 'set').length;

/** What the tab offers to this family at this moment. */
export function shelfFlags(facts: TabFacts) {
  const { access, isGuest, known, snapshot, subTab } = facts;
  const { perms, isChild, isManager, canLog } = access;
  const books = snapshot?.shelfBooks ?? [];
  const child = snapshot?.currentChild ?? null;
  const size = known.count ?? countBooks(books);
  const countKnown = !known.unknown && (known.count !== null || snapshot !== null);
  const shelfEmpty = countKnown && size === 0;
  const fewBooks = countKnown && size < STOCK_FIRST_BELOW && !isChild && !isGuest;
  const stockFirst = perms.inventory && (shelfEmpty || fewBooks);
  const fitNoAge =
    subTab === 'shelf' &&
    facts.filter === 'fit' &&
    books.length > 0 &&
    child !== null &&
    !childAgeKnown(child);
  return {
    countKnown,
    shelfEmpty,
    /** The shelf has few books or none, and the user may add some: that comes first. */
    stockFirst,
    inventoryAction: stockFirst && (shelfEmpty || subTab !== 'wish'),
    createsList: subTab === 'lists' && !isChild,
    fitNoAge,
    fillsChild: fitNoAge && isManager,
    guideArrow: shelfEmpty && !facts.awaitingSync && perms.inventory,
    addsChild: !isChild && !canLog && facts.noChild && isManager,
    /** Whether a button for stocking the shelf flies between the first page and the search row. */
    paneStock: perms.inventory && !stockFirst && countKnown,
  };
}

export type ShelfFlags = ReturnType<typeof shelfFlags>;
