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
  /** The count that is known without the books, and whether more of them may be on their way. */
  known: { count: number | null; unknown: boolean };
  noChild: boolean;
  awaitingSync: boolean;
  /** None until the first load. */
  snapshot: ShelfSnapshot | null;
  subTab: SubTab;
  filter: BookFilter;
}

/** Books alone: a set counts through its volumes. */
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
    /** Books come before anything else. */
    stockFirst,
    inventoryAction: stockFirst && (shelfEmpty || subTab !== 'wish'),
    createsList: subTab === 'lists' && !isChild,
    fitNoAge,
    fillsChild: fitNoAge && isManager,
    guideArrow: shelfEmpty && !facts.awaitingSync && perms.inventory,
    addsChild: !isChild && !canLog && facts.noChild && isManager,
    /** The button that rides between the first page and the search row. */
    paneStock: perms.inventory && !stockFirst && countKnown,
  };
}

export type ShelfFlags = ReturnType<typeof shelfFlags>;
