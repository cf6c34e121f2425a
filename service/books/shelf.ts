import { type Member } from '../core/callers';
import { type Db } from '../core/database';
import { missing } from '../core/refusal';
import { patchRow, type Row, textOrNull, valuesOf, withoutEmpty, writeRow } from '../core/rows';
import { newId, type Service } from '../core/service';
import { type Book, bookFor, makeKnown } from './catalogue';
import { bookBehind } from './find-book';

export const shelfRow = (db: Db, familyId: string, bookId: string) =>
  db.get<Row>(
    `SELECT * FROM rows WHERE family_id = ? AND tab = 'family_books' AND book_id = ?`,
    familyId,
    bookId,
  );

/** The rows of all books that the family has filed in a set, also of those that have left. */
export const filedIn = (db: Db, familyId: string, setId: string) =>
  db.all<Row & { book_id: string }>(
    `SELECT * FROM rows WHERE family_id = ? AND tab = 'family_books' AND data ->> 'set_id' = ?`,
    familyId,
    setId,
  );

export const onShelf = (db: Db, familyId: string, bookId: string): boolean =>
  shelfRow(db, familyId, bookId)?.deleted === 0;

/** The books at home with this title. CROSS JOIN keeps SQLite from reading the whole shelf for it. */
export const titledAtHome = (db: Db, familyId: string, titleKey: string | null): Book[] =>
  db.all<Book>(
    `SELECT b.* FROM books b CROSS JOIN rows r ON r.book_id = b.id
     WHERE b.title_key = ? AND r.family_id = ? AND r.tab = 'family_books' AND r.deleted = 0`,
    titleKey,
    familyId,
  );

export const isHomePhoto = (cover_url: string | null) => Boolean(cover_url?.endsWith('-ph.jpg'));

/**
 * Stores the family's photo of a cover in the family's shelf row, unless that has a cover already.
 * Stored with the book itself, the photo would go to other families.
 */
export function keepPhotoAtHome(
  service: Service,
  familyId: string,
  bookId: string,
  cover_url: string | null,
): void {
  const row = isHomePhoto(cover_url) && shelfRow(service.db, familyId, bookId);
  if (row && !valuesOf(row).cover_url) {
    patchRow(service, familyId, 'family_books', row.id, { cover_url });
  }
}

/** The shelf row that holds the family's own cover; none once the book was taken off the shelf for good. */
export function coverRow({ db }: Service, familyId: string, bookId: string): Row | undefined {
  const row = shelfRow(db, familyId, bookId);
  return row?.deleted && !valuesOf(row).away_reason ? undefined : row;
}

/** The family's own cover of a book, such as a photo that it has taken. */
export const homeCover = (service: Service, familyId: string, bookId: string): string | null => {
  const row = coverRow(service, familyId, bookId);
  return textOrNull(row && valuesOf(row).cover_url);
};

/** Whether a book is on the family's shelf, away, or taken off for good; null if it never was there. */
export function atHome({ db }: Service, familyId: string, bookId: string) {
  const row = shelfRow(db, familyId, bookId);
  if (!row) return null;
  if (!row.deleted) return 'shelf' as const;
  return valuesOf(row).away_reason ? ('away' as const) : ('removed' as const);
}

export const wasRead = (db: Db, familyId: string, bookId: string): boolean =>
  Boolean(
    db.get(
      `SELECT 1 FROM rows
       WHERE family_id = ? AND tab = 'reading_logs' AND book_id = ? AND deleted = 0`,
      familyId,
      bookId,
    ),
  );

/** A book that this family may see, under whatever id its phones know it. */
export function theBook(service: Service, who: Member, id: string): Book {
  const book = bookFor(service.db, who.familyId, bookBehind(service, who.familyId, id));
  if (!book) throw missing();
  return book;
}

/** Puts a book on the shelf, or back on it; true when it was never there before. */
export function shelve(service: Service, who: Pick<Member, 'familyId'>, bookId: string): boolean {
  const { db } = service;
  const row = shelfRow(db, who.familyId, bookId);
  makeKnown(db, who.familyId, bookId);
  if (row?.deleted === 0) return false;
  const values = row ? { ...valuesOf(row), away_reason: null, away_at: null } : { book_id: bookId };
  writeRow(service, who.familyId, 'family_books', row?.id ?? newId(service), values);
  return !row;
}

const NOWHERE = { location_id: null, set_id: null, away_reason: null, away_at: null };

/**
 * Two shelf rows turn out to be of one book: the first stays, and gets from the other what it lacks.
 * A copy that has left home says nothing about where the other copy stands.
 */
export function joinShelfRows(service: Service, familyId: string, stays: Row, goes: Row): void {
  const isHome = !stays.deleted || !goes.deleted;
  const told = (row: Row) => ({ ...valuesOf(row), ...(isHome && row.deleted && NOWHERE) });
  const [created_at] = [goes, stays].map((row) => String(valuesOf(row).created_at)).sort();
  const values = { ...NOWHERE, ...told(goes), ...withoutEmpty(told(stays)), created_at };
  writeRow(service, familyId, 'family_books', stays.id, values, { deleted: !isHome });
}
