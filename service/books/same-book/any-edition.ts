import { type Service } from '../../core/service';
import {
  ANY_EDITION,
  type Book,
  bookFor,
  getBook,
  insertBook,
  isAnyEdition,
  isNameless,
  MAY_HAVE,
} from '../catalogue';
import { isbnOn } from '../facts';
import { bookBehind, cleanIsbn } from '../find-book';
import { mergeBook, noteSeenIsbn } from './merge-books';
import { isNumber, mayShareAuthor } from '../same-title';
import { onShelf, shelfRow, titledAtHome, wasRead } from '../shelf';

/**
 * Gives a family its own copy of the book that was found by a typed title. The family may have another
 * edition at home: that only shows once its ISBN is known.
 */
export function anyEdition(service: Service, family_id: string, { id: _, ...book }: Book): Book {
  const ai_status = book.insight ? 'done' : 'none';
  return insertBook(service, { ...book, family_id, ai_status, meta_source: ANY_EDITION });
}

const ALIKE = `SELECT * FROM books
  WHERE title_key = ? AND family_id = ? AND id <> ? AND id IS NOT ? AND merged_into IS NULL`;

const isNumbered = (service: Service, familyId: string, book: Book): boolean =>
  Boolean(book.printed_isbn ?? isbnOn(service, book.family_id ?? familyId, book));

/** Whether the family's copy may be any edition. The number that a search has guessed doesn't tell. */
const isUnsure = (service: Service, familyId: string, book: Book): boolean =>
  !isNumbered(service, familyId, isAnyEdition(book) ? { ...book, isbn: null } : book);

/**
 * The books that a family has found by the title of `own`, or has typed with it. A title names no
 * edition, so each of them may be `own`.
 */
function titledSo(service: Service, familyId: string, own: Book): Book[] {
  // Books that wait for their names all have the same title, and are no editions of one book.
  if (isNameless(own) || !own.title_key || isNumber(own.title)) return [];
  const alike = service.db
    .all<Book>(ALIKE, own.title_key, familyId, own.id, own.parent_id)
    .filter((book) => mayShareAuthor(book, own) && isUnsure(service, familyId, book));
  // A single book is no edition of a box, but a single `own` may be a box that has yet to get its volumes.
  const isIt = ({ kind }: Book) =>
    kind === 'single' ? own.kind !== 'set' : kind === 'set' && own.kind === 'single';
  // If `own` was found by its title, too, the family has chosen both books, and keeps both.
  const found = isAnyEdition(own) ? [] : alike.filter((book) => isAnyEdition(book) && isIt(book));
  const typed = alike.filter((book) => !isAnyEdition(book));
  // If two typed books have this title, either may be `own`, so both are left out.
  const isClear = typed.length === 1 && typed[0]!.kind === 'single' && own.kind === 'single';
  return isClear ? [...found, typed[0]!] : found;
}

/** The books whose place `own` takes: none as long as its number isn't known. */
const givingWay = (service: Service, familyId: string, own: Book): Book[] =>
  isNumbered(service, familyId, own) ? titledSo(service, familyId, own) : [];

/**
 * A family may have a book by its title alone, which can mean any edition. Once a book with that title
 * and a known number comes home or gets its name, it takes the first book's place, notes and readings.
 */
export function replaceAnyEdition(service: Service, familyId: string, bookId: string): void {
  const own = bookFor(service.db, familyId, bookId);
  // A phone may have shelved an id that the service doesn't know, or that of another family's own book.
  if (!own) return;
  for (const { id } of givingWay(service, familyId, own)) {
    mergeBook(service, familyId, id, bookBehind(service, familyId, bookId));
  }
}

/** Notes that a phone has scanned this very book, so that no other edition takes its place. */
export function noteScanned(
  service: Service,
  familyId: string,
  bookId: string,
  isbn: string,
): void {
  const book = bookFor(service.db, familyId, bookBehind(service, familyId, bookId));
  if (book) noteSeenIsbn(service, familyId, book.id, cleanIsbn(isbn));
}

/**
 * Somebody who may only log readings has probably taken the book from the shelf. So the book that was
 * read becomes one with the book of the same title at home, if either is known by its title alone.
 */
export function findOnShelf(service: Service, familyId: string, readId: string): void {
  const { db } = service;
  const read = bookFor(db, familyId, bookBehind(service, familyId, readId));
  if (!read || shelfRow(db, familyId, read.id)) return;
  const [home, another] = titledAtHome(db, familyId, read.title_key);
  if (!home || another) return;
  const isAnyOf = (titled: Book, own: Book) =>
    titledSo(service, familyId, own).some(({ id }) => id === titled.id);
  if (isAnyOf(read, home)) mergeBook(service, familyId, read.id, home.id);
  else if (isAnyOf(home, read)) mergeBook(service, familyId, home.id, read.id);
}

/**
 * Merges a book that has come home or got its name with another of the same title, if one of the two is
 * known by its title alone. A book that was only looked up is left alone: the family may have another
 * edition at home.
 */
export function replaceAtHome(service: Service, familyId: string, namedId: string): void {
  const { db } = service;
  const bookId = bookBehind(service, familyId, namedId);
  if (onShelf(db, familyId, bookId)) replaceAnyEdition(service, familyId, bookId);
  else if (wasRead(db, familyId, bookId)) findOnShelf(service, familyId, bookId);
}

type Pair = [goes: string, stays: string];

/**
 * For two families that become one. Each pair is a book that the family `titledId` has by its title
 * alone, and an edition with a known ISBN that the family `numberedId` has at home.
 */
export function findEditions(service: Service, titledId: string, numberedId: string): Pair[] {
  const atHome = `SELECT books.* FROM rows r JOIN books ON books.id = r.book_id
    WHERE ${MAY_HAVE} AND r.family_id = ?1 AND r.tab = 'family_books' AND r.deleted = 0`;
  return service.db.all<Book>(atHome, numberedId).flatMap((own) =>
    givingWay(service, titledId, own)
      .filter(({ kind }) => kind === own.kind)
      .map(({ id }): Pair => [id, own.id]),
  );
}

export function joinEditions(service: Service, familyId: string, pairs: Pair[]): void {
  for (const [goes, stays] of pairs) {
    const titled = getBook(service.db, bookBehind(service, familyId, goes))!;
    // By now the book may have been merged into another one, or its edition may be known from the
    // other family's copy.
    if (titled.id !== goes || !isUnsure(service, familyId, titled)) continue;
    mergeBook(service, familyId, goes, bookBehind(service, familyId, stays));
  }
}
