import { afterShelfRowLands } from '@/jobs/after-shelf-row';
import { chainPath } from '@/places/place-path';
import { noteInSession } from '@/shelf/batches/outgoing';
import { firstPlaceLeft, getEffectiveBookLocation, setBookLocation } from '@/store/book-places';
import { fileAt } from '@/store/set-places';
import { isOnShelf } from '@/store/shelf';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { type ScanShot } from '../visit/shot';
import { inVisit, type Visit } from '../visit/visit';
import { type BatchPlace } from './batch-place';

/** Where a book that is scanned or photographed now belongs; it takes that along. */
export const placeNow = (visit: Visit): BatchPlace | null => {
  const { mode, place } = visit.get();
  return mode === 'inventory' ? place : null;
};

/** A book that was only typed in has no photo whose place it could take over. */
export const placeOf = (visit: Visit, shot: ScanShot | null): BatchPlace | null =>
  shot ? (shot.place ?? null) : placeNow(visit);

/** A place, and what is left of it once the other parent gives it up: of a spot its photo, or the bookcase. */
export const idsOfPlace = ({ id, photoKey, shelfId }: BatchPlace): string[] =>
  [id, photoKey, shelfId].filter((one) => one !== undefined);

/** Where nothing is left, the question opens again, and its answer holds for the rest of the batch. */
async function placeLeft(visit: Visit, place: BatchPlace): Promise<BatchPlace | null> {
  const id = await visit.guard(firstPlaceLeft(idsOfPlace(place)));
  if (id) return { ...place, id };
  if (visit.get().place?.id === place.id) visit.put({ place: null, placePrompt: 'loc' });
  return visit.get().place;
}

/** A book that has led to the question goes along with its answer. */
function fileWithAnswer(visit: Visit, bookId: string): void {
  const leave = visit.state.subscribe(() => {
    const { place } = visit.get();
    if (!place) return;
    leave();
    void inVisit(visit, fileBook(visit, visit.idNow(bookId), place));
  });
}

/** Where a book has gone, and where it stood before, if that was somewhere else. */
export interface Filed {
  place: BatchPlace | null;
  from: string | null;
  /** Ends once it stands there, where its row is still on its way from the service. */
  landing?: Promise<void>;
}

/** Files a book with its batch. One that stood on the shelf before its scan was added by somebody else. */
export async function fileBook(
  visit: Visit,
  bookId: string,
  wanted: BatchPlace | null,
  isNew = true,
): Promise<Filed> {
  noteInSession(bookId, isNew);
  const { guard } = visit;
  try {
    const place = wanted && (await placeLeft(visit, wanted));
    if (wanted && !place) fileWithAnswer(visit, bookId);
    if (!place) return { place, from: null };
    if (!(await guard(isOnShelf(bookId)))) {
      const landing = afterShelfRowLands(bookId, async () => {
        const left = await placeLeft(visit, place);
        if (left) await fileAt(visit.idNow(bookId), left.id);
        void sync();
      });
      return { place, from: null, landing };
    }
    const old = await guard(getEffectiveBookLocation(bookId));
    const isMoved = old !== null && old.location.id !== place.id;
    const { moved } = visit.get();
    if (isMoved && !moved.has(bookId)) {
      const ownPlace = old.inherited ? null : old.location.id;
      visit.put({ moved: new Map([...moved, [bookId, ownPlace]]) });
    }
    await guard(fileAt(bookId, place.id));
    const t = currentStrings();
    return { place, from: isMoved ? chainPath(old.chain, t) || t.scan.locUnnamed : null };
  } catch {
    return { place: null, from: null };
  }
}

/** What is said of a book that has come onto the shelf. */
export function shelvedLabel({ place, from }: Filed): string {
  const { scan: t } = currentStrings();
  if (from) return t.movedFrom(from, place?.name || t.newLocation);
  return place ? t.shelvedAt(place.name) : t.shelved;
}

/** Only the place was wrong: a book that was away before has been seen at home. */
export async function undoMoves(visit: Visit): Promise<void> {
  const { moved } = visit.get();
  visit.put({ moved: new Map() });
  await Promise.allSettled(
    [...moved].map(([bookId, placeId]) => setBookLocation(visit.idNow(bookId), placeId)),
  );
  void sync();
}
