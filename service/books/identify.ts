import { insightOf, isbnOf } from '../catalogue/books';
import { elsewhere } from '../catalogue/elsewhere';
import { type Entry } from '../catalogue/entry';
import { type Endings, isUnderWay, startLater } from '../core/later';
import { type Service } from '../core/service';
import { type Book, getBook, insertBook, PENDING_TITLE, updateBook } from './catalogue';
import { contribute, type Contributor, settleContribution } from './ledger';
import { mergeBook } from './merge-books';

const LOOKUP_MS = 15_000;
const EVALUATION_MS = 25_000;

/** The app knows these texts and has its own for other languages. */
const NOT_FOUND = '没查到书目信息，请拍封面或手动录入';
const PROPOSED = 'AI 找到一个可能的书名，等你确认';

export const isNameless = ({ title }: Pick<Book, 'title'>) => title === PENDING_TITLE;

export const findElsewhere = ({ isbn, printed_isbn }: Pick<Book, 'isbn' | 'printed_isbn'>) =>
  elsewhere.find((entry) => [isbn, printed_isbn].includes(isbnOf(entry)));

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

/**
 * False when there is nothing to wait for: the book has its evaluation. It is the merit of `by`, who
 * brought the book in.
 */
export function startEvaluation(service: Service, bookId: string, by?: Contributor): boolean {
  const book = getBook(service.db, bookId);
  if (!book || isNameless(book) || book.ai_status === 'done') return false;
  if (isUnderWay(service, 'evaluation', bookId)) return true;
  startLater(service, 'evaluation', bookId, EVALUATION_MS);
  if (by) contribute(service, by, 'first_analysis', { bookId, status: 'pending' });
  updateBook(service.db, bookId, { ai_status: 'pending', ai_error: null, proposal: null });
  return true;
}

function endEvaluation(service: Service, bookId: string): void {
  const { db } = service;
  const book = getBook(db, bookId);
  if (!book) return;
  const found = findElsewhere(book);
  const insight = book.waiting ?? (found ? JSON.stringify(insightOf(found)) : null);
  settleContribution(service, 'first_analysis', bookId, insight ? 'effective' : 'rejected');
  if (insight) updateBook(db, bookId, { insight, waiting: null, ai_status: 'done' });
  else {
    const ai_error = book.audience === 'adult' ? null : NOT_FOUND;
    updateBook(db, bookId, { ai_status: 'none', ai_error });
  }
}

/** Where the evaluation of a book stands. */
export function statusOf(book: Book): 'ready' | 'analyzing' | 'unknown' {
  if (book.ai_status === 'done') return 'ready';
  const isJudged = Boolean(book.ai_error) || (book.audience ?? 'kids') !== 'kids';
  return book.ai_status === 'pending' || isJudged ? 'analyzing' : 'unknown';
}

export const IDENTIFY_ENDINGS: Endings = { lookup: endLookup, evaluation: endEvaluation };
