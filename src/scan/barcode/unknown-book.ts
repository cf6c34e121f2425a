/*
 * Holds what the user can do with a scanned book that nobody could name: leave it for later,
 * search by title, photograph the cover or read it together. Each way reads the sheet's data first
 * and then closes the sheet.
 */
import { notify } from '@/capsule';
import { currentStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';

import { isBookishCode } from '../codes/codes';
import { searchTitle } from '../lookup/search-title';
import { setCapture } from '../visit/capture';
import { openPageFrom } from '../visit/leave';
import { closeSheet } from '../visit/sheets';
import { type Visit } from '../visit/visit';

/** The user goes on without the book, which waits in the inbox. */
export function skipUnknown(visit: Visit): void {
  const { unknown } = visit.get().sheets;
  void closeSheet(visit, 'unknown');
  const { book, isbn } = unknown ?? {};
  // Only a book code leaves a note in the inbox. With any other code the sheet just closes.
  if (!book || !isbn || !isBookishCode(isbn)) return;
  const { lookup: t, byHand } = currentStrings();
  const detail = serviceOffers({ isbn }).readsPhotos ? t.unknownParkedDetail : byHand.parkedDetail;
  notify(t.unknownParked, {
    detail: detail(isbn),
    route: `/book/${book.id}`,
    silent: true,
    unread: true,
  });
}

/**
 * Goes on to a search by title, and hands over the ISBN so that the result can be tied to the
 * scanned code.
 */
export async function searchUnknown(visit: Visit): Promise<void> {
  const { unknown } = visit.get().sheets;
  await closeSheet(visit, 'unknown');
  searchTitle(visit, { isbn: unknown?.isbn });
}

export function shootUnknown(visit: Visit): void {
  const isbn = visit.get().sheets.unknown?.isbn ?? null;
  void closeSheet(visit, 'unknown');
  setCapture(visit, 'cover');
  // Ties the next cover to this code. A code that isn't a book's leaves null, and the next barcode
  // that is looked up clears it again.
  visit.put({ coverIsbn: isbn && isBookishCode(isbn) ? isbn : null });
}

/** Opens the page for reading together. The nameless book can get its name later. */
export async function readUnknown(visit: Visit): Promise<void> {
  const book = visit.get().sheets.unknown?.book;
  await closeSheet(visit, 'unknown');
  // The book may have got another id since the sheet opened, so the current one is asked for.
  if (book) openPageFrom(visit, { pathname: '/coread/[id]', params: { id: visit.idNow(book.id) } });
}
