/*
 * Lets the user say where a book stands and stores the answer. choosePlace offers the ways to name
 * a place. Once a location id is known, movedTo asks about the scope if that is needed, writes
 * through putAt, shows a receipt and starts a sync without waiting for it. putAt decides whether
 * the place is written to the book or to its set.
 */
import { scopeGuard } from '@/lib/scope';
import { ask } from '@/platform/dialog';
import {
  getEffectiveBookLocation,
  getParentLocationId,
  setBookLocation,
} from '@/store/book-places';
import { Gone, mustBeThere } from '@/store/gone';
import { listShelves } from '@/store/locations';
import { countSetStrays, countVolumesWithOwnLocation, setSetLocation } from '@/store/set-places';
import { isOnShelf } from '@/store/shelf';
import { bookIdNow, sync } from '@/sync';
import { IconCamera, IconMapPin, IconPhoto, IconRefresh } from '@/ui/icons';

import { type BookPage, type LivePage } from '../page/book-page';
import { bookReceipt } from '../page/receipt';
import { placeName } from './place-name';

/** Asks where the book stands. */
export async function choosePlace(page: LivePage): Promise<void> {
  const { book, onShelf, location, access, chooser, sheets, t } = page;
  const bookcases = await listShelves();
  // Reading the shelves takes time, so the page is checked again before a dialog opens over it.
  if (!(await page.isFree())) return;
  // A volume counts as a follower even without a followedSetId, a set never does, and other kinds
  // need the id.
  const follows = book.kind === 'volume' || (book.kind !== 'set' && !!page.followedSetId);
  // An inherited place isn't the book's own, so there would be nothing to clear by going back to
  // the set.
  const hasOwn = !!location && !page.locationInherited;
  page.ask({
    title: t.locationTitle,
    options: [
      ...(bookcases.length > 0
        ? [
            {
              label: t.locationPickExisting,
              icon: <IconMapPin />,
              onPress: () => chooser.pickExisting(bookcases),
            },
          ]
        : []),
      ...(access.isChild
        ? []
        : [
            {
              label: t.coverCamera,
              icon: <IconCamera />,
              onPress: () => void chooser.shoot('camera'),
            },
            {
              label: t.coverLibrary,
              icon: <IconPhoto />,
              onPress: () => void chooser.shoot('library'),
            },
          ]),
      ...(follows && hasOwn
        ? [{ label: t.locationBackToSet, onPress: () => page.run(followSetAgain) }]
        : []),
      ...(onShelf
        ? [
            {
              label: t.locationBorrowed,
              sub: t.locationBorrowedSub,
              icon: <IconRefresh />,
              onPress: () => sheets.open('lender'),
            },
          ]
        : []),
    ],
  });
}

type Scope = 'self' | 'all';

/** Asks whether the set's other books move, too, if that isn't clear. Null if the user cancels. */
async function askScope(page: BookPage, locationId: string): Promise<Scope | null> {
  const { id, book, onShelf, followedSetId, t } = page;
  const says = t.locScope;
  let question: { title: string; text: string; self: string; all: string } | null = null;
  if (book.kind === 'set') {
    // A set that isn't on the shelf counts no strays and so raises no question.
    const strays = onShelf ? await countSetStrays(id, locationId) : 0;
    if (strays > 0) {
      question = {
        title: says.setTitle,
        text: says.setBody(strays),
        self: says.setKeep,
        all: says.setAll,
      };
    }
  } else if (followedSetId) {
    const [setPlace, placed] = await Promise.all([
      getParentLocationId(id),
      countVolumesWithOwnLocation(followedSetId, id),
    ]);
    // Asks only if no parent place is found and no volume is counted as placed. With a count of 1,
    // say, the answer is 'self' without a question.
    if (!setPlace && placed === 0) {
      question = {
        title: says.volTitle,
        text: says.volBody,
        self: says.volSelf,
        all: says.volAll,
      };
    }
  }
  if (!question) return 'self';
  const answer = await ask({
    title: question.title,
    text: question.text,
    buttons: [
      { label: t.common.cancel, answer: 'cancel', kind: 'cancel' },
      { label: question.self, answer: 'self' },
      { label: question.all, answer: 'all' },
    ],
  });
  // Anything but the two scopes becomes null, and movedTo then stops before it writes or syncs.
  return answer === 'self' || answer === 'all' ? answer : null;
}

/** Throws if the other parent has deleted the place meanwhile, or taken the book off the shelf. */
export async function mustFit(bookId: string, locationId: string): Promise<void> {
  await mustBeThere('book_locations', locationId);
  if (!(await isOnShelf(bookId))) throw new Gone();
}

/**
 * The scope defaults to 'self', so a caller that hasn't asked never requests a move of the whole
 * set.
 */
export async function putAt(page: BookPage, locationId: string, scope: Scope = 'self') {
  const { book, onShelf, followedSetId } = page;
  // A sync may have given the book another id while a question was open.
  const id = bookIdNow(page.id);
  // This check comes before the writes, so a place or book that is gone throws and nothing is
  // stored.
  await mustFit(id, locationId);
  if (book.kind === 'set' && onShelf) return setSetLocation(id, locationId, scope === 'all');
  if (book.kind === 'set' || !followedSetId) return setBookLocation(id, locationId);
  if (scope === 'all') return setSetLocation(followedSetId, locationId, true);
  // At the place of its set, the book needs no place of its own, so it keeps moving with the set.
  const isSetPlace = (await getParentLocationId(id)) === locationId;
  // If the set stands at A, picking A stores null, and picking B stores B.
  await setBookLocation(id, isSetPlace ? null : locationId);
}

/**
 * Called after the write, so the receipt names the place now in effect, which may be the set's.
 * The move is stored by then, so a failed lookup only gives null instead of an error.
 */
async function whereNow({ id, t }: BookPage): Promise<string | null> {
  const place = await getEffectiveBookLocation(id).catch(() => null);
  return place && placeName(place.chain, place.location.name, t);
}

export async function movedTo(page: BookPage, locationId: string): Promise<void> {
  // The guard is created before askScope starts, so it spans the whole time that the question is
  // open.
  const scope = await scopeGuard()(askScope(page, locationId));
  if (!scope) return;
  await putAt(page, locationId, scope);
  bookReceipt(page, page.t.locationSavedToast, { extra: await whereNow(page) });
  void sync();
}

async function followSetAgain(page: BookPage): Promise<void> {
  // Null removes the book's own place, and the receipt then reads the one it falls back to.
  await setBookLocation(page.id, null);
  bookReceipt(page, page.t.locationBackToSetToast, { extra: await whereNow(page) });
  void sync();
}
