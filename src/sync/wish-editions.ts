/*
 * Replaces the saved list of wishes' other editions with the service's answer and, if asked to
 * announce, notifies about wishes that are new in it. The saved list is read both before and after
 * the save, so the order of these calls matters.
 */
import { wishlistOtherEditions } from '@/api/books';
import { isGuestNow } from '@/api/guest';
import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { currentScopeEpoch } from '@/lib/scope';
import { getBook } from '@/store/books';
import { saveWishEditions, wishOtherEditions } from '@/store/wish-editions';
import { hasUnshelvedWishes } from '@/store/wishlist';

const MOST = 3;

/**
 * Asks the service which wished books are at home in another edition. Returns whether the answer
 * has changed.
 */
export async function refreshWishEditions({ announce }: { announce: boolean }): Promise<boolean> {
  if (isGuestNow()) return false;
  if (!(await hasUnshelvedWishes())) return saveWishEditions([]);
  const epoch = currentScopeEpoch();
  const before = announce ? await wishOtherEditions() : null;
  const answer = await wishlistOtherEditions();
  // The scope may change while the request runs; the answer then belongs to the former scope and
  // must be dropped before the save.
  if (epoch !== currentScopeEpoch()) return false;
  const changed = await saveWishEditions(answer?.items ?? []);
  if (!changed || !before) return changed;

  // If A was saved before and A and B are now, only B is announced.
  const found = [...(await wishOtherEditions())].filter(([wished]) => !before.has(wished));
  if (found.length === 0) return changed;
  const { capsule: texts } = await userStrings();
  for (const [wished, edition] of found.slice(0, MOST)) {
    const book = await getBook(wished).catch(() => null);
    if (!book) continue;
    notify(texts.wishOtherEdition(book.title), {
      detail: texts.wishOtherEditionDetail(edition.title),
      tone: 'success',
      route: `/book/${edition.id}`,
    });
  }
  return changed;
}
