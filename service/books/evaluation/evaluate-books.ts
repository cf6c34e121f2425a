import { setImmediate as nextTurn } from 'node:timers/promises';

import { PENDING_TITLE } from '@/lib/book-title';
import { INVENTED } from '@/lib/isbn';
import { normWork } from '@/lib/same-work';
import { notForKids } from '@/lib/text-form';

import { askModel, limitsFor, MAY_ASK } from '../../core/ask-model';
import { startLater } from '../../core/later';
import { type Question, SMALL_QUESTION } from '../../core/model';
import { type Service } from '../../core/service';
import { type Book, fromBox, getBook, updateBook } from '../catalogue';
import { settleContribution } from '../ledger';
import { askedSoon, realBook, saidOfWork } from '../outside/outside-books';
import { AT_HOME, endWaiting, isAwaited, stopAsking } from './asked-for';
import { askForSeries, findOlderSeries } from './older-series';
import { evaluationQuestion, whoIsToldWhat } from './question';
import { type Judgement, readAnswer } from './read-answer';
import { seriesOf } from './series';
import { evaluatedElsewhere, evaluationIn, keepWarnings } from './take-over';

/**
 * Books that have their name, but no evaluation, or only one that was made under another name. The
 * catalogue's invented books are left out.
 */
const UNEVALUATED = `merged_into IS NULL AND title <> '${PENDING_TITLE}'
  AND meta_source IS NOT 'catalog' AND meta_source IS NOT 'volume_pending'
  AND substr(isbn, 1, 5) IS NOT '${INVENTED}'
  AND (COALESCE(insight, waiting) IS NULL OR COALESCE(insight, waiting) ->> 'about' <> title)`;

export const UNEVALUATED_SCHEMA = `
-- An earlier version took a picture book for the adults' novel with its title. Such verdicts are looked at
-- again, which costs no question where they hold. Until then the books stay with the adults. That version had
-- no table "books_without_series", so this happens once.
UPDATE books SET waiting = NULL WHERE waiting ->> 'copied' = 1
  AND NOT EXISTS (SELECT 1 FROM sqlite_schema WHERE name = 'books_without_series');
CREATE INDEX IF NOT EXISTS books_unevaluated ON books (merged_into) WHERE ${UNEVALUATED};
`;

const LOOK_MS = 5_000;
/**
 * How long the model rests after a failure: some models answer only so many questions in a minute.
 * If the model can't answer even a small question, the app also stops showing a wait for books that
 * were asked for at least this long ago. Their evaluation comes later.
 */
const REST_MS = 60_000;
/** Nobody waits longer than this, even if the model is only busy with other books. */
const LONGEST_MS = 9 * 60_000;
/**
 * After this many answers that can't be used, a book is left alone for a day, and after each further
 * one for twice as long as before, unless somebody asks for it or more is known of it.
 */
const TRIES = 2;
const DAY_MS = 86_400_000;

type Next = { book: Book; payer: string; who: 'asked' | 'nobody' };

/**
 * The book to evaluate next: one that somebody waits for, then one that was asked for but is no
 * longer waited for, then any that is at home or wished for, the newest first. Each time, families
 * that have asked the model less today come before others.
 */
function nextBook(service: Service): Next | null {
  const asked = (which: string) => `WITH f AS MATERIALIZED (${MAY_ASK})
    SELECT books.*, f.id AS payer
    FROM evaluations e CROSS JOIN books ON books.id = e.book_id CROSS JOIN f ON f.id = e.payer
    WHERE e.is_asked = 1 AND ${which} AND merged_into IS NULL AND ai_status <> 'done'
    ORDER BY e.failed, f.own, e.asked_at LIMIT 1`;
  const others = `WITH f AS MATERIALIZED (${MAY_ASK}) SELECT books.*, f.id AS payer
    FROM books INDEXED BY books_unevaluated CROSS JOIN rows r ON r.book_id = books.id AND ${AT_HOME}
    CROSS JOIN f ON f.id = r.family_id
    WHERE ${UNEVALUATED} AND (isbn IS NULL OR isbn NOT IN (${askedSoon(service)}))
      AND NOT EXISTS (SELECT 1 FROM evaluations e
        JOIN later l ON l.kind = 'failed-evaluation' AND l.about = e.book_id
        WHERE e.book_id = books.id AND e.title = ${whoIsToldWhat(service)} AND e.failed >= ${TRIES})
    ORDER BY f.own, books.rowid DESC LIMIT 1`;
  const find = (query: string, who: Next['who']): Next | null => {
    const found = service.db.get<Book & { payer: string }>(query, ...limitsFor(service, who));
    if (!found) return null;
    const { payer, ...book } = found;
    return { book, payer, who };
  };
  return (
    find(asked('asked_at IS NOT NULL'), 'asked') ??
    find(asked('asked_at IS NULL'), 'nobody') ??
    find(others, 'nobody')
  );
}

