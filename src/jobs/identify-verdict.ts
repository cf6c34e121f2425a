import { isDefinitiveMiss, isFinal } from '@/api/errors';
import { fetchLookupProposal, lookupLater } from '@/api/scanning';
import { isUnidentified } from '@/lib/book-title';
import { scopeGuard } from '@/lib/scope';
import { type Book } from '@/store/books';

import { isAiError } from './ai-errors';
import { type IdentifyOutcome } from './identify-outcomes';
import { latestBook } from './latest-book';
import { owedReadings } from './owed-readings';
import { isReadable } from './readable-insight';
import { listScanDrafts, type NewScanDraft } from './scan-drafts';

/** How long the service may search for a title before the phone asks it for a likely one. */
const LOOKUP_MS = 6 * 60_000;
const INSIGHT_MS = 30 * 60_000;
/** A name found within this time gets no notice: so soon after the scan the user sees it appear. */
const AT_ONCE_MS = 15_000;

/** A scanned book that the service still works on. */
export interface IdentifyWatchEntry {
  bookId: string;
  /** What it lacks: its title, or its evaluation. */
  kind: 'title' | 'insight';
  isbn: string | null;
  title: string | null;
  at: number;
  /** The phone still has to ask the service to search for the title. */
  isUnasked?: boolean;
  /** The user has asked for the evaluation, and is told if there is none. */
  isWanted?: boolean;
  /** When the evaluation was first seen to be done. */
  doneAt?: number;
}

/** What a check of a watched book has led to. */
export interface Verdict {
  /** The entry to watch the book with from now on; null when the watch ends. */
  next: IdentifyWatchEntry | null;
  outcome?: IdentifyOutcome;
  /** What the user is asked. */
  draft?: NewScanDraft;
}

/** The book has no evaluation, and the service isn't writing one: common, and no failure. */
const isLeftAsIs = ({ ai_status: status, ai_error: error, audience }: Book) =>
  status === 'none' && !error && (audience ?? 'kids') === 'kids';

/** The book was evaluated, but too little is known of it to say even for which ages it is. */
const isUnclear = ({ insight }: Book) => insight?.evidence_level === 'none';

const isOlder = ({ at }: IdentifyWatchEntry, ms: number) => Date.now() - at > ms;

/**
 * Decides how things stand with a watched book. `hasHeard` tells whether the last sync has
 * succeeded: while the service can't be reached, no evaluation counts as having taken too long.
 */
export async function judgeWatched(
  watched: IdentifyWatchEntry,
  hasHeard: () => boolean,
): Promise<Verdict> {
  const guard = scopeGuard();
  const book = await guard(latestBook(watched.bookId));
  if (!book) return { next: book === null ? null : watched };
  // The scanned book may have turned out to be a book that was known already. The known book is then
  // watched instead.
  const entry = book.id === watched.bookId ? watched : { ...watched, bookId: book.id };
  if (entry.kind === 'insight') return judgeInsight(entry, book, hasHeard);
  if (!isUnidentified(book)) {
    const { title } = book;
    // The inbox still asks which of several books was scanned: this title may be the wrong one.
    if (await guard(isInQuestion(book.id))) return { next: null };
    const { isbn } = entry;
    return {
      next: isLeftAsIs(book)
        ? null
        : { bookId: book.id, kind: 'insight', isbn, title, at: Date.now() },
      ...(isOlder(entry, AT_ONCE_MS) && { outcome: { kind: 'found', title, bookId: book.id } }),
    };
  }
  // The service searches for a book that was scanned offline only after the next sync.
  if (book.pending) return { next: entry };
  if (entry.isUnasked) return { next: await guard(askToLook(entry)) };
  const isLookedFor = book.ai_status === 'pending' && !isOlder(entry, LOOKUP_MS);
  return isLookedFor ? { next: entry } : askForProposal(entry, book);
}

const isInQuestion = async (bookId: string) =>
  (await listScanDrafts()).some((draft) => draft.kind === 'pick' && draft.bookId === bookId);

async function askToLook(entry: IdentifyWatchEntry): Promise<IdentifyWatchEntry> {
  try {
    await lookupLater(entry.bookId);
  } catch (error) {
    if (!isFinal(error)) return entry;
  }
  return { ...entry, isUnasked: false, at: Date.now() };
}

function judgeInsight(entry: IdentifyWatchEntry, book: Book, hasHeard: () => boolean): Verdict {
  // The book's present title counts: it may have been corrected since the watch began.
  const title = isUnidentified(book) && entry.title ? entry.title : book.title;
  const end = (kind: IdentifyOutcome['kind']) => ({
    next: null,
    outcome: { kind, title, bookId: book.id },
  });
  if (book.ai_status === 'done') {
    const { doneAt = Date.now() } = entry;
    if (isReadable(book.insight, doneAt)) return end(isUnclear(book) ? 'unclear' : 'analyzed');
    return { next: entry.doneAt ? entry : { ...entry, doneAt } };
  }
  if (book.ai_status !== 'pending') {
    if (book.ai_error) return end('analysisFailed');
    if (book.audience === 'restricted' || book.audience === 'adult') return end(book.audience);
  }
  if (isLeftAsIs(book)) return entry.isWanted ? end('later') : { next: null };
  return isOlder(entry, INSIGHT_MS) && hasHeard() ? end('gaveUp') : { next: entry };
}

/** The service has found no sure title, but may have a likely one for the user to confirm. */
async function askForProposal(entry: IdentifyWatchEntry, book: Book): Promise<Verdict> {
  const { bookId, isbn } = entry;
  const answer = await fetchLookupProposal(bookId).catch((error) => {
    const isAnswer = isDefinitiveMiss(error) || (isFinal(error) && isOlder(entry, LOOKUP_MS));
    return isAnswer ? { proposal: null } : null;
  });
  if (!answer) return { next: entry };
  if (answer.proposal) {
    const owed = (await owedReadings.list()).find((reading) => reading.bookId === bookId);
    const { title, author, publisher } = answer.proposal;
    const draft: NewScanDraft = {
      kind: 'name',
      source: 'ai-lookup',
      bookId,
      title,
      author,
      publisher,
      isbn,
      coverUrl: null,
      photoUri: null,
      ...(owed && { intent: 'checkin', childId: owed.childId, scanAt: owed.scanAt }),
    };
    return { next: null, draft };
  }
  const hasFailed = book.ai_status !== 'pending' && isAiError(book.ai_error, 'failed');
  const kind = hasFailed ? 'failed' : 'miss';
  return { next: null, outcome: { kind, title: '', bookId, isbn: isbn ?? book.isbn } };
}
