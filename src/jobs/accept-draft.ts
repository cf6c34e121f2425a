import { attachCoverJobPhoto } from '@/api/book-photos';
import { bookPreview, requestEnrich } from '@/api/books';
import { adoptBook, nameScannedAsEdition, nameScannedBook } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBook } from '@/store/catalogue';
import { isOnShelf } from '@/store/shelf';
import { bookIdNow, sync, syncFresh } from '@/sync';

import { watchAnalysis } from './analysis-watch';
import { unwatchIdentify, unwatchTitle } from './identify-watch';
import { latestBook } from './latest-book';
import { logOwedReadings, logPromised } from './log-owed-readings';
import { claimVolumeForPlaceholder, retirePlaceholderBook } from './placeholder-books';
import {
  findScanDraft,
  type LookupDraft,
  type NameDraft,
  removeScanDraft,
  type ScanDraft,
  type ShelfDraft,
} from './scan-drafts';
import { acceptResult, type DraftAcceptResult, settlePickDraft } from './settle-pick-draft';
import { shelveBook } from './shelve-book';

/** The user says yes. A failure leaves the draft where it is. */
export async function acceptScanDraft(draft: ScanDraft): Promise<DraftAcceptResult> {
  if (draft.kind === 'pick') return settlePickDraft(draft, draft.bookId);
  return draft.kind === 'lookup' ? acceptLookup(draft) : acceptIdentified(draft);
}

/** To read about a book it is only kept on this phone. */
async function acceptLookup(draft: LookupDraft): Promise<DraftAcceptResult> {
  const guard = scopeGuard();
  const { notThis, isbn, sharedBookId, viaMatch } = draft;
  if (viaMatch && sharedBookId && !isbn && !notThis) {
    const { book, status } = await guard(bookPreview(sharedBookId));
    const bookId = await guard(saveSharedBook(book));
    await removeScanDraft(draft.id);
    if (status !== 'ready' && book.ai_status === 'pending') {
      void watchAnalysis(bookId, book.title ?? '');
    }
    return acceptResult(bookId);
  }
  const { book, status } = await guard(
    adoptBook({
      isbn,
      title: draft.title ?? undefined,
      author: draft.author,
      publisher: draft.publisher,
      source: viaMatch ? 'cover_match' : 'cover_ai',
      job_id: viaMatch ? null : draft.bookId,
      book_id: sharedBookId ?? null,
      scan_isbn: notThis?.isbn ?? isbn,
      not_this: notThis?.bookId ?? null,
    }),
  );
  const scanned = notThis?.isbn ?? isbn;
  if (scanned) await unwatchTitle({ isbn: scanned });
  const correction = notThis?.mode === 'read' ? undefined : notThis;
  const earlier = correction?.draftId && (await findScanDraft(correction.draftId));
  if (earlier && earlier.kind === 'pick') {
    const result = await settlePickDraft(earlier, book.id, book);
    await removeScanDraft(draft.id);
    return result;
  }

  const bookId = await guard(saveSharedBook(book));
  let logId: string | null = null;
  if (correction) {
    await shelveBook(book.id, { localId: bookId, scannedIsbn: correction.isbn });
    logId = await guard(logPromised(draft, bookId));
    void sync();
  }
  await removeScanDraft(draft.id);
  if (status !== 'ready') void watchAnalysis(bookId, book.title ?? '');
  return acceptResult(bookId, logId);
}

/** The book that a draft has settled on, and whether the service evaluates it now. */
interface Settled {
  bookId: string;
  queued: boolean;
  /** Another phone has said which book the scan was, and its reading is that one's. */
  isRead?: boolean;
}

async function acceptIdentified(draft: ShelfDraft | NameDraft): Promise<DraftAcceptResult> {
  const guard = scopeGuard();
  const settling = draft.kind === 'name' ? nameBook(draft) : shelveFound(draft);
  const { queued, isRead, ...settled } = await guard(settling);
  const bookId = bookIdNow(settled.bookId);
  if (draft.kind === 'name' && draft.isToShelve && !(await guard(isOnShelf(bookId)))) {
    await guard(shelveBook(bookId));
  }
  const logId = isRead ? null : await guard(logPromised(draft, bookId));
  await removeScanDraft(draft.id);
  if (draft.jobId) keepCoverPhoto(bookId, draft.jobId).catch(() => undefined);
  void sync();
  await guard(unwatchIdentify(bookId));
  if (queued) void watchAnalysis(bookId, draft.title ?? '');
  return acceptResult(bookId, logId);
}

/** Another phone may have named the book, or said which one it is: that stands. */
async function nameBook({
  bookId,
  title,
  author,
  publisher,
  pubInfo,
}: NameDraft): Promise<Settled> {
  const guard = scopeGuard();
  const named = { title: title ?? '', author, publisher, pubInfo };
  const answer = await guard(nameScannedBook(bookId, named));
  if (answer?.reason !== 'already') return { bookId, queued: true };
  await guard(syncFresh());
  return { bookId: answer.book_id ?? bookId, queued: answer.queued === true };
}

async function shelveFound(draft: ShelfDraft): Promise<Settled> {
  const guard = scopeGuard();
  const { bookId, claimsVolume } = draft;
  const placeholderId = draft.placeholderId === bookId ? undefined : draft.placeholderId;
  if (placeholderId) {
    const claimed = claimsVolume && (await claimVolumeForPlaceholder(placeholderId, bookId));
    if (claimed) return { bookId, queued: claimed.queued };

    const isEdition = await guard(
      nameScannedAsEdition(placeholderId, bookId).then(
        () => true,
        () => false,
      ),
    );
    if (isEdition) {
      await retirePlaceholderBook(placeholderId, placeholderId);
      return { bookId: placeholderId, queued: true };
    }
    await guard(syncFresh());
  }
  const became = placeholderId && (await guard(latestBook(placeholderId)));
  const isRead = Boolean(became && ![placeholderId, bookId].includes(became.id));
  if (isRead) await guard(logOwedReadings());
  await shelveBook(bookId);
  if (placeholderId) await guard(retirePlaceholderBook(placeholderId, bookId));
  const asked = await guard(requestEnrich(bookId).catch(() => null));
  return { bookId, queued: asked?.queued === true, isRead };
}

/** The photo by which the book was known may become its cover. */
async function keepCoverPhoto(bookId: string, jobId: string): Promise<void> {
  const { cover_url: cover } = await scopeGuard()(attachCoverJobPhoto(bookId, jobId));
  if (cover) await syncFresh();
}
