import { normWork } from '@/lib/same-work';

import { type Model } from '../../core/model';
import { type Service } from '../../core/service';
import { type Book, getBook, PENDING_TITLE, updateBook } from '../catalogue';
import { settleContribution } from '../ledger';
import { askedSoon, saidOfWork } from '../outside/outside-books';
import {
  AT_HOME,
  countQuestion,
  endWaiting,
  mayAsk,
  spentFamilies,
  stopAsking,
  takeQuestionBack,
  USED,
} from './asked-for';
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

const LOOK_MS = 10_000;
const AGAIN_MS = 5_000;
const LATEST_MS = 5 * 60_000;
/** Whoever waits hears so soon that nobody answers, and so late that others come first. */
const AWAY_MS = 60_000;
const LONGEST_MS = 9 * 60_000;
/** Two answers that can't be used leave a book until somebody asks. */
const TRIES = 2;

/** Of a family whose last account is closed, nothing goes out any more. */
const isThere = (family: string) => `EXISTS (SELECT 1 FROM members WHERE family_id = ${family})`;

type Next = { book: Book; payer: string; isAsked: boolean; isAwaited: boolean };

/** What somebody has asked for, then all that is at home or wished for, the newest first. */
function nextBook(service: Service, except: string | null): Next | null {
  const { db } = service;
  const asked = `SELECT books.*, e.asked_at, e.payer
    FROM evaluations e CROSS JOIN books ON books.id = e.book_id
    WHERE e.is_asked = 1 AND books.id IS NOT ? AND merged_into IS NULL AND ai_status <> 'done'
      AND ${isThere('e.payer')}
    ORDER BY e.asked_at IS NULL, ${USED}, e.asked_at LIMIT 1`;
  const others = `SELECT books.*, r.family_id AS payer
    FROM books INDEXED BY books_unevaluated CROSS JOIN rows r ON r.book_id = books.id AND ${AT_HOME}
    WHERE ${UNEVALUATED} AND books.id IS NOT ?
      AND r.family_id NOT IN (SELECT value FROM json_each(?)) AND ${isThere('r.family_id')}
      AND (isbn IS NULL OR isbn NOT IN (${askedSoon(service)}))
      AND NOT EXISTS (SELECT 1 FROM evaluations e
        WHERE e.book_id = books.id AND e.title = books.title AND e.failed >= ${TRIES})
    ORDER BY books.rowid DESC LIMIT 1`;
  type Found = Book & { payer: string; asked_at?: number | null };
  const first = db.get<Found>(asked, except);
  const found = first ?? db.get<Found>(others, except, spentFamilies(service));
  if (!found) return null;
  const { payer, asked_at: since, ...book } = found;
  return { book, payer, isAsked: Boolean(first), isAwaited: Boolean(since) };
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
    `INSERT INTO evaluations VALUES (?, ?, 0, NULL, NULL, 1)
     ON CONFLICT DO UPDATE SET title = excluded.title, failed = IIF(title = excluded.title, failed, 0) + 1
     RETURNING failed`,
    id,
    title,
  )!;
  if (failed < TRIES) return;
  settleContribution(service, 'first_analysis', id, 'rejected');
  stopAsking(service, id);
}

/** Evaluates one book; false when the model is away. */
async function evaluate(service: Service, model: Model, next: Next): Promise<boolean> {
  const { db } = service;
  const { book, payer, isAsked, isAwaited } = next;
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
  if (isAsked && !mayAsk(service, payer)) {
    stopAsking(service, book.id);
    return true;
  }
  countQuestion(service, payer);
  const question = evaluationQuestion(service, book);
  const answer = await model.ask(question, isAwaited ? 'asked' : 'nobody').catch(() => undefined);
  if (answer === undefined) {
    takeQuestionBack(service, payer);
    return false;
  }
  const judgement = readAnswer(answer, saidOfWork(service, book.isbn));
  db.transaction(() => {
    const now = getBook(db, book.id);
    // Meanwhile it may have got another name, and is asked for again.
    if (!now || !isOneTitle(book.title, now.title)) return;
    // Its pages, which somebody has photographed, say more.
    if (evaluationIn(now)?.evidence_level === 'pages') stopAsking(service, now.id);
    else if (judgement) keep(service, now, judgement);
    else fail(service, now);
  });
  return true;
}

class Pace {
  isBusy = false;
  /** By the service's clock. */
  next = 0;
  failures = 0;
  /** Nobody answered about it, which may be its own fault. */
  suspect: Book | null = null;
}
const paces = new WeakMap<Service, Pace>();
function paceOf(service: Service): Pace {
  const pace = paces.get(service) ?? new Pace();
  paces.set(service, pace);
  return pace;
}

/** Somebody waits, and hears sooner that the model is back. */
export const evaluateSoon = (service: Service): void =>
  void Object.assign(paceOf(service), { next: 0, failures: 0 });

async function evaluateAll(service: Service, model: Model, pace: Pace): Promise<void> {
  for (let last = ''; ;) {
    const { suspect } = pace;
    const next = nextBook(service, suspect && suspect.id) ?? (suspect && nextBook(service, null));
    if (!next) return;
    // Whatever brings a book back at once doesn't do so for ever.
    if (next.book.id === last) fail(service, next.book);
    last = next.book.id;
    const isAnswered = await evaluate(service, model, next).catch((error) => {
      // Else it would stand in the way of all others.
      console.error(error);
      fail(service, next.book);
      return true;
    });
    if (!isAnswered) {
      pace.suspect = suspect ? null : next.book;
      pace.failures += 1;
      pace.next = service.now() + Math.min(AGAIN_MS * 2 ** pace.failures, LATEST_MS);
      return;
    }
    // Others are answered.
    if (suspect && suspect.id !== next.book.id) fail(service, suspect);
    pace.suspect = null;
    pace.failures = 0;
  }
}

/** Called every moment: goes on with what there is to do, one book after another. */
export async function evaluateBooks(service: Service): Promise<void> {
  const { model, now } = service;
  const pace = paceOf(service);
  endWaiting(service, model && pace.failures === 0 ? LONGEST_MS : AWAY_MS);
  if (!model || pace.isBusy || now() < pace.next) return;
  pace.isBusy = true;
  pace.next = now() + LOOK_MS;
  await evaluateAll(service, model, pace).catch(console.error);
  pace.isBusy = false;
}
