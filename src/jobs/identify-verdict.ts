import { bookPreview } from '@/api/books';
import { isDefinitiveMiss, isRefusal } from '@/api/errors';
import { fetchLookupProposal } from '@/api/scanning';
import { isUnidentified } from '@/lib/book-title';
import { scopeGuard } from '@/lib/scope';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { isOnShelf } from '@/store/shelf';

import { isAiError } from './ai-errors';
import { backfillCheckin } from './checkin-backfill';
import { type IdentifyOutcome } from './identify-outcomes';
import { isReadable } from './readable-insight';
import { type CheckinIntent, type NewScanDraft } from './scan-drafts';

/** So long the service may look for a title before it is asked for a proposal. */
const LOOKUP_MS = 6 * 60_000;
const INSIGHT_MS = 30 * 60_000;

/** A scanned book that the service still works on. */
export interface IdentifyWatchEntry extends CheckinIntent {
  bookId: string;
  /** What it lacks: its title, or its evaluation. */
  kind: 'title' | 'insight';
  isbn: string | null;
  title: string | null;
  at: number;
  /** When the evaluation was first seen to be done. */
  doneAt?: number;
}

/** What a look at a watched book has led to. */
export interface Verdict {
  /** How it is watched from now on, if it still is. */
  next: IdentifyWatchEntry | null;
  outcome?: Omit<IdentifyOutcome, 'bookId'>;
  /** What the user is asked. */
  draft?: NewScanDraft;
}

const isOlder = ({ at }: IdentifyWatchEntry, ms: number) => Date.now() - at > ms;

/** Without the service nothing has failed or taken too long: `hasHeard` tells whether it answered. */
export async function judgeWatched(
  entry: IdentifyWatchEntry,
  hasHeard: () => boolean,
): Promise<Verdict> {
  const guard = scopeGuard();
  const book = await guard(latestBook(entry.bookId));
  if (!book) return { next: hasHeard() ? null : entry };
  if (entry.kind === 'insight') return judgeInsight(entry, book, hasHeard);
  if (!isUnidentified(book)) {
    await guard(backfillCheckin(entry, book.id));
    const { bookId, isbn } = entry;
    const { title } = book;
    return {
      next: { bookId, kind: 'insight', isbn, title, at: Date.now() },
      outcome: { kind: 'found', title },
    };
  }
  // A book scanned offline waits for the next sync: nobody has looked for it yet.
  if (book.pending) return { next: entry };
  const isLookedFor = book.ai_status === 'pending' && !isOlder(entry, LOOKUP_MS);
  return isLookedFor ? { next: entry } : askForProposal(entry, book);
}

/** A sync brings only books of the family; any other is asked for by itself. */
async function latestBook(bookId: string): Promise<Book | null> {
  const guard = scopeGuard();
  const book = await getBook(bookId).catch(() => null);
  if (!book || (await isOnShelf(bookId).catch(() => true))) return book;
  const preview = await guard(bookPreview(bookId).catch(() => null));
  const saved = preview && (await saveSharedBook(preview.book).then(getBook, () => null));
  return saved ?? book;
}

function judgeInsight(entry: IdentifyWatchEntry, book: Book, hasHeard: () => boolean): Verdict {
  const title = entry.title ?? book.title;
  const end = (kind: IdentifyOutcome['kind']) => ({ next: null, outcome: { kind, title } });
  if (book.ai_status === 'done') {
    const { doneAt = Date.now() } = entry;
    if (isReadable(book.insight, doneAt)) return end('analyzed');
    return { next: entry.doneAt ? entry : { ...entry, doneAt } };
  }
  if (book.ai_status !== 'pending') {
    if (book.ai_error) return end('analysisFailed');
    if (book.audience === 'restricted' || book.audience === 'adult') return end(book.audience);
  }
  return isOlder(entry, INSIGHT_MS) && hasHeard() ? end('gaveUp') : { next: entry };
}

/** The service has found no title by itself: it may have one to confirm. */
async function askForProposal(entry: IdentifyWatchEntry, book: Book): Promise<Verdict> {
  const { bookId, isbn, intent, childId = null, scanAt = entry.at } = entry;
  const answer = await fetchLookupProposal(bookId).catch((error) => {
    const isAnswer = isDefinitiveMiss(error) || (isRefusal(error) && isOlder(entry, LOOKUP_MS));
    return isAnswer ? { proposal: null } : null;
  });
  if (!answer) return { next: entry };
  if (answer.proposal) {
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
      ...(intent && { intent, childId, scanAt }),
    };
    return { next: null, draft };
  }
  const hasFailed = book.ai_status !== 'pending' && isAiError(book.ai_error, 'failed');
  return { next: null, outcome: { kind: hasFailed ? 'failed' : 'miss', title: '' } };
}
