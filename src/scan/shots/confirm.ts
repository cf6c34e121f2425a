import { bookPreview } from '@/api/books';
import { orSync } from '@/api/or-sync';
import {
  addToShelf,
  adoptBook,
  type CoverCandidate,
  nameScannedAsEdition,
  nameScannedBook,
} from '@/api/scanning';
import { enqueueEnrich } from '@/jobs/enrich-queue';
import { unwatchIdentify, watchIdentify } from '@/jobs/identify-watch';
import { claimVolumeForPlaceholder } from '@/jobs/placeholder-books';
import { syncThenGetBook } from '@/jobs/scanned-isbn';
import { leavesShelf } from '@/jobs/shelve-book';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { addLocalBook } from '@/store/scanned-books';
import { isOnShelf } from '@/store/shelf';
import { currentStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';

import { countAdded } from '../barcode/shelved';
import { shootCoverFor } from '../barcode/unknown-scan';
import { tellFailure, whileBusy } from '../camera/tell';
import { placeOf } from '../places/file-book';
import { offerWholeSet } from '../sets/offer';
import { patchShot, placeholderOf, removeShot, shotById } from '../visit/queue';
import { closeSheet, openSheet } from '../visit/sheets';
import { noteBefore } from '../visit/take-back';
import { type Visit } from '../visit/visit';
import { readCover } from './cover-job';
import { type Finished, finishTyped, goOnWith, settleShot } from './finish-book';
import { shelveFound, shelveNamed } from './shelve-found';

/** Brings a book of the service to this phone. */
export const fetchBook = (visit: Visit, bookId: string): Promise<Book | null> =>
  visit.guard(syncThenGetBook(bookId, async () => (await bookPreview(bookId)).book));

/**
 * A book that is only to be identified stays off the shelf if it was off it before. So does one
 * whose reading is logged by a user who may not change the shelf.
 */
const keepsOffShelf = async (visit: Visit, placeholder: string | null): Promise<boolean> =>
  visit.identifies
    ? placeholder !== null && !(await isOnShelf(placeholder).catch(() => false))
    : leavesShelf(visit.get().mode === 'checkin');

/** The book has its title: from now on the app waits for its evaluation, if there will be one. */
export async function watchNamed(bookId: string, title: string): Promise<void> {
  await unwatchIdentify(bookId).catch(() => undefined);
  if (!serviceOffers().evaluates) return;
  void watchIdentify(bookId, { kind: 'insight', title }).catch(() => undefined);
}

const finishedBy = (visit: Visit, shotId: string | null, closed: Promise<void>): Finished => {
  const shot = shotById(visit, shotId);
  return { shot, placeholder: placeholderOf(shot), closed };
};

interface Taken {
  book: Book | null;
  /** The unidentified book has become this one, with all that the family knows of it. */
  isNamed: boolean;
  keepsPlaceholder?: boolean;
}

/** The barcode's book turns out to be a volume of a set, or an edition of a known book. */
async function nameBy(
  visit: Visit,
  placeholder: string,
  { book_id: bookId, title, claims_volume: claims }: CoverCandidate,
): Promise<Taken> {
  const { guard } = visit;
  const claimed = claims ? await guard(claimVolumeForPlaceholder(placeholder, bookId)) : null;
  if (claimed) {
    if (claimed.queued) void watchIdentify(bookId, { kind: 'insight', title });
    const book = (await guard(getBook(bookId))) ?? (await fetchBook(visit, bookId));
    return { book, isNamed: true, keepsPlaceholder: true };
  }
  const isEdition = await guard(
    nameScannedAsEdition(placeholder, bookId).then(
      () => true,
      () => false,
    ),
  );
  if (!isEdition) return { book: null, isNamed: false };
  const book = await fetchBook(visit, visit.idNow(placeholder));
  await watchNamed(visit.idNow(placeholder), title);
  return { book, isNamed: book !== null };
}

async function takeMatch(
  visit: Visit,
  placeholder: string | null,
  candidate: CoverCandidate,
): Promise<Taken> {
  const { guard } = visit;
  const { book_id: bookId, title } = candidate;
  if (placeholder && placeholder !== bookId) {
    const named = await nameBy(visit, placeholder, candidate);
    if (named.book) return named;
  }
  if (await guard(keepsOffShelf(visit, placeholder))) {
    const { book } = await guard(adoptBook({ book_id: bookId, title, source: 'search' }));
    return { book: await guard(saveSharedBook(book).then(getBook)), isNamed: false };
  }
  await guard(noteBefore(visit, [bookId]));
  await guard(orSync(addToShelf(bookId)));
  return { book: await fetchBook(visit, bookId), isNamed: false };
}

/** The user has picked the catalogue's book that is on the photo. */
export async function pickMatch(visit: Visit, candidate: CoverCandidate): Promise<void> {
  const { matches } = visit.get().sheets;
  if (!matches) return;
  const finished = finishedBy(visit, matches.shotId, closeSheet(visit, 'matches'));
  const { scan: t } = currentStrings();
  try {
    const taking = takeMatch(visit, finished.placeholder, candidate);
    const { book, isNamed, keepsPlaceholder } = await whileBusy(visit, t.busyShelf, taking);
    if (!book) throw new Error(t.syncFailed);
    const all = { ...finished, keepsPlaceholder };
    await settleShot(visit, book, all);
    if (!isNamed && !book.insight) enqueueEnrich(book.id, book.title);
    if (!(await goOnWith(visit, book, all))) return;
    countAdded(visit, book.title, finished.placeholder);
    void offerWholeSet(visit, book.id, placeOf(visit, finished.shot));
  } catch (error) {
    tellFailure(visit, error);
  }
}

/**
 * The user wants none of the catalogue's books. A title that was typed, or already read off the
 * cover, becomes a new book. Without one, the user types it, or the service reads the cover.
 */
export async function escalateMatches(visit: Visit, typesTitle: boolean): Promise<void> {
  const { matches } = visit.get().sheets;
  if (!matches) return;
  const { shotId, extracted, candidates, typedTitle } = matches;
  const closed = closeSheet(visit, 'matches');
  if (typedTitle) {
    await createTyped(visit, typedTitle, shotId, closed, extracted?.author);
  } else if (typesTitle) {
    await closed;
    const placeholderId = placeholderOf(shotById(visit, shotId));
    const excluded = candidates.map(({ book_id: id }) => id);
    openSheet(visit, 'naming', { shotId, placeholderId, excluded });
  } else if (shotId) await readCover(visit, shotId, extracted);
}

/** The user confirms the book that the service has read off the cover. */
export async function acceptCandidate(visit: Visit): Promise<void> {
  const { candidate } = visit.get().sheets;
  if (!candidate) return;
  const { shotId, proposal, book } = candidate;
  const finished = finishedBy(visit, shotId, closeSheet(visit, 'candidate'));
  const place = placeOf(visit, finished.shot);
  try {
    if (proposal) {
      const { title, author = null, publisher = null, pubInfo } = proposal;
      const naming = { title, author, publisher, pubInfo };
      const named = nameScannedBook(book.id, naming).then(() => fetchBook(visit, book.id));
      await whileBusy(visit, currentStrings().scan.busySave, visit.guard(named));
      await watchNamed(visit.idNow(book.id), title);
      if (!visit.identifies) await shelveNamed(visit, book.id, place);
    } else {
      if (!(await keepsOffShelf(visit, finished.placeholder))) {
        await shelveFound(visit, book.id, book.id, place);
      }
      if (!book.insight) enqueueEnrich(book.id, book.title);
    }
    const current = (await visit.guard(getBook(visit.idNow(book.id)))) ?? book;
    await settleShot(visit, current, finished);
    if (await goOnWith(visit, current, finished)) {
      countAdded(visit, current.title, finished.placeholder);
    }
  } catch (error) {
    tellFailure(visit, error);
  }
}

/** The user turns down the book read off the cover, to take another photo or type its title. */
export async function rejectCandidate(visit: Visit, typesTitle: boolean): Promise<void> {
  const { candidate } = visit.get().sheets;
  if (!candidate) return;
  const { shotId, proposal, book } = candidate;
  const closed = closeSheet(visit, 'candidate');
  const shot = shotById(visit, shotId);
  if (!typesTitle && shot?.kind === 'cover') removeShot(visit, shotId);
  else if (proposal || shot?.kind === 'scan') {
    patchShot(visit, shotId, { status: 'unresolved', deepBook: null, proposal: null });
  }
  if (!typesTitle) {
    // The next photo is one of the same book.
    shootCoverFor(visit, placeholderOf(shot));
    return;
  }
  const placeholderId = proposal ? book.id : placeholderOf(shot);
  await closed;
  openSheet(visit, 'naming', { shotId, placeholderId, excluded: [] });
}

/** A title that no catalogue knows becomes the family's own book. */
export async function createTyped(
  visit: Visit,
  title: string,
  shotId: string | null,
  closed: Promise<void>,
  author: string | null = null,
): Promise<void> {
  const finished = finishedBy(visit, shotId, closed);
  try {
    const shelve = !(await keepsOffShelf(visit, finished.placeholder));
    const typed = { isbn: null, title, author, meta_source: 'manual' };
    const book = await visit.guard(addLocalBook(typed, { shelve }));
    await finishTyped(visit, book, finished);
  } catch (error) {
    tellFailure(visit, error);
  }
}
