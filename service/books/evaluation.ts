/*
 * Runs an evaluation as a delayed job. `startEvaluation` marks the book as pending and starts the
 * job, `endEvaluation` stores the result and settles the contribution, and `statusOf` reads the
 * outcome from the columns that both of them write.
 */
import { insightOf } from '../catalogue/books';
import { type Endings, isUnderWay, startLater } from '../core/later';
import { type Service } from '../core/service';
import { type Book, getBook, isNameless, updateBook } from './catalogue';
import { findElsewhere, NOT_FOUND } from './find-elsewhere';
import { contribute, type Contributor, settleContribution } from './ledger';

const EVALUATION_MS = 25_000;

/**
 * False when there is nothing to wait for: the book has its evaluation. It is the merit of `by`, who
 * brought the book in.
 */
export function startEvaluation(service: Service, bookId: string, by?: Contributor): boolean {
  const book = getBook(service.db, bookId);
  if (!book || isNameless(book) || book.ai_status === 'done') return false;
  // A second request joins the running job, so the wait doesn't start again and no second
  // contribution is noted.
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
  // An evaluation that was kept back comes before one found elsewhere.
  const insight = book.waiting ?? (found ? JSON.stringify(insightOf(found)) : null);
  settleContribution(service, 'first_analysis', bookId, insight ? 'effective' : 'rejected');
  if (insight) updateBook(db, bookId, { insight, waiting: null, ai_status: 'done' });
  else {
    // A book for adults needs no error: its audience alone makes `statusOf` answer 'analyzing'.
    const ai_error = book.audience === 'adult' ? null : NOT_FOUND;
    updateBook(db, bookId, { ai_status: 'none', ai_error });
  }
}

/** Where the evaluation of a book stands. */
export function statusOf(book: Book): 'ready' | 'analyzing' | 'unknown' {
  if (book.ai_status === 'done') return 'ready';
  // A missing audience counts as 'kids', so a book with no error and no wait is 'unknown'.
  const isJudged = Boolean(book.ai_error) || (book.audience ?? 'kids') !== 'kids';
  return book.ai_status === 'pending' || isJudged ? 'analyzing' : 'unknown';
}

export const EVALUATION_ENDINGS: Endings = { evaluation: endEvaluation };
