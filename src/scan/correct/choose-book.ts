/*
 * Carries out the user's choice of the right book, picked among those with one barcode or looked
 * up. An ordinary choice is saved to the phone and then opened in mode 'read', or handed to
 * `shelveScanned` in the other modes. If the choice answers a question from the inbox, its draft
 * is settled instead and a notice appears. `pickSameIsbn` and `adoptLookup` tell the user about
 * failures themselves, while `finishNotThis` leaves them to its caller.
 */
import { adoptBook, type AdoptAnswer, type AdoptRequest } from '@/api/scanning';
import { notify } from '@/capsule';
import { watchAnalysis } from '@/jobs/analysis-watch';
import { unwatchTitle } from '@/jobs/identify-watch';
import { type IsbnCandidate } from '@/jobs/isbn-candidates';
import { findScanDraft, type NotThisBook, type PickDraft } from '@/jobs/scan-drafts';
import { settlePickDraft } from '@/jobs/settle-pick-draft';
import { type CatalogueBook, saveSharedBook } from '@/store/catalogue';
import { currentStrings } from '@/strings';

import { shelveScanned } from '../barcode/shelved';
import { tellFailure, whileBusy } from '../camera/tell';
import { type BatchPlace } from '../places/batch-place';
import { setCapture } from '../visit/capture';
import { landOnBook } from '../visit/leave';
import { type SameIsbnState } from '../visit/state';
import { type Visit } from '../visit/visit';

/** The question that waited in the inbox, if this choice answers one. */
async function pickDraftOf(draftId: string | null | undefined): Promise<PickDraft | null> {
  // A draft that is gone or of another kind gives null, and the callers then treat the choice as
  // an ordinary one.
  const draft = draftId ? await findScanDraft(draftId) : null;
  return draft?.kind === 'pick' ? draft : null;
}

/**
 * Returns the id that settling the draft has given, which need not be `chosenId`. Callers must go
 * on with the returned one, as the notice does.
 */
async function settleQuestion(
  visit: Visit,
  draft: PickDraft,
  chosenId: string,
  record: CatalogueBook | null,
  title: string,
): Promise<string> {
  const { bookId } = await visit.guard(settlePickDraft(draft, chosenId, record));
  notify(currentStrings().scan.pickedOther(title), { tone: 'success', route: `/book/${bookId}` });
  return bookId;
}

/** The user has said which of the books with one barcode it is. */
export async function pickSameIsbn(
  visit: Visit,
  { id, title, payload, on_shelf: isOnShelf }: IsbnCandidate,
  { isbn, mode, draftId, place }: SameIsbnState,
): Promise<void> {
  const { guard } = visit;
  // Gives the id of the book to open, or null if the book has been shelved and nothing is left to
  // do.
  const choose = async () => {
    const draft = await pickDraftOf(draftId);
    if (draft) return settleQuestion(visit, draft, id, payload, title);
    // A candidate without a payload has no record to save, so its own id serves as the local one.
    const localId = payload ? await guard(saveSharedBook(payload)) : id;
    if (mode === 'read') return localId;
    await shelveScanned(visit, { bookId: id, localId, isbn, mode, isNew: !isOnShelf, place });
    return null;
  };
  try {
    const bookId = await whileBusy(visit, currentStrings().scan.busyQuery, choose());
    // A settled question gives an id in every mode, but only 'read' opens the book. In the other
    // modes the notice is the answer.
    if (bookId && mode === 'read') landOnBook(visit, bookId, isbn);
  } catch (error) {
    tellFailure(visit, error);
  }
}

/** Goes on with the book that the user has named instead of a wrong one. */
export async function finishNotThis(
  visit: Visit,
  { book, status }: AdoptAnswer,
  { isbn, mode, draftId }: NotThisBook,
  place: BatchPlace | null,
): Promise<void> {
  const { guard } = visit;
  const draft = await pickDraftOf(draftId);
  if (draft) {
    const bookId = await settleQuestion(visit, draft, book.id, book, book.title ?? '');
    if (mode === 'read') landOnBook(visit, bookId);
    return;
  }
  const localId = await guard(saveSharedBook(book));
  if (mode !== 'read') {
    const isNew = !book.isbn;
    await shelveScanned(visit, { bookId: book.id, localId, isbn, mode, isNew, place });
    return;
  }
  // Nobody waits for the analysis: the book opens at once, and a failure of the watch is dropped.
  if (status !== 'ready') void watchAnalysis(localId, book.title ?? '').catch(() => undefined);
  landOnBook(visit, localId);
}

interface Adoption {
  notThis?: NotThisBook | null;
  /**
   * Used only together with `notThis`. A plain lookup opens the book and shelves nothing here.
   */
  place?: BatchPlace | null;
}

/**
 * Makes a looked-up book one of the catalogue's. Then opens it or, if the user has turned down a
 * wrong book (`notThis`), puts it in the wrong book's place. False when that has failed, which the
 * user has been told.
 */
export async function adoptLookup(
  visit: Visit,
  request: AdoptRequest,
  { notThis, place = null }: Adoption = {},
): Promise<boolean> {
  const { guard } = visit;
  // Tells the service which number was scanned and which book was refused. `idNow` is asked
  // because the wrong book may have got another id since its scan.
  const body = notThis
    ? { ...request, scan_isbn: notThis.isbn, not_this: visit.idNow(notThis.bookId) }
    : request;
  try {
    const adopting = guard(adoptBook(body));
    const answer = await whileBusy(visit, currentStrings().lookup.busyQuery, adopting);
    // The barcode has its answer now, so its title needn't be watched for any longer. This comes
    // after the adoption, so that a failed one leaves the watch and the capture mode as they were.
    if (body.scan_isbn) await unwatchTitle({ isbn: body.scan_isbn });
    setCapture(visit, 'barcode');
    if (notThis) await finishNotThis(visit, answer, notThis, place);
    else {
      const { book, status } = answer;
      const bookId = await guard(saveSharedBook(book));
      if (status !== 'ready') void watchAnalysis(bookId, book.title ?? '').catch(() => undefined);
      landOnBook(visit, bookId);
    }
    return true;
  } catch (error) {
    tellFailure(visit, error);
    return false;
  }
}