/** "The Gruffalo" and "The Gruffalo: a birthday edition" are one book. */
function isOneTitle(title: string, other: string): boolean {
  const main = (text: string) => normWork(text.split(/[:：(（[【—–]/)[0]);
  const [a, b] = [normWork(title), normWork(other)];
  return a === b || main(title) === b || main(other) === a;
}

/**
 * Stores an evaluation. That of a book for adults is kept back until somebody asks for it who has been
 * told that the book is for adults.
 */
function keep(service: Service, book: Book, judged: Judgement): void {
  const { db } = service;
  const { insight } = judged;
  // A model that doesn't know the book can't say whom it is for. Erotica is for adults all the same.
  const known = { audience: realBook(service, book.isbn)?.audience, ...fromBox(db, book) };
  const audience = known.audience ?? judged.audience;
  const isKeptBack =
    audience === 'adult' && !(notForKids(book.audience) && isAwaited(service, book.id));
  const about = { ...keepWarnings(insight, evaluationIn(book)), about: book.title };
  const text = JSON.stringify(about);
  const change = isKeptBack
    ? { insight: null, waiting: text, ai_status: 'none' }
    : { insight: text, waiting: null, ai_status: 'done' };
  const series = seriesOf(service, book, judged.series);
  updateBook(db, book.id, { ...change, ...series, audience, ai_error: null });
  const reason = audience === 'adult' ? 'adult' : null;
  const isMerit = !reason && insight.evidence_level !== 'none';
  const outcome = isMerit ? 'effective' : 'rejected';
  settleContribution(service, 'first_analysis', book.id, outcome, reason);
  db.run('DELETE FROM evaluations WHERE book_id = ?', book.id);
}

function fail(service: Service, { id }: Book): void {
  const { failed } = service.db.get<{ failed: number }>(
    `INSERT INTO evaluations (book_id, title, is_asked, payer, asked_at, failed)
       SELECT id, ${whoIsToldWhat(service)}, 0, NULL, NULL, 1 FROM books WHERE id = ?
     ON CONFLICT DO UPDATE SET title = excluded.title, failed = IIF(title = excluded.title, failed, 0) + 1
     RETURNING failed`,
    id,
  )!;
  if (failed < TRIES) return;
  settleContribution(service, 'first_analysis', id, 'rejected');
  stopAsking(service, id);
  startLater(service, 'failed-evaluation', id, DAY_MS * 2 ** (failed - TRIES));
}

/** Evaluates one book; false where the model needs a rest. */
async function evaluate(service: Service, { book, payer, who }: Next): Promise<boolean> {
  const { db } = service;
  const before = evaluationIn(book);
  const isSame = isOneTitle(before?.about ?? '', book.title);
  if (before?.about && (isSame || before.evidence_level === 'pages')) {
    const text = JSON.stringify({ ...before, about: book.title });
    updateBook(db, book.id, book.insight ? { insight: text } : { waiting: text });
    // The pages are the same ones, but their series was known by the former title.
    if (!isSame) askForSeries(service, book.id);
    stopAsking(service, book.id);
    return true;
  }
  const known = evaluatedElsewhere(service, book);
  if (known) {
    db.transaction(() => keep(service, book, known));
    return true;
  }
  const ask = (question: Question) =>
    askModel(service, payer, question, who).catch(() => undefined);
  const answer = await ask(evaluationQuestion(service, book));
  const judgement = readAnswer(answer ?? null, saidOfWork(service, book.isbn));
  // If the model answers a small question, the failure is due to this book. If not, the
  // model needs a rest.
  if (!judgement && !(await ask(SMALL_QUESTION))) {
    endWaiting(service, REST_MS);
    return false;
  }
  db.transaction(() => {
    const now = getBook(db, book.id);
    // The book may have got another name meanwhile. Then it is evaluated again under the new one.
    if (!now || !isOneTitle(book.title, now.title)) return;
    // Somebody has photographed pages of the book meanwhile, and those say more.
    if (evaluationIn(now)?.evidence_level === 'pages') stopAsking(service, now.id);
    else if (judgement) keep(service, now, judgement);
    else fail(service, now);
  });
  // After an error the model rests even if it has answered the small question: a provider's limit
  // per minute may let only that one through.
  return answer !== undefined;
}

/** Evaluates books until none is left, and returns how long to rest then. */
async function evaluateAll(service: Service): Promise<number> {
  for (let next = nextBook(service); next; next = nextBook(service)) {
    const { book } = next;
    const isDone = await evaluate(service, next).catch((error) => {
      // Counted as a failure. Otherwise the same book would come next again and again.
      console.error(error);
      fail(service, book);
      return true;
    });
    if (!isDone) return REST_MS;
    // Lets requests be answered in between. A thousand books whose evaluations are known already
    // would otherwise keep everybody waiting.
    await nextTurn();
  }
  return (await findOlderSeries(service)) ? LOOK_MS : REST_MS;
}

/** Until when the model rests, by the service's clock; `Infinity` while it works. */
const restingUntil = new WeakMap<Service, number>();

/** Called again and again. Evaluates books unless an earlier call still does or the model rests. */
export async function evaluateBooks(service: Service): Promise<void> {
  const { model, now } = service;
  endWaiting(service, model ? LONGEST_MS : 0);
  const left = (restingUntil.get(service) ?? 0) - now();
  // If the clock was set back, `left` may be hours. No rest is that long, so it is over.
  if (!model || left === Infinity || (left > 0 && left <= REST_MS)) return;
  restingUntil.set(service, Infinity);
  const rest = await evaluateAll(service).catch((error) => (console.error(error), REST_MS));
  restingUntil.set(service, now() + rest);
}
