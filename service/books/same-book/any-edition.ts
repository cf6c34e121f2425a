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

/** A family that has only typed the title may have another edition, which is told once its number is known. */
export function anyEdition(service: Service, family_id: string, { id: _, ...book }: Book): Book {
  const ai_status = book.insight ? 'done' : 'none';
  return insertBook(service, { ...book, family_id, ai_status, meta_source: ANY_EDITION });
}

const ALIKE = `SELECT * FROM books
  WHERE title_key = ? AND family_id = ? AND id <> ? AND id IS NOT ? AND merged_into IS NULL`;

const isNumbered = (service: Service, familyId: string, book: Book): boolean =>
  Boolean(book.printed_isbn ?? isbnOn(service, book.family_id ?? familyId, book));

/** What a family has found by its title, or typed: it may be any edition of this book. */
function titledSo(service: Service, familyId: string, own: Book): Book[] {
  // Two that wait for their names are no editions of one book.
  if (isNameless(own) || !own.title_key || isNumber(own.title)) return [];
  const alike = service.db
    .all<Book>(ALIKE, own.title_key, familyId, own.id, own.parent_id)
    .filter((book) => mayShareAuthor(book, own));
  // A box is no edition of a single book; what is scanned may be one that has yet to get its volumes.
  const isIt = ({ kind }: Book) =>
    kind === 'single' ? own.kind !== 'set' : kind === 'set' && own.kind === 'single';
  // Who has found two has chosen both.
  const found = isAnyEdition(own) ? [] : alike.filter((book) => isAnyEdition(book) && isIt(book));
  const typed = alike.filter((book) => !isAnyEdition(book) && !isNumbered(service, familyId, book));
  // Of two that are called alike, either may be meant.
  const isClear = typed.length === 1 && typed[0]!.kind === 'single' && own.kind === 'single';
  return isClear ? [...found, typed[0]!] : found;
}

/** The same for a book whose number is known, which takes the place of them all. */
const givingWay = (service: Service, familyId: string, own: Book): Book[] =>
  isNumbered(service, familyId, own) ? titledSo(service, familyId, own) : [];

/**
 * A title names any one edition of a book. The family's own copy, once it comes home or gets its name, takes the
 * place of that one, and all that was noted of it.
 */
export function replaceAnyEdition(service: Service, familyId: string, bookId: string): void {
  const own = bookFor(service.db, familyId, bookId);
  // A phone may have shelved one that nobody knows here, or another family's.
  if (!own) return;
  for (const { id } of givingWay(service, familyId, own)) {
    mergeBook(service, familyId, id, bookBehind(service, familyId, bookId));
  }
}

/** A phone has scanned this very one, perhaps without a connection: no other edition takes its place. */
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
 * Who may only log readings has mostly taken the book from the shelf. Where it stands there by its title, or was
 * typed by its title now, the two are one.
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

/** Who only looks a book up may have another one of its title at home. */
export function replaceAtHome(service: Service, familyId: string, namedId: string): void {
  const { db } = service;
  const bookId = bookBehind(service, familyId, namedId);
  if (onShelf(db, familyId, bookId)) replaceAnyEdition(service, familyId, bookId);
  else if (wasRead(db, familyId, bookId)) findOnShelf(service, familyId, bookId);
}

type Pair = [goes: string, stays: string];

/** What one family has only by its title, and another one at home by its number. */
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
    // An earlier pair may have changed it, and so may the very edition, which the other family had, too.
    const isAny = isAnyEdition(titled) || !isNumbered(service, familyId, titled);
    if (titled.id !== goes || !isAny) continue;
    mergeBook(service, familyId, goes, bookBehind(service, familyId, stays));
  }
}
