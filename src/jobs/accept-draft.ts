import { attachCoverJobPhoto } from '@/api/book-photos';
import { bookPreview, requestEnrich } from '@/api/books';
import { adoptBook, nameScannedAsEdition, nameScannedBook } from '@/api/scanning';
import { localDateTime } from '@/lib/day';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBook } from '@/store/catalogue';
import { type ShelfRow, shelfRowsOf } from '@/store/shelf-undo';
import { bookIdNow, sync, syncFresh } from '@/sync';

import { watchAnalysis } from './analysis-watch';
import { unwatchIdentify, unwatchTitle } from './identify-watch';
import { latestBook } from './latest-book';
import { logOwedReadings, logPromised } from './log-owed-readings';
import { claimVolumeForPlaceholder, retirePlaceholderBook } from './placeholder-books';
import {
  findScanDraft,
  hasLeftSince,
  type LookupDraft,
  type NameDraft,
  removeScanDraft,
  type ScanDraft,
  type ShelfDraft,
} from './scan-drafts';
import { SCAN_SYNC_WAIT_MS } from './scanned-isbn';
import { acceptResult, type DraftAcceptResult, settlePickDraft } from './settle-pick-draft';
import { shelveBook } from './shelve-book';

/** Carries out the user's yes to a draft. If that fails, the draft stays and can be answered again. */
export async function acceptScanDraft(draft: ScanDraft): Promise<DraftAcceptResult> {
  if (draft.kind === 'lookup') {
    const result = await acceptLookup(draft);
    await removeScanDraft(draft.id);
    return result;
  }
  const guard = scopeGuard();
  // Another phone may have shelved the book just now, or given it back.
  await guard(syncFresh(SCAN_SYNC_WAIT_MS));
  if (draft.kind !== 'pick') return guard(acceptIdentified(draft));
  const row = (await guard(shelfRowsOf([draft.bookId]))).get(draft.bookId);
  return settlePickDraft(draft, draft.bookId, null, wentAwaySince(draft, row));
}

/**
 * Whether the book was returned, given away or lost after the draft was made: then it stays away.
 * A book that was merely taken off the shelf comes back with the user's yes.
 */
const wentAwaySince = (draft: ScanDraft, row: ShelfRow | undefined): boolean =>
  Boolean(row?.away_reason) && hasLeftSince(draft, row);

/**
 * A book that was looked up is stored on this phone, to be read about, but not put on the shelf.
 * The exception is a photo that corrects a wrong find: if the barcode was scanned to shelve or log
 * a book, the right book is shelved.
 */
async function acceptLookup(draft: LookupDraft): Promise<DraftAcceptResult> {
  const guard = scopeGuard();
  const { notThis, isbn, sharedBookId, viaMatch } = draft;
  const scanned = notThis?.isbn ?? isbn;
  if (viaMatch && sharedBookId && !isbn && !notThis) {
    const { book, status } = await guard(bookPreview(sharedBookId));
    const bookId = await guard(saveSharedBook(book));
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
      scan_isbn: scanned,
      not_this: notThis?.bookId ?? null,
    }),
  );
  if (scanned) await unwatchTitle({ isbn: scanned });
  const correction = notThis?.mode === 'read' ? undefined : notThis;
  const earlier = correction?.draftId ? await findScanDraft(correction.draftId) : null;
  if (earlier?.kind === 'pick') return settlePickDraft(earlier, book.id, book);

  const bookId = await guard(saveSharedBook(book));
  let logId: string | null = null;
  if (correction) {
    const { intent } = draft;
    await shelveBook(book.id, { localId: bookId, scannedIsbn: correction.isbn, intent });
    logId = await guard(logPromised(draft, bookId));
    void sync();
  }
  if (status !== 'ready') void watchAnalysis(bookId, book.title ?? '');
  return acceptResult(bookId, logId);
}

/** The book that a draft has settled on, and whether the service evaluates it now. */
interface Settled {
  bookId: string;
  queued: boolean;
  /**
   * Meanwhile the scanned book has turned out to be another one than `bookId`. That other book gets
   * the promised reading.
   */
  isRead?: boolean;
}

