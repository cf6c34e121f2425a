import { bookPreview } from '@/api/books';
import { SET_NONE } from '@/lib/shelf-fold';
import { followSet } from '@/shelf/asks/follow-set';
import { askRows, foldedHere, homeSetOf, loadSetAsk, setShelfTally } from '@/shelf/asks/set-ask';
import { setCatalog } from '@/shelf/asks/set-refs';
import { shelveSetPick } from '@/shelf/asks/shelve';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { getShelfSetId, setShelfSetId } from '@/store/set-shelving';
import { listSetShelfState } from '@/store/sets';
import { isOnShelf, listShelfBookIds } from '@/store/shelf';
import { currentStrings } from '@/strings';
import { shownTitle } from '@/strings/shown-title';
import { sync } from '@/sync';

import { tellFailure } from '../camera/tell';
import { type BatchPlace } from '../places/batch-place';
import { fileBook } from '../places/file-book';
import { type SetOffer } from '../visit/state';
import { noteBefore } from '../visit/take-back';
import { celebrateAdd } from '../visit/tell';
import { type Visit } from '../visit/visit';
import { type SetOfferRow } from './set-offer-card';

/** A smaller set is offered only once a second book of it has been seen. */
const LARGE_SET = 20;

/** How many books of the set this visit has seen, with the one that is seen now. */
function countSeen(visit: Visit, setId: string): number {
  const seen = (visit.setsSeen.get(setId) ?? 0) + 1;
  visit.setsSeen.set(setId, seen);
  return seen;
}

const isDue = (seen: number, total: number) => total >= LARGE_SET || seen >= 2;

type Found = Omit<SetOffer, 'place' | 'volumeTitle'>;

/**
 * Leaves out the sets that the family has whole. What this phone has on the shelf counts, too: the
 * service may not know yet what was put there a moment ago.
 */
async function withoutWhole(rows: SetOfferRow[]): Promise<SetOfferRow[]> {
  const counted = rows.map(async (row) => {
    const { held } = await setShelfTally(row.setId);
    return { ...row, held: Math.max(row.held, held) };
  });
  return (await Promise.all(counted)).filter(({ held, total }) => held < total);
}

/**
 * Offers the sets that list the book. If there is none, or only the one that it is a volume of,
 * `hasHome` is true, and `homeOffer` decides.
 */
async function memberOffer(
  visit: Visit,
  book: Book,
): Promise<{ offer: Found | null; hasHome: boolean }> {
  const ask = await visit.guard(loadSetAsk(book));
  const asked = askRows(ask).map(({ setId, title, total, heldN, cover_url: cover }) => ({
    setId,
    title,
    total,
    held: Math.max(heldN, 1),
    cover,
  }));
  const rows = await visit.guard(withoutWhole(asked));
  const [only, another] = rows;
  if (!ask) void followSet(book.id);
  if (!only || (!another && only.setId === homeSetOf(book))) return { offer: null, hasHome: true };
  const isKnown = rows.some(({ setId }) => visit.setsOffered.has(setId));
  if (isKnown || (!another && !isDue(countSeen(visit, only.setId), only.total))) {
    return { offer: null, hasHome: false };
  }
  return { hasHome: false, offer: { volumeId: book.id, alone: true, rows } };
}

/** The set that the book is a volume of, unless the family has all of it. */
async function homeOffer(visit: Visit, book: Book): Promise<Found | null> {
  const { id, kind, parent_id: parentId } = book;
  if (kind !== 'volume' || !parentId || visit.setsOffered.has(parentId)) return null;
  const { guard } = visit;
  const seen = countSeen(visit, parentId);
  const catalog = await guard(setCatalog(parentId));
  if (catalog.length < 2 || !isDue(seen, catalog.length)) return null;
  if (visit.setsOffered.has(parentId)) return null;
  visit.setsOffered.add(parentId);

  const volumes = await guard(listSetShelfState(parentId));
  const live = volumes.filter(({ state }) => state === 'live');
  if (live.length >= catalog.length || (await guard(isOnShelf(parentId)))) return null;
  const { book: set } = await guard(bookPreview(parentId));
  const setId = await guard(saveSharedBook(set));
  const others = live.filter((volume) => volume.book.id !== id);
  return {
    volumeId: id,
    alone: !others.some((volume) => foldedHere(volume, parentId)),
    rows: [
      {
        setId,
        title: set.title ?? '',
        total: catalog.length,
        held: live.length,
        cover: set.cover_url ?? catalog[0]?.cover_url ?? null,
      },
    ],
  };
}

