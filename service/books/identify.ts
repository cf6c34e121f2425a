import { type Entry } from '../catalogue/entry';
import { type Endings, isUnderWay, startLater } from '../core/later';
import { type Service } from '../core/service';
import { type Book, getBook, insertBook, isNameless, updateBook } from './catalogue';
import { startEvaluation } from './evaluation';
import { findElsewhere, NOT_FOUND } from './find-elsewhere';
import { mergeBook } from './merge-books';

const LOOKUP_MS = 15_000;

/** The app knows this text and has its own for other languages. */
const PROPOSED = 'AI 找到一个可能的书名，等你确认';

/** The catalogue's own under the same barcode. */
const findNamed = ({ db }: Service, isbn: string | null) =>
  db.get<Book>(
    'SELECT * FROM books WHERE isbn = ? AND family_id IS NULL AND merged_into IS NULL',
    isbn,
  );

/** What a search outside the catalogue tells of a book. */
const toldOf = ({ title, author, publisher, pages, price, published: pubdate }: Entry) => ({
  title,
  author,
  publisher,
  pages,
  price,
  pubdate,
  meta_source: 'web',
});

/** A book from outside comes into the catalogue when a family takes it. */
export function bringIn(service: Service, isbn: string | null): string | null {
  const known = findNamed(service, isbn);
  if (known) return known.id;
  const found = findElsewhere({ isbn, printed_isbn: null });
  if (!found) return null;
  const { id } = insertBook(service, { ...toldOf(found), isbn });
  startEvaluation(service, id);
  return id;
}

/** Looks outside the catalogue for a book of which only the barcode is known. */
export function startLookup(service: Service, bookId: string): void {
  startLater(service, 'lookup', bookId, LOOKUP_MS);
  updateBook(service.db, bookId, { ai_status: 'pending', ai_error: null, proposal: null });
}

export const isLookedFor = (service: Service, bookId: string) =>
  isUnderWay(service, 'lookup', bookId);

function endLookup(service: Service, bookId: string): void {
  const { db } = service;
  const book = getBook(db, bookId);
  if (!book || !isNameless(book)) return;
  const found = findElsewhere(book);
  if (!found) {
    updateBook(db, bookId, { ai_status: 'none', ai_error: NOT_FOUND });
    return;
  }
  const { title, author, publisher, sure } = found;
  if (!sure) {
    const proposal = JSON.stringify({ title, author, publisher });
    updateBook(db, bookId, { ai_status: 'none', ai_error: PROPOSED, proposal });
    return;
  }
  // Another family may have scanned it at the same time.
  const shared = findNamed(service, book.isbn);
  if (shared && book.family_id) {
    mergeBook(service, book.family_id, bookId, shared.id);
    return;
  }
  updateBook(db, bookId, { ...toldOf(found), family_id: null, ai_status: 'none' });
  startEvaluation(service, bookId);
}

export const IDENTIFY_ENDINGS: Endings = { lookup: endLookup };
