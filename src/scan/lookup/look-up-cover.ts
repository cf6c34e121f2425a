/*
 * Photographs a cover and looks for its book in the catalogue. Each photo becomes a shot in the
 * queue and is matched in the background, so the camera needn't wait. Candidates go to the
 * "lookupCands" sheet, or wait in the shot while the page is occupied or closing; without any,
 * readLookup has the service read the cover. Since the match takes time, the shot and the visit
 * are checked again before its result is used.
 */
import { matchCover } from '@/api/scanning';
import { feelLightImpact, feelSuccess } from '@/platform/haptics';
import { type PhotoOrigin } from '@/platform/picker';
import { newId } from '@/store/db';
import { currentStrings } from '@/strings';

import { type CoverPhoto, takeCovers } from '../camera/take-photo';
import { showBanner, tellFailure } from '../camera/tell';
import { placeNow } from '../places/file-book';
import { park, readText } from '../shots/cover-queue';
import { addShot, patchShot, shotById } from '../visit/queue';
import { isOccupied, openSheet } from '../visit/sheets';
import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';
import { readLookup } from './lookup-job';

const SLOW_MS = 2000;
export const PARKED_MS = 3500;

/** Takes a photo of a cover to look up its book, which may replace one that was found wrongly. */
export async function shootLookup(visit: Visit, from: PhotoOrigin): Promise<void> {
  try {
    await takeCovers(visit, from, (photo) => addLookup(visit, photo), {
      denied: currentStrings().lookup.needLibraryPerm,
    });
  } catch (error) {
    tellFailure(visit, error);
  }
}

function addLookup(visit: Visit, photo: CoverPhoto): void {
  const { notThis, coverIsbn } = visit.get();
  const shot = addShot(visit, {
    id: newId(),
    kind: 'cover',
    lookup: true,
    status: 'matching',
    ...photo,
    isbn: notThis?.isbn ?? coverIsbn,
    notThis: notThis ?? undefined,
    place: placeNow(visit),
  });
  // The wrong book applies to this one photo only; the next one starts an ordinary lookup. The
  // shot has its own copy of the reference by now.
  visit.put({ notThis: null, notThisTitle: null });
  feelLightImpact();
  void matchLookup(visit, shot);
}

async function matchLookup(visit: Visit, { id, base64, isbn, notThis }: ScanShot): Promise<void> {
  let isTold = false;
  // If a match takes 2.5 seconds, the banner appears after 2 and isTold becomes true, so
  // readLookup doesn't show the same banner again.
  const slow = setTimeout(() => {
    if (visit.closing || shotById(visit, id)?.status !== 'matching') return;
    isTold = true;
    showBanner(visit, currentStrings().lookup.aiHanded, PARKED_MS);
  }, SLOW_MS);
  // The barcode would only bring the wrong book again.
  const match = await matchCover(base64, { isbn: notThis ? null : isbn }).catch(() => null);
  clearTimeout(slow);
  // The book's id may have changed since the shot was taken, so the current one is compared.
  // Without notThis this is undefined and no candidate is dropped.
  const wrongId = notThis && visit.idNow(notThis.bookId);
  const candidates = (match?.candidates ?? []).filter(({ book_id: found }) => found !== wrongId);
  const extracted = readText(match);
  if (!shotById(visit, id) || !visit.live()) return;
  if (candidates.length === 0) {
    await readLookup(visit, id, extracted, { isTold });
    return;
  }
  // The candidates are stored before the branches below, because openMatches takes them from the
  // shot, which is why it is fetched anew there.
  patchShot(visit, id, { status: 'confirm_match', extracted, candidates });
  if (visit.closing) await park(visit, id);
  else if (isOccupied(visit)) showBanner(visit, currentStrings().lookup.matchParked, PARKED_MS);
  else {
    feelSuccess();
    openMatches(visit, shotById(visit, id)!);
  }
}

export function openMatches(visit: Visit, shot: ScanShot): void {
  const { id: shotId, base64, uri: photoUri, extracted, candidates, isbn, notThis } = shot;
  const about = { shotId, base64, photoUri, extracted, candidates };
  openSheet(visit, 'lookupCands', { ...about, scanIsbn: isbn, notThis });
}
