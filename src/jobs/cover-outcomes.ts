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

/** The barcode that the photo is to name, when it is not there to correct another find. */
const codeToName = ({ proposeOnly, notThis, isbn }: CoverTask) =>
  proposeOnly && !notThis ? isbn : null;

/** Where the user goes on by hand. */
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

/** A cover that the catalogue seems to know waits in the inbox as its first candidate. */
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
  // The book takes the place of the one that was only a barcode.
  const replaces = placeholderId ? { placeholderId } : {};
  return { kind: 'shelf', bookId: book.id, ...known, ...found, ...replaces };
}

/**
 * Nobody was looking: a find waits in the inbox, and the user hears of it. Whoever has another book before
 * the camera would take a failure for that one's: it is `silent`, and only the inbox tells it.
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
