/*
 * Checks how the store copes with a family of many books and readings. Some figures compare a time
 * with that of simpler work on the same data, others count queries or look at their plans, which
 * gives the same answer on a slow machine. The family is stored once and shared by the benches of
 * the shelf, the lookups, the log and the book page, which take their ids from the same rows in
 * memory. The catalogue comes last, since it empties the table of books.
 */
import { type SqlRow } from '@/platform/sqlite-types';
import { getAwayState, listAwayBooks, shelfPresence } from '@/store/away';
import { getEffectiveBookLocation } from '@/store/book-places';
import { getBook, getBookTitles } from '@/store/books';
import { type CatalogueBook, saveSharedBooks } from '@/store/catalogue';
import { listChildren } from '@/store/children';
import { getDb, resetLocalData } from '@/store/db';
import { collectDirtyWithPrints, collectPendingBooks } from '@/store/dirty-rows';
import { listFamilyNotes } from '@/store/family-notes';
import { listFamilySetBooks, listFamilySets, loadFoldSets } from '@/store/family-sets';
import { listBorrowedFrom } from '@/store/lenders';
import { listBookListItems } from '@/store/list-items';
import { countBooksAtLocation } from '@/store/locations';
import { getMyReaction } from '@/store/reactions';
import { getReadBeforeIds, getReadBookIds } from '@/store/read-books';
import {
  countLogsInMonth,
  listLogsForBook,
  listLogsPage,
  LOG_PAGE_SIZE,
} from '@/store/reading-logs';
import { getLogFigures, getStreakDays, getWeekBars } from '@/store/reading-stats';
import { findBookByIsbn, findBooksByScannedIsbn } from '@/store/scanned-books';
import { getSetLocationGroups } from '@/store/set-places';
import { countCatalogVolumes, listPartialSets, listSetShelfState } from '@/store/sets';
import { listShelfBooks } from '@/store/shelf-books';
import { shelfRowsOf } from '@/store/shelf-undo';
import { getWishRow } from '@/store/wishlist';
import { pendingCount } from '@/sync/state';

import { type FamilyRows, LARGE, largeFamily, storeRows } from '../support/large-family';
import { benchBookPage } from './book-page';
import { compare, figure } from './figure';
import { queriesOf, scansOf, type Statement } from './queries';

async function benchShelf(family: FamilyRows): Promise<void> {
  // The ids come from the generated rows, so these have to be the ones that were stored, with at
  // least one child among them.
  const childId = family.children![0]!.id;
  const shelf = () =>
    Promise.all([
      listShelfBooks(),
      listAwayBooks(),
      listChildren(),
      getReadBookIds(childId),
      getReadBeforeIds(),
      listPartialSets(),
      countCatalogVolumes(),
      listFamilySets(),
      loadFoldSets(),
    ]);
  // The yardstick is one join that brings every column of the family's books, without any of the
  // work that the lists do on top.
  const db = await getDb();
  await compare(
    'The shelf of 5,000 books',
    shelf,
    () => db.getAll(`SELECT * FROM family_books fb JOIN books b ON b.id = fb.book_id`),
    3,
  );
  // Runs the shelf once more, this time to count its queries. Exactly 20 still pass.
  const { length } = await queriesOf(shelf);
  figure('Queries for it', `${length} (at most 20)`, length <= 20);
}

/** Looking up one thing for a screen must not take longer because the family has many others. */
async function benchLookups(family: FamilyRows): Promise<void> {
  // The names on the left follow the order of the tables on the right. Someone who adds a table
  // has to add its name at the same place.
  const [childId, listId, boxId] = [family.children!, family.book_lists!, family.family_sets!].map(
    (rows) => rows[0]!.id,
  ) as [string, string, string];
  // A book with a parent serves both kinds of lookup: its own id for those of a book, and its
  // `parent_id` for those of a set.
  const volume = family.books!.find((book) => book.parent_id)!;
  const setId = volume.parent_id as string;
  const placeId = family.book_locations![0]!.id;
  // Each lookup is wrapped in a function, so that it starts only when `queriesOf` calls it and its
  // queries can be told from those of the others.
  const lookups = [
    () => getBook(volume.id),
    () => getBookTitles([volume.id]),
    () => findBookByIsbn(volume.isbn as string),
    () => findBooksByScannedIsbn(volume.isbn as string),
    () => shelfRowsOf([volume.id]),
    () => shelfPresence(setId),
    () => getAwayState(volume.id),
    () => getEffectiveBookLocation(volume.id),
    () => countBooksAtLocation(placeId),
    () => listBorrowedFrom(placeId),
    () => listSetShelfState(setId),
    () => getSetLocationGroups(setId),
    () => listFamilySetBooks(boxId),
    () => listBookListItems(listId, childId),
    () => listLogsForBook(volume.id),
    () => listLogsPage(childId),
    () => countLogsInMonth(childId, '2024-05'),
    () => getMyReaction(volume.id, childId),
    () => listFamilyNotes(volume.id),
    () => getWishRow(volume.id),
    () => collectDirtyWithPrints(),
    () => collectPendingBooks(),
    () => pendingCount(),
  ];
  const scans: string[] = [];
  for (const lookup of lookups) {
    // One lookup can send several queries, and each is judged by itself. A scan is noted with its
    // SQL, so that the figure shows which query to mend.
    for (const query of await queriesOf(lookup)) {
      const found = await scansOf(query);
      if (found.length > 0) scans.push(`${found.join()} in ${query.sql}`);
    }
  }
  figure(
    `Whole tables read by ${lookups.length} lookups`,
    scans.join('\n') || 'none',
    scans.length === 0,
  );
}

