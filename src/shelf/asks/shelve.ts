import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { isUnidentified } from '@/lib/book-title';
import { SET_NONE } from '@/lib/shelf-fold';
import { getAwayState } from '@/store/away';
import { setBookLocation } from '@/store/book-places';
import { getBook } from '@/store/books';
import { getDb } from '@/store/db';
import { mustBeThere } from '@/store/gone';
import { type Lender } from '@/store/lenders';
import {
  assignToCatalogSet,
  bringHome,
  setShelfSetId,
  shelveSetVolumes,
} from '@/store/set-shelving';
import { type UiStrings } from '@/strings';
import { sync } from '@/sync';

import { noteChildShelfAdds } from '../batches/outgoing';
import { followSet } from './follow-set';
import { forgetSetRefs } from './set-refs';

/** Tells the user what came onto the shelf; from a child's phone, the parents hear of it, too. */
async function tellShelved(
  bookId: string,
  addedIds: string[],
  title: (t: UiStrings) => string,
): Promise<void> {
  forgetSetRefs();
  await noteChildShelfAdds(addedIds).catch(() => {});
  void sync();
  const [t, book] = await Promise.all([userStrings(), getBook(bookId).catch(() => null)]);
  notify(title(t), {
    tone: 'success',
    detail: book?.title && !isUnidentified(book) ? t.common.bookTitle(book.title) : null,
    route: `/book/${bookId}`,
  });
}

/** Puts a book on the shelf; `alone` keeps it out of every set. */
export async function shelveFromAsk(
  bookId: string,
  lender: Pick<Lender, 'id' | 'name'> | null,
  alone = false,
): Promise<void> {
  const away = await getAwayState(bookId).catch(() => null);
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    if (lender) await mustBeThere('book_locations', lender.id, tx);
    await bringHome(bookId, tx);
    if (alone) await setShelfSetId([bookId], SET_NONE, tx);
    if (lender || away?.lender) await setBookLocation(bookId, lender?.id ?? null, tx);
  });
  if (!alone) void followSet(bookId);
  await tellShelved(bookId, [bookId], (t) =>
    lender ? t.shelfAsk.addedBorrowed(lender.name) : t.addedToShelf,
  );
}

/** Puts the chosen volumes of a set on the shelf. `whole`: the family then has all of the set. */
export async function shelveSetPick(
  setId: string,
  volumeIds: string[],
  whole: boolean,
  /** The volume that the question was about. */
  focusId: string | null,
  /** The user chose this set among several. */
  pinned = false,
): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    await shelveSetVolumes(setId, volumeIds, whole, tx);
    const filed = new Set([...volumeIds, ...(focusId ? [focusId] : [])]);
    await assignToCatalogSet(setId, [...filed], tx);
    if (focusId && pinned) await setShelfSetId([focusId], setId, tx);
  });
  const n = volumeIds.length;
  await tellShelved(setId, whole ? [setId] : volumeIds, (t) =>
    whole || n === 0 ? t.addedToShelf : t.setShelf.added(n),
  );
}
