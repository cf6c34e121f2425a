import { PENDING_TITLE } from '@/lib/book-title';
import { notForKids } from '@/lib/text-form';

import { insightOf } from '../../catalogue/books';
import { mayAsk, refuseToAsk } from '../../core/ask-model';
import { type Endings, isUnderWay, startLater } from '../../core/later';
import { type Service } from '../../core/service';
import { type Book, getBook, isInvented, isNameless, updateBook } from '../catalogue';
import { mayBeInvented } from '../offered';
import { contribute, type Contributor, settleContribution } from '../ledger';
import { findUnlistedEntry } from '../find-unlisted-entry';
import { countAwaited, isAwaited, noteAsked, noteScanned, payerOf } from './asked-for';

const EVALUATION_MS = 25_000;
/**
 * While a family waits for so many evaluations, it doesn't wait for that of the next book that it scans,
 * which comes later. In a shop, each book is wanted at once.
 */
const MOST_AWAITED = { home: 1, shop: 20 };

/** The evaluation that a book has, that was kept back, or that is known of an invented one. */
function evaluationOf(book: Book): string | null {
  const found = findUnlistedEntry(book);
  const insight = found && insightOf(found);
  return book.waiting ?? book.insight ?? (insight ? JSON.stringify(insight) : null);
}

/** Whether a model evaluates this book: the service has one, and the book is real. */
const isForModel = ({ model }: Service, book: Book): boolean =>
  model !== null && !isInvented(book) && !findUnlistedEntry(book);

/**
 * Starts the evaluation of a book that was added. False when there is nothing to wait for at the
 * moment; a real book may still be evaluated later.
 */
export function startEvaluation(
  service: Service,
  bookId: string,
  by?: Contributor,
  hasWaited = Boolean(by),
): boolean {
  const book = getBook(service.db, bookId);
  // Nobody waits for a book for adults unless they ask about it.
  if (!book || isNameless(book) || notForKids(book.audience)) return false;
  if (!evaluationOf(book)) {
    if (!isForModel(service, book)) return false;
    const owner = payerOf(service, book);
    const payer = by?.familyId ?? owner;
    if (by) contribute(service, by, 'first_analysis', { bookId, status: 'pending' });
    if (by) noteScanned(service, book, payer);
    const most = MOST_AWAITED[owner ? 'home' : 'shop'];
    if (!hasWaited || countAwaited(service, payer) >= most) return false;
    // Scanned books get only half of the day's questions. The rest is kept for people who ask.
    if (!mayAsk(service, payer, 'nobody')) return false;
  }
  return askForEvaluation(service, bookId, by);
}

/**
 * Asks for the evaluation of a book, which counts as a contribution of `by`, who asked for it or
 * brought the book in. False when there is nothing to wait for: the book has its evaluation, or the
 * service can't make one.
 */
export function askForEvaluation(service: Service, bookId: string, by?: Contributor): boolean {
  const { db } = service;
  const book = getBook(db, bookId);
  if (!book || isNameless(book) || book.ai_status === 'done') return false;
  if (isUnderWay(service, 'evaluation', bookId)) return true;
  const isKnown = evaluationOf(book) !== null;
  if (!isKnown && !service.model && !mayBeInvented(service, book)) return false;
  if (isForModel(service, book) && !isKnown) {
    if (isAwaited(service, bookId)) return true;
    const mayWait = !by || mayAsk(service, by.familyId, 'asked');
    if (!mayWait) throw refuseToAsk(service, { action: 'analyze' });
    noteAsked(service, book, by?.familyId ?? payerOf(service, book));
  } else {
    // With a model, a real book only gets here if its evaluation was kept back. It is shown at once.
    startLater(service, 'evaluation', bookId, isForModel(service, book) ? 0 : EVALUATION_MS);
    updateBook(db, bookId, { ai_status: 'pending', ai_error: null, proposal: null });
  }
  if (by) contribute(service, by, 'first_analysis', { bookId, status: 'pending' });
  return true;
}

function endEvaluation(service: Service, bookId: string): void {
  const { db } = service;
  const book = getBook(db, bookId);
  if (!book) return;
  const insight = evaluationOf(book);
  settleContribution(service, 'first_analysis', bookId, insight ? 'effective' : 'rejected');
  if (insight) updateBook(db, bookId, { insight, waiting: null, ai_status: 'done' });
  // No error is stored: every family with this book would see it. The phone of the person who asked
  // says by itself that there is no evaluation yet.
  else updateBook(db, bookId, { ai_status: 'none', ai_error: null });
}

/** In an older data file, books with a name may still have the error that no name was found. */
export function forgetFailures({ db }: Service): void {
  const failed = 'SELECT id FROM books WHERE ai_error IS NOT NULL AND title <> ?';
  const books = db.all<{ id: string }>(failed, PENDING_TITLE);
  db.transaction(() => books.forEach(({ id }) => updateBook(db, id, { ai_error: null })));
}

/** In an older data file, the volumes of a box for adults may still count as children's books. */
export function judgeVolumes({ db }: Service): void {
  const boxes = db.all<Pick<Book, 'id' | 'audience'>>(
    `SELECT DISTINCT box.id, box.audience FROM books volume JOIN books box ON box.id = volume.parent_id
     WHERE COALESCE(volume.audience, 'kids') = 'kids' AND box.audience IN ('adult', 'restricted')`,
  );
  db.transaction(() => boxes.forEach(({ id, audience }) => updateBook(db, id, { audience })));
}

/**
 * How far the evaluation of a book is. "analyzing" also stands for a book whose evaluation has
 * failed, and for one that gets none because it isn't for children. A phone that waits for the
 * evaluation then looks at the book, and tells its user why there is none. After "unknown", it would
 * stop waiting without a word.
 */
export function statusOf(book: Book): 'ready' | 'analyzing' | 'unknown' {
  if (book.ai_status === 'done') return 'ready';
  const isJudged = Boolean(book.ai_error) || (book.audience ?? 'kids') !== 'kids';
  return book.ai_status === 'pending' || isJudged ? 'analyzing' : 'unknown';
}

/**
 * The status for somebody who waits for the book: "unknown" becomes "ready", since there is nothing
 * to wait for.
 */
export const progressOf = (book: Book) => (statusOf(book) === 'unknown' ? 'ready' : statusOf(book));

export const EVALUATION_ENDINGS: Endings = {
  evaluation: endEvaluation,
  // The model gets another try, also for a book that isn't at home but was asked for.
  'failed-evaluation': ({ db }, bookId) =>
    void db.run('UPDATE evaluations SET is_asked = 1 WHERE book_id = ?', bookId),
};
