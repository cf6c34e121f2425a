import { type Book, insertBook, makeKnown } from '../../service/books/catalogue';
import { contribute } from '../../service/books/ledger';
import { writeRow } from '../../service/core/rows';
import { newId, type Service } from '../../service/core/service';
import { createFamily } from '../../service/family/families';
import { TABLES } from '../../service/sync/tables';
import { type FamilyRows, LARGE, largeFamily } from '../support/large-family';

export const LARGE_PHONE = '13900000000';
const ORDINARY = { books: 200, readings: 1_500, lists: 2, children: 2 };
/** How many of a family's books are the ones that every family has. */
const POPULAR = 20;

/** Phones store lists and objects as text, but send them as they are. */
const asSent = (value: unknown) =>
  typeof value === 'string' && /^[[{]/.test(value) ? JSON.parse(value) : value;

/** Adds a family with these rows, but with the books `bookIds` on its shelf. */
function addFamily(service: Service, phone: string, family: FamilyRows, bookIds: string[]): void {
  const { db, now } = service;
  const userId = newId(service);
  db.run('INSERT INTO users (id, phone, created_at) VALUES (?, ?, ?)', userId, phone, now());
  const { id: familyId } = createFamily(service, userId, phone);
  const becomes = new Map(family.books!.map(({ id }, at) => [id, bookIds[at]!]));
  for (const tab of Object.keys(TABLES)) {
    for (const { id, rev: _, deleted, ...held } of family[tab] ?? []) {
      const values = Object.fromEntries(
        Object.entries(held).map(([name, value]) => [name, asSent(value)]),
      );
      if (held.book_id) values.book_id = becomes.get(held.book_id as string);
      writeRow(service, familyId, tab, id, values, { deleted: deleted === 1 });
    }
  }
  for (const [at, bookId] of bookIds.entries()) {
    makeKnown(db, familyId, bookId);
    const by = { userId, familyId, childId: null };
    if (at % 10 === 0) contribute(service, by, 'first_analysis', { bookId });
  }
}

/** Fills the service with what a large family and many ordinary ones have gathered in years. */
export function growService(service: Service, size: { families: number; books: number }): void {
  const books = largeFamily({ ...LARGE, books: size.books, readings: 0, lists: 0 }).books!;
  const ids = books.map(({ id }) => id);
  const ordinary = largeFamily(ORDINARY);
  const own = ORDINARY.books - POPULAR;
  service.db.transaction(() => {
    for (const book of books) insertBook(service, book as Partial<Book> & { title: string });
    addFamily(service, LARGE_PHONE, largeFamily(), ids.slice(0, LARGE.books));
    for (let at = 0; at < size.families; at += 1) {
      const from = POPULAR + ((at * own) % (ids.length - ORDINARY.books));
      const choice = [...ids.slice(0, POPULAR), ...ids.slice(from, from + own)];
      addFamily(service, String(Number(LARGE_PHONE) + at + 1), ordinary, choice);
    }
  });
}
