/*
 * Acts on the catalogue candidates that the "lookupCands" sheet shows for a cover photo. A picked
 * candidate either replaces the wrongly found book through adoptLookup, if the sheet carries
 * notThis, or is saved locally and opened. When no candidate fits, the photo goes on to readLookup
 * or the user types a title. A picked book may also get the photo as a sample, whose id is kept in
 * the sheet's state so that a later rejection can delete it.
 */
import { router } from 'expo-router';

import { deleteCoverSample, saveCoverSample } from '@/api/book-photos';
import { bookPreview } from '@/api/books';
import { adoptBook, type CoverCandidate } from '@/api/scanning';
import { watchAnalysis } from '@/jobs/analysis-watch';
import { unwatchTitle } from '@/jobs/identify-watch';
import { type NotThisBook } from '@/jobs/scan-drafts';
import { saveSharedBook } from '@/store/catalogue';
import { currentStrings } from '@/strings';

import { tellFailure, whileBusy } from '../camera/tell';
import { adoptLookup } from '../correct/choose-book';
import { settling } from '../shots/settling';
import { landOnBook } from '../visit/leave';
import { removeShot, shotById } from '../visit/queue';
import { closeSheet, openSheet } from '../visit/sheets';
import { type ScanShot } from '../visit/shot';
import { type LookupMatches } from '../visit/state';
import { type Visit } from '../visit/visit';
import { readLookup } from './lookup-job';
import { searchTitle } from './search-title';

/** Opens the page of a candidate for a look; the sheet with the candidates stays open under it. */
export async function peekMatch(visit: Visit, { book_id: id }: CoverCandidate): Promise<void> {
  const { guard } = visit;
  try {
    const looking = guard(bookPreview(id));
    const { book, status } = await whileBusy(visit, currentStrings().lookup.busyQuery, looking);
    const bookId = await guard(saveSharedBook(book));
    // A book whose status isn't ready is watched here only while its AI status is pending;
    // openMatched watches it in either case.
    if (status !== 'ready' && book.ai_status === 'pending') {
      void watchAnalysis(bookId, book.title ?? '').catch(() => undefined);
    }
    router.push({ pathname: '/book/[id]', params: { id: bookId } });
  } catch (error) {
    tellFailure(visit, error);
  }
}

/** The user has picked the candidate that is the book on the photo. */
export async function pickMatchedBook(visit: Visit, candidate: CoverCandidate): Promise<void> {
  const matches = visit.get().sheets.lookupCands;
  if (!matches) return;
  const { shotId, notThis } = matches;
  const shot = shotById(visit, shotId);
  // Only a replacement closes the sheet here. Otherwise it is left in place, so that keepSample
  // can still find it and note the sample's id for a user who comes back and rejects the book.
  const closed = notThis ? closeSheet(visit, 'lookupCands') : Promise.resolve();
  await settling(visit, shot, async () => {
    await closed;
    const isTaken = notThis
      ? await replaceBy(visit, candidate, notThis, shot)
      : await openMatched(visit, candidate, matches);
    // The sample is saved only once the book has been taken, and nobody waits for it: a slow or
    // failed upload doesn't hold up the result.
    if (isTaken) void keepSample(visit, candidate.book_id, matches);
    return isTaken;
  });
}

function replaceBy(
  visit: Visit,
  { title, author, book_id: bookId }: CoverCandidate,
  notThis: NotThisBook,
  shot: ScanShot | null,
): Promise<boolean> {
  const request = { title, author, book_id: bookId, source: 'cover_match' };
  return adoptLookup(visit, request, { notThis, place: shot?.place });
}

async function openMatched(
  visit: Visit,
  { title, author, book_id: id }: CoverCandidate,
  { scanIsbn }: LookupMatches,
): Promise<boolean> {
  const { guard } = visit;
  const look = async () => {
    // Without a barcode there is nothing to link to the book, so a preview is enough and adoptBook
    // isn't called.
    if (!scanIsbn) return bookPreview(id);
    const request = { title, author, book_id: id, scan_isbn: scanIsbn, source: 'cover_match' };
    // A failed adoption becomes null and the preview takes its place, so the user still gets to
    // see the book.
    const adopted = await guard(adoptBook(request).catch(() => null));
    // The barcode is used up even if the adoption failed. Left in place, it would be given to the
    // next photo in addLookup, which may show another book.
    visit.put({ coverIsbn: null });
    // The title stays watched after a failed adoption, because the barcode then still has no
    // confirmed book.
    if (adopted) await unwatchTitle({ isbn: scanIsbn });
    return adopted ?? bookPreview(id);
  };
  try {
    const { lookup: t } = currentStrings();
    const { book, status } = await whileBusy(visit, t.busyQuery, guard(look()));
    const bookId = await guard(saveSharedBook(book));
    if (status !== 'ready') void watchAnalysis(bookId, book.title ?? '').catch(() => undefined);
    landOnBook(visit, bookId);
    return true;
  } catch (error) {
    tellFailure(visit, error);
    return false;
  }
}

/** The photo may become the book's cover, unless the user finds that it was another book. */
async function keepSample(
  visit: Visit,
  bookId: string,
  { shotId, base64 }: LookupMatches,
): Promise<void> {
  if (!base64) return;
  const sample = await saveCoverSample(bookId, base64, 'lookup_shot').catch(() => null);
  const shown = visit.get().sheets.lookupCands;
  // While the sample was being saved, the sheet may have closed or moved on to another photo. Both
  // the shot and the image must still match, or dropSample would later delete a sample that
  // belongs to a different choice.
  if (sample && shown?.shotId === shotId && shown.base64 === base64) {
    openSheet(visit, 'lookupCands', { ...shown, sampleId: sample.sample_id });
  }
}

/**
 * There is an id only if keepSample finished while the sheet was open; without one nothing is
 * deleted. A failed deletion is ignored and doesn't keep the user from going on.
 */
function dropSample({ sampleId }: LookupMatches): void {
  if (sampleId) deleteCoverSample(sampleId).catch(() => undefined);
}

/** None of the candidates is the book: the service reads the cover. */
export async function searchOnline(visit: Visit): Promise<void> {
  const matches = visit.get().sheets.lookupCands;
  if (!matches) return;
  // The sample's id is taken from the state read above, so closing the sheet afterwards can't lose
  // it.
  dropSample(matches);
  await closeSheet(visit, 'lookupCands');
  await readLookup(visit, matches.shotId, matches.extracted);
}

/** None of the candidates is the book: the user types the title. */
export async function typeMatchTitle(visit: Visit): Promise<void> {
  const matches = visit.get().sheets.lookupCands;
  if (!matches) return;
  const { shotId, notThis, extracted, scanIsbn, photoUri } = matches;
  dropSample(matches);
  await closeSheet(visit, 'lookupCands');
  // With a wrong book to replace, the shot must stay in the queue, since submitTitle looks it up
  // by this id. In the other case the search page takes over and the shot is removed.
  if (notThis) {
    openSheet(visit, 'naming', { shotId, placeholderId: null, excluded: [], notThis });
    return;
  }
  removeShot(visit, shotId);
  searchTitle(visit, { title: extracted?.title, isbn: scanIsbn, photo: { uri: photoUri } });
}
