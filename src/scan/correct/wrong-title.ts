import { isWatchingIdentify } from '@/jobs/identify-watch';
import { submitReport } from '@/jobs/report-outbox';
import { type NotThisBook } from '@/jobs/scan-drafts';
import { getBook } from '@/store/books';
import { getBookReadStats } from '@/store/reading-stats';
import { currentStrings } from '@/strings';

import { tellShelved } from '../barcode/shelved';
import { whileBusy } from '../camera/tell';
import { openCheckin } from '../checkin/open-checkin';
import { fetchBook, watchNamed } from '../shots/confirm';
import { type Visit } from '../visit/visit';

/** Gives the book its right title; without a connection that happens later. */
export async function correctTitle(visit: Visit, bookId: string, title: string): Promise<void> {
  const id = visit.idNow(bookId);
  // If the app is waiting for the book's evaluation, it goes on doing so under the right title.
  if (await isWatchingIdentify(id)) await watchNamed(id, title);
  const sent = submitReport(id, title, {
    kind: 'proposal',
    values: { title },
    note: '',
    photos: [],
  });
  const corrected = sent.then(() => fetchBook(visit, id));
  await whileBusy(visit, currentStrings().scan.busySave, corrected);
}

/** It is this book after all: the scan goes on as if nobody had doubted it. */
export async function keepBook(
  visit: Visit,
  { bookId, isbn, mode }: NotThisBook,
  isNew: boolean,
): Promise<void> {
  const { guard } = visit;
  const book = await guard(getBook(visit.idNow(bookId)));
  if (!book || visit.closing) return;
  if (mode === 'checkin') {
    const { count: readCount } = await guard(getBookReadStats(book.id));
    const { form } = visit.get();
    await openCheckin(visit, book, { readCount, isNew, scanIsbn: isbn });
    return visit.put({ form });
  }
  const { shelved, already } = currentStrings().scan;
  tellShelved(visit, book, isNew ? shelved : already, { isbn, isNew });
}
