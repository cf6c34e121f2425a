import { userStrings } from '@/api/languages';
import { type CoverJobResult, type CoverMatch } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBook } from '@/store/catalogue';

import { type CoverJobOutcome, type CoverTask } from './cover-task';
import { nameSearchRoute } from './name-scanned-book';
import { rememberNamingPhoto } from './naming-photos';
import { deliverReceipt, pushOutsideApp } from './receipts';
import { type CheckinIntent } from './owed-readings';
import { addScanDraft, type NewScanDraft } from './scan-drafts';

/**
 * The barcode whose book the photo is to find. Null when the photo corrects a wrong find, or was
 * not taken to look a book up.
 */
const codeToName = ({ proposeOnly, notThis, isbn }: CoverTask) =>
  proposeOnly && !notThis ? isbn : null;

/** The page where the user can go on when the photo has led to nothing. */
function routeOf(task: CoverTask): string {
  if (task.placeholderId) return `/book/${task.placeholderId}`;
  const scanIsbn = codeToName(task);
  if (scanIsbn) return nameSearchRoute({ scanIsbn });
  return task.proposeOnly ? '/scan?mode=read&shoot=cover' : '/scan';
}

export const checkinOf = ({ intent, childId = null, scanAt }: CheckinIntent): CheckinIntent =>
  intent === 'checkin' ? { intent, childId, scanAt } : {};

function lookupDraft(task: CoverTask, result: CoverJobResult): NewScanDraft | null {
  const { title, author, publisher, isbn } = result.identified ?? {};
  if (!title) return null;
  const { jobId, photoUri, notThis } = task;
  const draft = {
    kind: 'lookup' as const,
    bookId: jobId,
    title,
    author: author || null,
    publisher: publisher || null,
    coverUrl: null,
    photoUri,
    sharedBookId: result.book_id ?? null,
  };
  if (!notThis) return { ...draft, isbn: isbn || task.isbn, scanIsbn: task.isbn };
  const checkin = notThis.mode === 'checkin' ? checkinOf(task) : {};
  return { ...draft, isbn: notThis.isbn, scanIsbn: null, notThis, ...checkin };
}

/** The question whether a cover shows the catalogue's first match; null if there is no match. */
export function matchedDraft(
  task: Omit<CoverTask, 'at'>,
  { candidates: [found], extracted }: CoverMatch,
): NewScanDraft | null {
  if (!found) return null;
  const { id, photoUri, isbn, placeholderId, notThis } = task;
  const about = {
    title: found.title,
    author: found.author ?? null,
    publisher: found.publisher ?? null,
    coverUrl: found.cover_url ?? null,
    photoUri,
    ...checkinOf(task),
  };
  if (task.proposeOnly) {
    return {
      kind: 'lookup',
      viaMatch: true,
      bookId: id,
      ...about,
      extracted: extracted?.title ?? null,
      scanIsbn: notThis ? null : isbn,
      isbn: notThis?.isbn ?? isbn,
      sharedBookId: found.book_id,
      ...(notThis && { notThis }),
    };
  }
  return {
    kind: 'shelf',
    bookId: found.book_id,
    ...about,
    isbn: found.isbn ?? null,
    placeholderId: placeholderId ?? undefined,
    ...(found.claims_volume && { claimsVolume: true, setTitle: found.set_title ?? null }),
  };
}

/** What the user is asked about; null when the photo has led to nothing. */
function draftOf(task: CoverTask, result: CoverJobResult): NewScanDraft | null {
  if (task.proposeOnly) return lookupDraft(task, result);
  const { jobId, photoUri, placeholderId } = task;
  const found = { photoUri, jobId, ...checkinOf(task) };
  const { proposal, book_id: bookId, book } = result;
  if (proposal && bookId) {
    const { title, author = null, publisher = null } = proposal;
    const read = { title, author, publisher, coverUrl: null, isbn: task.isbn };
    return { kind: 'name', bookId, ...read, ...found, isToShelve: !placeholderId };
  }
  if (!book) return null;
  const { title = null, author = null, publisher = null, cover_url: coverUrl = null } = book;
  const known = { title, author, publisher, coverUrl, isbn: book.isbn ?? null };
  // If the photo was taken for a placeholder, the found book takes its place.
  const replaces = placeholderId ? { placeholderId } : {};
  return { kind: 'shelf', bookId: book.id, ...known, ...found, ...replaces };
}

/**
 * Called when no scan screen has dealt with a cover's outcome: a find becomes a question in the
 * inbox, a failure a notice. With `silent` the failure only goes to the inbox: while the camera is
 * open, the notice would seem to be about the book in hand.
 */
export async function settleInBackground(
  task: CoverTask,
  outcome: CoverJobOutcome,
  silent: boolean,
): Promise<void> {
  const guard = scopeGuard();
  const { capsule: t } = await guard(userStrings());
  const scanIsbn = codeToName(task);
  if (scanIsbn) rememberNamingPhoto(scanIsbn, { jobId: task.jobId, uri: task.photoUri });

  const draft = outcome.kind === 'done' ? draftOf(task, outcome.result) : null;
  if (!draft) {
    await deliverReceipt({
      title: t.coverJobFailed,
      detail: (outcome.kind === 'failed' && outcome.error) || t.coverJobFailedDetail,
      tone: 'error',
      route: routeOf(task),
      group: 'cover-failed',
      mergeLabel: t.coverJobFailedMany,
      silent,
    });
    return;
  }
  if (draft.kind === 'shelf' && outcome.kind === 'done') {
    await guard(saveSharedBook(outcome.result.book!).catch(() => undefined));
  }
  await guard(addScanDraft(draft));
  await pushOutsideApp({ title: t.coverJobDone(draft.title ?? ''), detail: t.coverJobDoneDetail });
}
