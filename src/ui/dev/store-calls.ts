/*
 * Merges the exports of the store's modules into one table of functions by name, so that a list of
 * names and arguments can be run like a script. `callStore` looks up each name, awaits the call
 * and turns its answer into a line of text.
 */
import * as analyticsLogs from '@/store/analytics-logs';
import * as away from '@/store/away';
import * as bookFacts from '@/store/book-facts';
import * as bookLists from '@/store/book-lists';
import * as bookPicker from '@/store/book-picker';
import * as bookPlaces from '@/store/book-places';
import * as books from '@/store/books';
import * as catalogue from '@/store/catalogue';
import * as children from '@/store/children';
import * as db from '@/store/db';
import * as dirtyRows from '@/store/dirty-rows';
import * as familyNotes from '@/store/family-notes';
import * as familySets from '@/store/family-sets';
import * as goals from '@/store/goals';
import * as kv from '@/store/kv';
import * as lenders from '@/store/lenders';
import * as listFollows from '@/store/list-follows';
import * as listItems from '@/store/list-items';
import * as listStars from '@/store/list-stars';
import * as locationPhotos from '@/store/location-photos';
import * as locations from '@/store/locations';
import * as moveRecords from '@/store/move-records';
import * as pageDrafts from '@/store/page-drafts';
import * as planPicks from '@/store/plan-picks';
import * as plans from '@/store/plans';
import * as reactions from '@/store/reactions';
import * as readBooks from '@/store/read-books';
import * as readingLogs from '@/store/reading-logs';
import * as readingNow from '@/store/reading-now';
import * as readingStats from '@/store/reading-stats';
import * as scanShots from '@/store/scan-shots';
import * as scannedBooks from '@/store/scanned-books';
import * as setMembers from '@/store/set-members';
import * as setPlaces from '@/store/set-places';
import * as setShelving from '@/store/set-shelving';
import * as sets from '@/store/sets';
import * as shelf from '@/store/shelf';
import * as shelfBooks from '@/store/shelf-books';
import * as vocabulary from '@/store/vocabulary';
import * as wishMatches from '@/store/wish-matches';
import * as wishlist from '@/store/wishlist';

/**
 * The names share one flat space: if two modules export the same name, the later one in this list
 * wins, and `run` at the end wins over them all.
 */
const store: Record<string, unknown> = Object.assign(
  {},
  analyticsLogs,
  away,
  bookFacts,
  bookLists,
  bookPicker,
  bookPlaces,
  books,
  catalogue,
  children,
  db,
  dirtyRows,
  familyNotes,
  familySets,
  goals,
  kv,
  lenders,
  listFollows,
  listItems,
  listStars,
  locationPhotos,
  locations,
  moveRecords,
  pageDrafts,
  planPicks,
  plans,
  reactions,
  readBooks,
  readingLogs,
  readingNow,
  readingStats,
  scanShots,
  scannedBooks,
  setMembers,
  setPlaces,
  setShelving,
  sets,
  shelf,
  shelfBooks,
  vocabulary,
  wishMatches,
  wishlist,
  {
    // Runs plain SQL for steps that have no store function of their own. The database is fetched
    // at the call, not when this module loads.
    run: async (sql: string, params: string[]) => (await db.getDb()).run(sql, params),
  },
);

/** The name of a store function and what it is called with. */
export type StoreCall = [name: string, ...args: unknown[]];

/**
 * `JSON.stringify` would write a Map or a Set as `{}`. As an array, a Map from a to 1 becomes
 * `[["a",1]]`. This also reaches values nested deeper in an answer, since the replacer is called
 * for them as well.
 */
const plain = (_: string, value: unknown): unknown =>
  value instanceof Map || value instanceof Set ? [...value] : value;

/** Calls the store, one function after another, and returns its answers as one text each. */
export async function callStore(calls: StoreCall[]): Promise<string[]> {
  const answers: string[] = [];
  // Each call is awaited before the next starts, so a call can build on rows that an earlier one
  // has written. If one fails, the whole run rejects and the answers so far are not returned.
  for (const [name, ...args] of calls) {
    const call = store[name] as (...args: unknown[]) => unknown;
    // A function that returns nothing gives its name followed by `: undefined`.
    answers.push(`${name}: ${JSON.stringify(await call(...args), plain)}`);
  }
  return answers;
}
