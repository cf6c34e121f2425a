import { loadBook } from '@/book/page/load-book';
import { getDb } from '@/store/db';

import { type FamilyRows } from '../support/large-family';
import { compare, figure } from './figure';
import { queriesOf, scansOf } from './queries';

/** The tables whose rows belong to a book, by `book_id`. */
const OF_BOOK = [
  'family_books',
  'family_book_facts',
  'reading_logs',
  'family_notes',
  'wishlist',
  'book_list_items',
  'plan_picks',
  'scan_shots',
  'set_members',
];

/** Only reads the rows that a page needs. The time for a whole page is compared with this. */
async function plainRead(bookId: string): Promise<void> {
  const db = await getDb();
  await db.getAll(`SELECT * FROM books WHERE id = ? OR parent_id = ?`, [bookId, bookId]);
  for (const table of OF_BOOK) {
    await db.getAll(
      `SELECT * FROM ${table} WHERE book_id IN (SELECT id FROM books WHERE id = ? OR parent_id = ?)`,
      [bookId, bookId],
    );
  }
  for (const table of ['children', 'book_locations']) await db.getAll(`SELECT * FROM ${table}`);
  // The page counts the other books at the same place.
  await db.getAll(
    `SELECT * FROM family_books
     WHERE location_id = (SELECT location_id FROM family_books WHERE book_id = ?)`,
    [bookId],
  );
}

export async function benchBookPage({ books }: FamilyRows): Promise<void> {
  const ids = books!.slice(0, 100).map(({ id }) => id);
  const each = (read: (id: string) => Promise<unknown>) => async () => {
    for (const id of ids) await read(id);
  };
  await compare('The pages of 100 books', each(loadBook), each(plainRead), 4);

  const scans = new Set<string>();
  for (const kind of ['single', 'set', 'volume']) {
    const { id } = books!.find((book) => book.kind === kind)!;
    for (const query of await queriesOf(() => loadBook(id))) {
      for (const table of await scansOf(query)) scans.add(`${table} in ${query.sql}`);
    }
  }
  figure('Whole tables read by a page', [...scans].join('\n') || 'none', scans.size === 0);
}
