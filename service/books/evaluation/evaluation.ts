import { insightOf } from '../../catalogue/books';
import { type Endings, isUnderWay, startLater } from '../../core/later';
import { type Service } from '../../core/service';
import { type Book, getBook, isNameless, PENDING_TITLE, updateBook } from '../catalogue';
import { findElsewhere } from '../outside/find-elsewhere';
import { contribute, type Contributor, settleContribution } from '../ledger';

const EVALUATION_MS = 25_000;

/** What can be said about a book. Of most real ones nobody has written anything yet. */
function evaluationOf(book: Book): string | null {
  const found = findElsewhere(book);
  const insight = found && insightOf(found);
  return book.waiting ?? (insight ? JSON.stringify(insight) : null);
}

/** For a book that came in: where nothing would come of it, nobody is kept waiting. */
export function startEvaluation(service: Service, bookId: string, by?: Contributor): boolean {
  const book = getBook(service.db, bookId);
  return !!book && !!evaluationOf(book) && askForEvaluation(service, bookId, by);
}

/**
 * False when there is nothing to wait for: the book has its evaluation. It is the merit of `by`, who
 * asked for it or brought the book in.
 */
export function askForEvaluation(service: Service, bookId: string, by?: Contributor): boolean {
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
  const insight = evaluationOf(book);
  settleContribution(service, 'first_analysis', bookId, insight ? 'effective' : 'rejected');
  if (insight) updateBook(db, bookId, { insight, waiting: null, ai_status: 'done' });
  // All families share the book: that it didn't work is told to who asked, by their own phone.
  else updateBook(db, bookId, { ai_status: 'none', ai_error: null });
}

/** In an older data file, books that have a name may still count as not found. */
export function forgetFailures({ db }: Service): void {
  const failed = 'SELECT id FROM books WHERE ai_error IS NOT NULL AND title <> ?';
  const books = db.all<{ id: string }>(failed, PENDING_TITLE);
  db.transaction(() => books.forEach(({ id }) => updateBook(db, id, { ai_error: null })));
}

/** Where the evaluation of a book stands. */
export function statusOf(book: Book): 'ready' | 'analyzing' | 'unknown' {
  if (book.ai_status === 'done') return 'ready';
  const isJudged = Boolean(book.ai_error) || (book.audience ?? 'kids') !== 'kids';
  return book.ai_status === 'pending' || isJudged ? 'analyzing' : 'unknown';
}

/** The same for who will wait for the book: one that nobody evaluates is all that it will be. */
export const progressOf = (book: Book) => (statusOf(book) === 'unknown' ? 'ready' : statusOf(book));

export const EVALUATION_ENDINGS: Endings = { evaluation: endEvaluation };