/**
 * After years of readings, the last page of the log must not take much longer than the first, and
 * its figures no more than one pass over all readings.
 */
async function benchLog(family: FamilyRows): Promise<void> {
  const childId = family.children![0]!.id;
  // The limit is far above the number of readings, so that one call returns them all.
  const rows = await listLogsPage(childId, { limit: 1_000_000 });
  // The row just before the last page. If a page had 20 rows and the log 100, this would be index
  // 79, and the rows 80 to 99 would follow it. There must be more readings than fit on one page,
  // or there is no such row.
  const before = rows.at(-LOG_PAGE_SIZE - 1)!;
  await compare(
    `The last page of ${rows.length} readings`,
    () => listLogsPage(childId, { before }),
    () => listLogsPage(childId),
    3,
  );
  const queries = await queriesOf(() =>
    Promise.all([getLogFigures(childId), getStreakDays(childId), getWeekBars(childId)]),
  );
  // Asks for the plan of each query after all have run. One `true` stands for one pass, so two
  // figures that share a query cost a single pass.
  const whole = await Promise.all(queries.map(readsEveryLog));
  const passes = whole.filter(Boolean).length;
  figure('Passes over all readings for their figures', `${passes} (at most 1)`, passes <= 1);
}

/** Whether a query goes through all readings of a child, with an index or without. */
async function readsEveryLog({ sql, params }: Statement): Promise<boolean> {
  const db = await getDb();
  // The plan is asked for with the same parameters. SQLite only describes what it would do and
  // doesn't run the query itself.
  const plan = await db.getAll<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, params);
  // The newest reading is found at once.
  if (/ORDER BY read_at DESC LIMIT 1\b/.test(sql)) return false;
  // A search by index still counts if only the child narrows it: `SEARCH reading_logs …
  // (child_id=?)` visits all of that child's readings. With `(child_id=? AND read_at>?)` it stops
  // at a date, so it doesn't count.
  return plan.some(
    ({ detail }) => /(SCAN|SEARCH) reading_logs/.test(detail) && !/read_at[<>]/.test(detail),
  );
}

async function benchCatalogue(): Promise<void> {
  const { books } = largeFamily({ ...LARGE, books: 10_000, readings: 0, lists: 0 });
  // The rows hold `insight` as JSON text, while the service sends it as an object. A missing one
  // is read as the text `null` and so becomes null.
  const sent = books!.map((book) => ({
    ...book,
    insight: JSON.parse((book.insight as string | null) ?? 'null') as object | null,
  }));
  // The first book decides the columns for all of them, so every row needs the same keys.
  const columns = Object.keys(books![0]!);
  const insert = `INSERT INTO books (${columns.join()}) VALUES (${columns.map(() => '?').join()})`;
  // Empties the table before every run, or the second run would meet the books of the first. Both
  // sides of the comparison go through this, so the deletion weighs on both.
  const emptied = (store: () => Promise<unknown>) => async () => {
    await (await getDb()).run(`DELETE FROM books`);
    await store();
  };
  const bare = async () => {
    const db = await getDb();
    // One transaction for all rows. With one for each, the yardstick would mostly measure commits.
    await db.withTransaction(async (tx) => {
      for (const { insight, ...book } of sent) {
        // Turns the object back into text, as the column needs it. The `&&` keeps null as null
        // instead of storing the word.
        const row: SqlRow = { ...book, insight: insight && JSON.stringify(insight) };
        await tx.run(
          insert,
          columns.map((column) => row[column]!),
        );
      }
    });
  };
  await compare(
    'Storing 10,000 books of the service',
    emptied(() => saveSharedBooks(sent as unknown as CatalogueBook[])),
    emptied(bare),
    2.5,
  );
}

/** The family's library on the phone, on a real database file. */
export async function benchStore(): Promise<void> {
  await resetLocalData();
  const family = largeFamily();
  await storeRows(await getDb(), family);
  await benchShelf(family);
  await benchLookups(family);
  await benchLog(family);
  await benchBookPage(family);
  // The benches above read the stored family, so it can go only now. The catalogue then starts
  // without the family's rows.
  await resetLocalData();
  await benchCatalogue();
}
