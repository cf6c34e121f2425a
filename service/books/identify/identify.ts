import { aiErrorsZh } from '@/strings/errors';

import { type Entry } from '../../catalogue/entry';
import { type Endings, isUnderWay, startLater } from '../../core/later';
import { type Service } from '../../core/service';
import { replaceAtHome } from '../same-book/any-edition';
import { type Book, getBook, insertBook, isNameless, updateBook } from '../catalogue';
import { startEvaluation } from '../evaluation/evaluation';
import { bookBehind, booksByIsbn } from '../find-book';
import { findUnlistedEntry } from '../find-unlisted-entry';
import { mergeBook, ownCopy } from '../same-book/merge-books';
import { saidOf } from '../same-book/own-words';
import { askOutside, mayTellSoon, realBook } from '../outside/outside-books';
import { type Contributor } from '../ledger';
import { mayBeInvented } from '../offered';
import { keepPhotoAtHome } from '../shelf';

const LOOKUP_MS = 15_000;

/** The shared book with this barcode. */
const findNamed = ({ db }: Service, isbn: string | null) =>
  db.get<Book>(
    'SELECT * FROM books WHERE isbn = ? AND family_id IS NULL AND merged_into IS NULL',
    isbn,
  );

const toldOf = ({ title, author, publisher, pages, price, published: pubdate }: Entry) => ({
  title,
  author,
  publisher,
  pages,
  price,
  pubdate,
  meta_source: 'web',
});

/** What a search outside the catalogue tells of a book, and whether it is sure of that. */
export function lookUpIsbn(service: Service, numbers: Pick<Book, 'isbn' | 'printed_isbn'>) {
  const entry = findUnlistedEntry(numbers);
  if (entry) return { told: toldOf(entry), sure: entry.sure };
  const told = realBook(service, numbers.isbn);
  return told && { told, sure: true };
}

/**
 * Finds the named book with this barcode. If only a search outside the catalogue knows the book, it
 * is added to the catalogue for everybody.
 */
export function bringIn(service: Service, familyId: string, isbn: string): string | null {
  const known = booksByIsbn(service, familyId, isbn).find((book) => !isNameless(book));
  if (known) return known.id;
  const found = lookUpIsbn(service, { isbn, printed_isbn: null });
  if (!found) return null;
  const { id } = insertBook(service, { ...found.told, isbn });
  startEvaluation(service, id);
  return id;
}

/**
 * Whether a search outside the catalogue may soon tell the name of the book with these numbers. Open
 * Library may still send one days later.
 */
export const isSearchable = (
  service: Service,
  book: Pick<Book, 'isbn' | 'printed_isbn'>,
): boolean =>
  mayBeInvented(service, book) ||
  Boolean(findUnlistedEntry(book)) ||
  mayTellSoon(service, book.isbn);

/**
 * Looks outside the catalogue for a book of which only the barcode is known. False when no name is
 * to be expected soon. `scanned_by` is the user who wants to know.
 */
export function startLookup(service: Service, bookId: string, scanned_by: string): boolean {
  const book = getBook(service.db, bookId)!;
  const isSought = isSearchable(service, book);
  if (isSought) {
    startLater(service, 'lookup', bookId, LOOKUP_MS);
    const sought = { ai_status: 'pending', ai_error: null, proposal: null, scanned_by };
    updateBook(service.db, bookId, sought);
  } else endLookup(service, bookId);
  askOutside(service, book.isbn, 'lookup', bookId);
  return isSought;
}

export const isLookedFor = (service: Service, bookId: string) =>
  isUnderWay(service, 'lookup', bookId);

/** Fills in what a book lacks. What somebody has said of it stays. */
export function complete({ db }: Service, book: Book, told: Partial<Book>): void {
  const names = Object.keys(told) as (keyof Book)[];
  const lacking = names.filter((name) => book[name] === null && told[name] !== null);
  if (lacking.length === 0) return;
  updateBook(db, book.id, Object.fromEntries(lacking.map((name) => [name, told[name]])));
}

function endLookup(service: Service, bookId: string): void {
  const { db } = service;
  const book = getBook(db, bookId);
  // An answer may come days later, when the book is gone or has become another one.
  if (!book || book.merged_into) return;
  if (!isNameless(book)) return complete(service, book, realBook(service, book.isbn) ?? {});
  const found = lookUpIsbn(service, book);
  if (!found) {
    updateBook(db, bookId, { ai_status: 'none', ai_error: aiErrorsZh.notFound });
    return;
  }
  const { told, sure } = found;
  if (!sure) {
    const { title, author, publisher } = told;
    const proposal = JSON.stringify({ title, author, publisher });
    updateBook(db, bookId, { ai_status: 'none', ai_error: aiErrorsZh.proposal, proposal });
    return;
  }
  share(service, book, told);
  const { family_id: familyId } = book;
  const said = saidOf(book);
  if (!familyId || (book.kind === 'single' && Object.keys(said).length === 0)) return;
  ownCopy(service, familyId, getBook(db, bookBehind(service, familyId, bookId))!, said);
}

/** Makes a family's scanned book everybody's once its name is found, but not what the family said of it. */
function share(service: Service, book: Book, told: Partial<Book>): void {
  const { db } = service;
  const { id: bookId, family_id: familyId, scanned_by: userId } = book;
  // There may be a shared book with this barcode already, for example from another family's scan.
  // This family's book is then merged into it.
  const known = findNamed(service, book.isbn);
  if (known && familyId) {
    mergeBook(service, familyId, bookId, known.id);
    return replaceAtHome(service, familyId, known.id);
  }
  if (familyId) keepPhotoAtHome(service, familyId, bookId, book.cover_url);
  const unsaid = Object.fromEntries(Object.keys(saidOf(book)).map((name) => [name, null]));
  const shared = { cover_url: null, ...unsaid, kind: 'single', ...told, family_id: null };
  updateBook(db, bookId, { ...shared, scanned_by: null, ai_status: 'none', ai_error: null });
  if (familyId) replaceAtHome(service, familyId, bookId);
  const user = 'SELECT id AS userId, child_id AS childId, ? AS familyId FROM users WHERE id = ?';
  const scanner = db.get<Contributor>(user, familyId, userId);
  // A name may come days later, when nobody waits for it any more. Then nobody waits for the
  // evaluation, either.
  startEvaluation(service, bookId, scanner, book.ai_status === 'pending');
}

export const IDENTIFY_ENDINGS: Endings = { lookup: endLookup };
