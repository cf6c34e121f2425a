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

/**
 * Where a book goes that is scanned or photographed at this moment. The caller keeps that with the
 * book, since another place may be chosen before it is filed.
 */
export const placeNow = (visit: Visit): BatchPlace | null => {
  const { mode, place } = visit.get();
  return mode === 'inventory' ? place : null;
};

/**
 * The place that was chosen when the shot was taken. A book that was only typed in has no shot, and
 * goes to the place that is chosen now.
 */
export const placeOf = (visit: Visit, shot: ScanShot | null): BatchPlace | null =>
  shot ? (shot.place ?? null) : placeNow(visit);

/**
 * A place, and what is left of it if the other parent deletes it: for a spot, the photo that it is
 * on, and the bookcase.
 */
export const idsOfPlace = ({ id, photoKey, shelfId }: BatchPlace): string[] =>
  [id, photoKey, shelfId].filter((one) => one !== undefined);

/**
 * The place, or what is left of it. If nothing is left, the page asks again where the batch goes,
 * and the answer holds for the rest of the batch.
 */
async function placeLeft(visit: Visit, place: BatchPlace): Promise<BatchPlace | null> {
  const id = await visit.guard(firstPlaceLeft(idsOfPlace(place)));
  if (id) return { ...place, id };
  if (visit.get().place?.id === place.id) visit.put({ place: null, placePrompt: 'loc' });
  return visit.get().place;
}

/** Files a book whose place was gone, as soon as the user says where the batch goes. */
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
  /** Set while the book's row is on its way from the service; ends once the book is filed. */
  landing?: Promise<void>;
}

/**
 * Puts a book at the place of its batch. `isNew` is false when it stood on the shelf before its
 * scan, so that this visit has not added it.
 */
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

/** Whether any of the moved books counts as borrowed now. */
export async function isAnyBorrowed(visit: Visit): Promise<boolean> {
  const moved = [...visit.get().moved.keys()];
  const places = await Promise.all(moved.map(getEffectiveBookLocation));
  return places.some((one) => one?.location.kind === 'lender');
}

/**
 * Puts the moved books back at their former places. All of them stay on the shelf, also those that
 * were away before: the scan has seen them at home.
 */
export async function undoMoves(visit: Visit): Promise<void> {
  const { moved } = visit.get();
  visit.put({ moved: new Map() });
  await Promise.allSettled(
    [...moved].map(([bookId, placeId]) => setBookLocation(visit.idNow(bookId), placeId)),
  );
  void sync();
}
