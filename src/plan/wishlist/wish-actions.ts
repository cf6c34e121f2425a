import { notify } from '@/capsule';
import { followSet } from '@/shelf/asks/follow-set';
import { forgetSetRefs } from '@/shelf/asks/set-refs';
import { noteChildShelfAdds } from '@/shelf/batches/outgoing';
import { shelveSetVolumes } from '@/store/set-shelving';
import { listMissingVolumes } from '@/store/sets';
import { dismissWishlistMatch } from '@/store/wish-editions';
import { type WishShelfMatch } from '@/store/wish-matches';
import { removeWishlistMany, repointWishlist, type WishItem } from '@/store/wishlist';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';
import { isSure } from '@/ui/questions';

/**
 * Puts a wished book on the shelf, a set with all its volumes. The wish stays, and shows from now
 * on that the book is at home.
 */
export async function shelveWish({ book_id: id }: WishItem, isChild: boolean): Promise<void> {
  const missing = (await listMissingVolumes(id)).map(({ book }) => book.id);
  await shelveSetVolumes(id, missing, true);
  forgetSetRefs();
  if (!isChild) void followSet(id);
  await noteChildShelfAdds([id]).catch(() => undefined);
  void sync();
}

export async function removeWishIfSure(item: WishItem): Promise<void> {
  const { wishlistPage: t } = currentStrings();
  const title = t.removeTitle(item.title);
  if (!(await isSure({ title, label: t.removeOk, kind: 'destructive' }))) return;
  await removeWishlistMany([item.book_id]);
  void sync();
}

/** Removes the wishes if the user agrees. Answers whether they are gone. */
export async function removeWishesIfSure(items: readonly WishItem[]): Promise<boolean> {
  const { wishlistPage: t, common } = currentStrings();
  const title = t.removeManyTitle(items.length);
  const sure = await isSure({ title, label: t.removeOk, kind: 'destructive' });
  if (!sure) return false;
  await removeWishlistMany(items.map(({ book_id }) => book_id));
  notify(t.removedMany(items.length), {
    tone: 'info',
    detail: items.map((item) => common.bookTitle(item.title)).join(''),
    route: '/wishlist',
  });
  void sync();
  return true;
}

/** Moves the wish to the book on the shelf: the user has said that both are the same work. */
export async function confirmSameWork(match: WishShelfMatch): Promise<void> {
  await repointWishlist(match.wishBookId, match.shelfBookId);
  notify(currentStrings().wishlistPage.matchDoneToast(match.wishTitle), {
    tone: 'success',
    route: `/book/${match.shelfBookId}`,
  });
  void sync();
}

export const dismissSameWork = ({ wishBookId, shelfBookId }: WishShelfMatch): Promise<void> =>
  dismissWishlistMatch(wishBookId, shelfBookId);
