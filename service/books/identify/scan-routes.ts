import { type BookCandidate } from '@/api/wire/books';
import { type LookupAnswer, type PrintedSuggestions, type ScanAnswer } from '@/api/wire/scanning';
import { PENDING_TITLE } from '@/lib/book-title';

import { type Callers, may, type Member } from '../../core/callers';
import { Refusal } from '../../core/refusal';
import { type Service } from '../../core/service';
import { isAllowed } from '../../family/rights';
import { bringHome } from '../bring-home';
import { type Book, getBook, insertBook, isNameless, wireBook } from '../catalogue';
import { progressOf, startEvaluation, statusOf } from '../evaluation/evaluation';
import { bookBehind, booksByIsbn, cleanIsbn, scannedByOthers } from '../find-book';
import { findOnShelf } from '../same-book/any-edition';
import { joinKnownTwice } from '../same-book/known-twice';
import { noteSeenIsbn } from '../same-book/merge-books';
import { askOutside } from '../outside/outside-books';
import { homeCover, onShelf, theBook } from '../shelf';
import { isLookedFor, startLookup } from './identify';

/** Finds books by their barcodes, and puts scanned ones on the shelf. */
export function scanRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  const readIsbn = (text: string): string => {
    const isbn = cleanIsbn(text);
    if (!isbn || !/^(\d{13}|\d{9}[\dX]|\d{8})$/.test(isbn)) throw new Refusal(400, 'isbn_invalid');
    return isbn;
  };
  const numbered = (who: Member, isbn: string): Book[] => {
    const found = () => booksByIsbn(service, who.familyId, isbn);
    const ids = found().map(({ id }) => id);
    db.transaction(() => joinKnownTwice(service, who.familyId, ids));
    return found();
  };
  const candidate =
    (who: Member) =>
    (book: Book): BookCandidate => ({
      ...wireBook(book),
      home_cover: homeCover(service, who.familyId, book.id),
      on_shelf: onShelf(db, who.familyId, book.id),
    });

  /** The book of a barcode. If nobody knows it, the family gets a placeholder, whose name is looked for. */
  const bookOfIsbn = (who: Member, isbn: string, [known]: Book[]): Book => {
    // Somebody has the book in hand again, which is a reason to ask Open Library once more.
    if (known && isNameless(known)) askOutside(service, known.isbn, 'lookup', known.id);
    if (known) return known;
    const { id } = insertBook(service, { family_id: who.familyId, isbn, title: PENDING_TITLE });
    startLookup(service, id, who.userId);
    return getBook(db, id)!;
  };
  const searchState = ({ id }: Book) => (isLookedFor(service, id) ? 'identifying' : 'unknown');

  /** For somebody who wants to read about a book: it stays off the shelf, but may get its first evaluation. */
  member.post<LookupAnswer>('/books/lookup', ({ who, body }) => {
    const isbn = readIsbn(body.text('isbn', 40));
    const found = numbered(who, isbn);
    if (found.length > 1) return { status: 'ambiguous', candidates: found.map(candidate(who)) };
    return db.transaction(() => {
      const { id } = bookOfIsbn(who, isbn, found);
      if (statusOf(getBook(db, id)!) === 'unknown') startEvaluation(service, id, who);
      const book = getBook(db, id)!;
      const status = isNameless(book) ? searchState(book) : progressOf(book);
      return { status, book: wireBook(book), on_shelf: onShelf(db, who.familyId, id) };
    });
  });

  const stateOf = (book: Book) => (isNameless(book) ? searchState(book) : 'resolved');

  member.post<ScanAnswer>('/books/scan', ({ who, body }) => {
    const mayShelve = isAllowed(service, who, 'inventory');
    // Somebody who may log readings, but not shelve books, may still ask which book the barcode means.
    const mayAsk = mayShelve || (!who.childId && may(who, 'log') && body.has('isbn'));
    if (!mayAsk) throw new Refusal(403, 'not_allowed');
    const isbn = readIsbn(body.text('isbn', 40));
    const all = numbered(who, isbn);
    const [atHome, another] = all.filter(({ id }) => onShelf(db, who.familyId, id));
    // Whoever may only log readings has probably taken the book from the shelf: the one at home is meant.
    const found = !mayShelve && atHome && !another ? [atHome] : all;
    if (found.length > 1) {
      const candidates = found.map(candidate(who));
      return { status: 'ambiguous', book_id: found[0].id, candidates };
    }
    return db.transaction(() => {
      const { id } = bookOfIsbn(who, isbn, found);
      const first_time = mayShelve && bringHome(service, who, id);
      if (!mayShelve) findOnShelf(service, who.familyId, id);
      const book = theBook(service, who, id);
      noteSeenIsbn(service, who.familyId, book.id, isbn);
      return {
        status: stateOf(book),
        book_id: book.id,
        book: wireBook(book),
        first_time,
        on_shelf: onShelf(db, who.familyId, book.id),
        cached: Boolean(found[0]),
      };
    });
  });

  /** What else a number may stand for, once the user has said no to one book. */
  member.get<PrintedSuggestions>('/books/printed-suggestions', ({ who, query }) => {
    const isbn = cleanIsbn(query.text('isbn', 40));
    if (!isbn) return { candidates: [], items: [] };
    const refused = bookBehind(service, who.familyId, query.text('not_this', 64));
    const printed = booksByIsbn(service, who.familyId, isbn, refused).filter(
      (book) => !isNameless(book),
    );
    const shown = [refused, ...printed.map(({ id }) => id)];
    const scanned = scannedByOthers(service, who.familyId, isbn).filter(
      ({ id }) => !shown.includes(id),
    );
    return {
      candidates: printed.map(candidate(who)),
      items: scanned.map(({ families, ...book }) => ({ ...candidate(who)(book), families })),
    };
  });
}
