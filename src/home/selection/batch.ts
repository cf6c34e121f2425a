import { notify } from '@/capsule';
import { getShelfView, setSetMode } from '@/shelf/view-settings';
import { type AwayReason, getAwayState, markAwayMany } from '@/store/away';
import { getDb } from '@/store/db';
import { createFamilySet, pruneFamilySet } from '@/store/family-sets';
import { setShelfSetId } from '@/store/set-shelving';
import { type UiStrings } from '@/strings';
import { bookIdNow, sync } from '@/sync';

import { type FoldedShelf, type ShelfContent, type ShelfEntry, volumesOf } from '../facts/fold';
import { type JoinTarget } from './set-name-sheet';

/**
 * The ids to take off the shelf. A set of the family's own stands for its books. A set of the
 * catalogue is a book itself, and takes its volumes along.
 */
export const offShelfIds = (items: ShelfEntry[], shelf: FoldedShelf): string[] =>
  items.flatMap(({ id, card }) => (card ? volumesOf(shelf, id).map((book) => book.id) : [id]));

/**
 * The ids of the books that go back to a lender. A set goes back whole if it was borrowed whole;
 * otherwise only its borrowed books do.
 */
export const borrowedIds = (items: ShelfEntry[], shelf: FoldedShelf): string[] =>
  items
    .flatMap((item) => (item.borrowed ? item : volumesOf(shelf, item.id)))
    .flatMap(({ id, borrowed }) => (borrowed ? id : []));

/** The selected books. A selected set stands for all its books on the shelf. */
export const mergeBooks = (items: ShelfEntry[], shelf: FoldedShelf): ShelfEntry[] =>
  items.flatMap((item) => {
    const volumes = item.kind === 'set' ? volumesOf(shelf, item.id) : [];
    return volumes.length > 0 || item.card ? volumes : [item];
  });

/**
 * The sets that the books can join: first the catalogue's set that they all come from, if any of
 * them has left it, then the family's own sets, the picked ones before the others.
 */
export function mergeTargets(
  books: ShelfEntry[],
  picked: ReadonlySet<string>,
  shelf: FoldedShelf,
  { shelfBooks, familySets }: ShelfContent,
): JoinTarget[] {
  const stored = new Map(shelfBooks.map((book) => [book.id, book]));
  const origins = new Set(books.map(({ id }) => stored.get(id)?.parent_id ?? null));
  const [originId] = origins;
  const origin = origins.size === 1 && originId ? shelf.setById.get(originId) : undefined;
  const hasLeft = books.some((book) => book.parent_id !== originId);
  const families = familySets.filter((set) => set.count > 0);
  return [
    ...(origin && !origin.card && hasLeft
      ? [{ ...origin, count: shelf.ownedBySet.get(origin.id) ?? 0 }]
      : []),
    ...families.filter(({ id }) => picked.has(id)),
    ...families.filter(({ id }) => !picked.has(id)),
  ].map(({ id, title, count, cover_url }) => ({ id, title, count, cover_url }));
}

interface Merge {
  books: ShelfEntry[];
  /** The title of the new set, or of the target. */
  title: string;
  target: JoinTarget | null;
}

/**
 * Makes a new set of the books, or adds them to an existing one. Sets of the family's own that
 * become empty are removed.
 */
export async function mergeIntoSet(
  { books, title, target }: Merge,
  { shelfBooks, familySets }: ShelfContent,
  t: UiStrings,
): Promise<void> {
  const ids = books.map(({ id }) => id);
  const moved = new Set(ids);
  const filed = new Set(shelfBooks.filter(({ id }) => moved.has(id)).map((book) => book.set_id));
  const before = familySets.filter((set) => filed.has(set.id) && set.id !== target?.id);

  const db = await getDb();
  const { setId, pruned } = await db.withTransaction(async (tx) => {
    if (target) await setShelfSetId(ids, target.id, tx);
    const result = target?.id ?? (await createFamilySet(title, ids, tx));
    const emptied: string[] = [];
    for (const set of before) if (await pruneFamilySet(set.id, tx)) emptied.push(set.id);
    return { setId: result, pruned: emptied };
  });
  for (const id of pruned) setSetMode(id, getShelfView().sets);

  const isFamilySet = !target || familySets.some((set) => set.id === setId);
  const { joined, created } = t.familySet;
  notify(target ? joined(target.title, books.length) : created(title, books.length), {
    tone: 'success',
    detail: books.map((book) => t.common.bookTitle(book.title)).join(''),
    route: isFamilySet ? `/family-set/${setId}` : `/book/${setId}`,
  });
  sync().catch(() => {});
}

/** The name of the lender, if all of the books went back to the same one. */
async function commonLender(ids: string[]): Promise<string | null> {
  const states = await Promise.all(ids.map((id) => getAwayState(id).catch(() => null)));
  const lenders = new Set(states.map((state) => state?.lender?.name ?? ''));
  return lenders.size === 1 ? [...lenders][0] || null : null;
}

/** Takes selected books off the shelf. A sync may have changed their ids since the selection. */
export async function takeOff(picked: string[], reason: AwayReason, t: UiStrings): Promise<void> {
  const ids = picked.map(bookIdNow);
  await markAwayMany(ids, reason);
  const { doneToast, doneReturned, doneGiven, doneLost } = t.awayBatch;
  const detail = {
    returned: async () => doneReturned(await commonLender(ids)),
    given: () => doneGiven,
    lost: () => doneLost,
  }[reason];
  notify(doneToast(ids.length), {
    tone: 'success',
    detail: await detail(),
    route: '/(tabs)?filter=away',
  });
  sync().catch(() => {});
}