async function acceptIdentified(draft: ShelfDraft | NameDraft): Promise<DraftAcceptResult> {
  const guard = scopeGuard();
  const settling = draft.kind === 'name' ? nameBook(draft) : shelveFound(draft);
  const { queued, isRead, ...settled } = await guard(settling);
  const bookId = bookIdNow(settled.bookId);
  if (draft.kind === 'name' && (await guard(isMissing(draft, bookId)))) {
    await guard(shelveBook(bookId, { intent: draft.intent }));
  }
  const logId = isRead ? null : await guard(logPromised(draft, bookId));
  await removeScanDraft(draft.id);
  if (draft.jobId) keepCoverPhoto(bookId, draft.jobId).catch(() => undefined);
  void sync();
  await guard(unwatchIdentify(bookId));
  if (queued) void watchAnalysis(bookId, draft.title ?? '');
  return acceptResult(bookId, logId);
}

/**
 * Whether a book that was named by its cover still has to be put on the shelf, for example because
 * somebody has taken the book off. A returned, given away or lost book stays away, unless the cover was
 * photographed later, to shelve the book. A name that came from photographed pages or from the
 * service's search puts nothing on the shelf.
 */
async function isMissing(draft: NameDraft, bookId: string): Promise<boolean> {
  if (draft.source) return false;
  const row = (await shelfRowsOf([bookId])).get(bookId);
  return draft.isToShelve ? row?.deleted !== 0 && !wentAwaySince(draft, row) : wasTakenOff(row);
}

const wasTakenOff = (row: ShelfRow | undefined) => row?.deleted === 1 && !row.away_reason;

/** Names the scanned book, unless it has got a name meanwhile, for instance on another phone. */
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
  const { bookId, claimsVolume, intent } = draft;
  const placeholderId = draft.placeholderId === bookId ? undefined : draft.placeholderId;
  const scannedId = bookIdNow(placeholderId) ?? bookId;
  const rows = await guard(shelfRowsOf([bookId, scannedId]));
  const [found, scanned] = [rows.get(bookId), rows.get(scannedId)];
  const hasLeft = placeholderId ? !!scanned?.away_reason : wentAwaySince(draft, found);
  if (placeholderId) {
    const claims = claimsVolume && !hasLeft;
    const claimed = claims && (await claimVolumeForPlaceholder(placeholderId, bookId));
    if (claimed) return { bookId, queued: claimed.queued };

    // If the found book came onto the shelf after the question was asked, it is the scanned copy
    // itself, not another edition of it.
    const isThere = found?.deleted === 0 && found.created_at! >= localDateTime(new Date(draft.at));
    if (!isThere && (await guard(becomesEdition(placeholderId, bookId)))) {
      if (wasTakenOff(scanned)) await guard(shelveBook(placeholderId, { intent }));
      await retirePlaceholderBook(placeholderId, placeholderId);
      return { bookId: placeholderId, queued: true };
    }
    await guard(syncFresh());
  }
  const became = placeholderId && (await guard(latestBook(placeholderId)));
  const isRead = Boolean(became && ![placeholderId, bookId].includes(became.id));
  if (isRead) await guard(logOwedReadings());
  // If the scanned book has left home, the found one isn't shelved: the service merges the two, and
  // the merged book stays away.
  if (!hasLeft) await shelveBook(bookId, { intent });
  if (placeholderId) await guard(retirePlaceholderBook(placeholderId, bookId));
  const asked = await guard(requestEnrich(bookId).catch(() => null));
  return { bookId, queued: asked?.queued === true, isRead };
}

const becomesEdition = (placeholderId: string, bookId: string): Promise<boolean> =>
  nameScannedAsEdition(placeholderId, bookId).then(
    () => true,
    () => false,
  );

/** The photo by which the book was recognised becomes its cover, if it has none. */
async function keepCoverPhoto(bookId: string, jobId: string): Promise<void> {
  const { cover_url: cover } = await scopeGuard()(attachCoverJobPhoto(bookId, jobId));
  if (cover) await syncFresh();
}