async function findOffer(visit: Visit, bookId: string) {
  const book = await visit.guard(getBook(bookId));
  // The book is already filed, in a set or as one that stands alone.
  if (!book || (await visit.guard(getShelfSetId(book.id)))) return null;
  const { offer, hasHome } = await memberOffer(visit, book);
  for (const { setId } of offer?.rows ?? []) visit.setsOffered.add(setId);
  const found = offer ?? (hasHome ? await homeOffer(visit, book) : null);
  return found && { ...found, volumeTitle: shownTitle(book) };
}

/** Updates the shown offer after another scan: sets that are complete by now leave it. */
async function recountOffer(visit: Visit): Promise<void> {
  const { offer } = visit.get();
  if (!offer) return;
  const rows = await visit.guard(withoutWhole(offer.rows));
  if (visit.get().offer?.volumeId !== offer.volumeId) return;
  visit.put({ offer: rows.length > 0 ? { ...offer, rows } : null });
}

/** After a book was put on the shelf, finds out whether to offer its whole set. */
export async function offerWholeSet(
  visit: Visit,
  bookId: string,
  place: BatchPlace | null,
): Promise<void> {
  const { mode, access } = visit.get();
  if (mode !== 'inventory' || access.isChild) return;
  const offer = await findOffer(visit, bookId).catch(() => null);
  if (visit.closing) return;
  if (offer) visit.put({ offer: { ...offer, place } });
  else await recountOffer(visit).catch(() => undefined);
}

/** The user says that the family has only this volume of the set. */
export async function markOfferAlone(visit: Visit): Promise<void> {
  const { offer } = visit.get();
  visit.put({ offer: null });
  if (!offer) return;
  try {
    await setShelfSetId([offer.volumeId], SET_NONE);
    void sync();
  } catch (error) {
    tellFailure(visit, error);
  }
}

/** The set that was chosen on the offer card, and whose volumes the user picks next. */
export interface SetTarget {
  setId: string;
  title: string;
  volumeId: string;
  /** The card offered several sets. */
  multi: boolean;
  place: BatchPlace | null;
}

function tellAdded(visit: Visit, title: string, count: number): void {
  const sub = currentStrings().setShelf.added(count);
  visit.put({ scanned: visit.get().scanned + count, last: { title, sub } });
}

export async function confirmSetPick(
  visit: Visit,
  { setId, title, volumeId, multi, place }: SetTarget,
  volumeIds: string[],
  whole: boolean,
): Promise<void> {
  try {
    await visit.guard(noteBefore(visit, [setId, ...volumeIds]));
    await visit.guard(shelveSetPick(setId, volumeIds, whole, volumeId, multi));
    for (const id of whole ? [setId, ...volumeIds] : volumeIds) await fileBook(visit, id, place);
    void sync();
    if (visit.closing) return;
    celebrateAdd(visit, title);
    tellAdded(visit, title, volumeIds.length);
  } catch (error) {
    tellFailure(visit, error);
  }
}

const liveVolumes = async (setId: string): Promise<string[]> =>
  (await listSetShelfState(setId)).flatMap(({ state, book }) => (state === 'live' ? book.id : []));

/** Before the set's page opens: notes what is on the shelf, to see afterwards what was added there. */
export async function beginPreview(visit: Visit, setId: string): Promise<void> {
  const { offer } = visit.get();
  const row = offer?.rows.find((one) => one.setId === setId);
  if (!offer || !row) return;
  try {
    // The whole shelf is noted, since this phone may learn only on the set's page which books
    // belong to the set.
    const before = new Set(await visit.guard(listShelfBookIds()));
    visit.preview = { setId, title: row.title, before, place: offer.place };
  } catch (error) {
    tellFailure(visit, error);
  }
}

/** The user is back from the set's page. */
export async function endPreview(visit: Visit): Promise<void> {
  const { preview, guard } = visit;
  visit.preview = null;
  if (!preview) return;
  const { setId, title, before, place } = preview;
  const now = await guard(liveVolumes(setId));
  const added = now.filter((id) => !before.has(id));
  const isShelved = await guard(isOnShelf(setId));
  if (!isShelved && added.length === 0) return;
  for (const id of isShelved ? [setId, ...added] : added) await fileBook(visit, id, place);
  void sync();
  if (visit.closing) return;
  visit.put({ offer: null });
  if (added.length > 0) tellAdded(visit, title, added.length);
}
