import { setImmediate as nextTurn } from 'node:timers/promises';

import { normWork } from '@/lib/same-work';

import { askModel, limitsFor, MAY_ASK } from '../../core/ask-model';
import { startLater } from '../../core/later';
import { type Question, SMALL_QUESTION } from '../../core/model';
import { type Service } from '../../core/service';
import { type Book, getBook, PENDING_TITLE, updateBook } from '../catalogue';
import { settleContribution } from '../ledger';
import { askedSoon, saidOfWork } from '../outside/outside-books';
import { AT_HOME, endWaiting, stopAsking } from './asked-for';
import { evaluationQuestion } from './question';
import { type Judgement, readAnswer } from './read-answer';
import { evaluatedElsewhere, evaluationIn, keepWarnings } from './take-over';

/** Real books that have their name, and no evaluation under it. */
const UNEVALUATED = `merged_into IS NULL AND title <> '${PENDING_TITLE}'
  AND meta_source IS NOT 'catalog' AND meta_source IS NOT 'volume_pending'
  AND substr(isbn, 1, 5) IS NOT '97999'
  AND (COALESCE(insight, waiting) IS NULL OR COALESCE(insight, waiting) ->> 'about' <> title)`;

export const UNEVALUATED_SCHEMA = `
CREATE INDEX IF NOT EXISTS books_unevaluated ON books (merged_into) WHERE ${UNEVALUATED};
`;

const LOOK_MS = 5_000;
/** Some answer only so much within a minute. Whoever has waited as long then hears that nobody answers. */
const REST_MS = 60_000;
/** Whoever waits hears so late that others come first. */
const LONGEST_MS = 9 * 60_000;
/** Two answers that can't be used leave a book for a day, unless somebody asks. */
const TRIES = 2;
const DAY_MS = 86_400_000;

type Next = { book: Book; payer: string; who: 'asked' | 'nobody' };

/**
 * What somebody waits for, then what they no longer do, then all that is at home or wished for, the newest first.
 * Who has asked the model for less today comes before others.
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
        WHERE e.book_id = books.id AND e.title = books.title AND e.failed >= ${TRIES})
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

/** A book for adults keeps its evaluation back until somebody wants it anyway. */
function keep(service: Service, book: Book, { audience, insight }: Judgement): void {
  const { db } = service;
  const about = { ...keepWarnings(insight, evaluationIn(book)), about: book.title };
  const text = JSON.stringify(about);
  const change =
    audience === 'adult'
      ? { insight: null, waiting: text, ai_status: 'none' }
      : { insight: text, waiting: null, ai_status: 'done' };
  updateBook(db, book.id, { ...change, audience, ai_error: null });
  const reason = audience === 'adult' ? 'adult' : null;
  const isMerit = !reason && insight.evidence_level !== 'none';
  const outcome = isMerit ? 'effective' : 'rejected';
  settleContribution(service, 'first_analysis', book.id, outcome, reason);
  db.run('DELETE FROM evaluations WHERE book_id = ?', book.id);
}

function fail(service: Service, { id, title }: Book): void {
  const { failed } = service.db.get<{ failed: number }>(
    `INSERT INTO evaluations (book_id, title, is_asked, payer, asked_at, failed)
       VALUES (?, ?, 0, NULL, NULL, 1)
     ON CONFLICT DO UPDATE SET title = excluded.title, failed = IIF(title = excluded.title, failed, 0) + 1
     RETURNING failed`,
    id,
    title,
  )!;
  if (failed < TRIES) return;
  settleContribution(service, 'first_analysis', id, 'rejected');
  stopAsking(service, id);
  startLater(service, 'failed-evaluation', id, DAY_MS);
}

/** Evaluates one book; false where the model needs a rest. */
async function evaluate(service: Service, { book, payer, who }: Next): Promise<boolean> {
  const { db } = service;
  const before = evaluationIn(book);
  const isKept = before?.evidence_level === 'pages' || isOneTitle(before?.about ?? '', book.title);
  if (before?.about && isKept) {
    const text = JSON.stringify({ ...before, about: book.title });
    updateBook(db, book.id, book.insight ? { insight: text } : { waiting: text });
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
  // Only a model that answers others tells that it is the book's own fault.
  if (!judgement && !(await ask(SMALL_QUESTION))) {
    endWaiting(service, REST_MS);
    return false;
  }
  db.transaction(() => {
    const now = getBook(db, book.id);
    // Meanwhile it may have got another name, and is asked for again.
    if (!now || !isOneTitle(book.title, now.title)) return;
    // Its pages, which somebody has photographed, say more.
    if (evaluationIn(now)?.evidence_level === 'pages') stopAsking(service, now.id);
    else if (judgement) keep(service, now, judgement);
    else fail(service, now);
  });
  // After an error, too: a provider's limit by the minute lets the small question through.
  return answer !== undefined;
}

/** Goes on until nothing is left to do, and tells how long it may rest. */
async function evaluateAll(service: Service): Promise<number> {
  for (let next = nextBook(service); next; next = nextBook(service)) {
    const { book } = next;
    const isDone = await evaluate(service, next).catch((error) => {
      // Else it would stand in the way of all others.
      console.error(error);
      fail(service, book);
      return true;
    });
    if (!isDone) return REST_MS;
    // A thousand that are known already would keep everybody waiting.
    await nextTurn();
  }
  return LOOK_MS;
}

/** By the service's clock, and without an end while it works. */
const restingUntil = new WeakMap<Service, number>();

/** Called every moment: goes on with what there is to do, one book after another. */
export async function evaluateBooks(service: Service): Promise<void> {
  const { model, now } = service;
  endWaiting(service, model ? LONGEST_MS : 0);
  const left = (restingUntil.get(service) ?? 0) - now();
  // A clock that was set back would make it hours.
  if (!model || left === Infinity || (left > 0 && left <= REST_MS)) return;
  restingUntil.set(service, Infinity);
  const rest = await evaluateAll(service).catch((error) => (console.error(error), REST_MS));
  restingUntil.set(service, now() + rest);
}
