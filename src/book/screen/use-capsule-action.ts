import { isGrownUp } from '@/api/access';
import { buysOtherEdition, primaryBuyUrl } from '@/plan/affiliate';
import { openRoute } from '@/ui/open-route';
import { usePageAction, type PageActionSpec } from '@/ui/use-page-action';

import { approveWish, askToDecline } from '../home/wish-actions';
import { type BookPage } from '../page/book-page';
import { startReading } from '../readings/start-reading';
import { addToShelf } from '../shelve/shelve-actions';

type Action = Omit<PageActionSpec, 'key'>;

/** Where to buy a wished book that isn't at home in any edition. */
function buyUrlOf({ book, onShelf, wished, editions, access }: BookPage): string | null {
  const isMissing = !onShelf && !editions.some((edition) => edition.on_shelf);
  return wished && isMissing && isGrownUp(access) ? primaryBuyUrl(book.buy_links) : null;
}

/** The one thing to do with the book now: answer a wish, buy it, read it, or shelve it. */
function actionOf(page: BookPage): Action | null {
  const { book, onShelf, wishRow, access, canShelve, run, t } = page;
  const { capsule, wishReview } = t;
  const buyUrl = buyUrlOf(page);
  const shelve = () => run(addToShelf);
  // The page may still hold the wish of a book that has come home.
  if (access.isManager && !onShelf && wishRow?.review_status === 'pending') {
    return {
      label: wishReview.approveAction,
      icon: 'check',
      tone: 'accent',
      onPress: () => run(approveWish),
      dismiss: { label: wishReview.decline, icon: 'close', onPress: () => run(askToDecline) },
    };
  }
  if (buyUrl) {
    return {
      label: buysOtherEdition(book.buy_links) ? capsule.actionBuyOther : capsule.actionBuy,
      icon: 'cart',
      tone: 'accent',
      onPress: () => openRoute(buyUrl),
    };
  }
  if (!access.pending && access.perms.log) {
    return {
      label: access.isChild ? capsule.actionCoreadChild : capsule.actionCoread,
      icon: access.isChild ? 'timer' : 'book',
      onPress: () => run(startReading),
      dismiss: canShelve ? { label: capsule.actionShelve, icon: 'plus', onPress: shelve } : null,
    };
  }
  if (!canShelve) return null;
  return { label: capsule.actionShelve, icon: 'plus', tone: 'accent', onPress: shelve };
}

export function useCapsuleAction(page: BookPage): void {
  // Nothing else on the page leads to reading, so no question of the capsule may take this button's
  // place.
  const always = { key: 'book-detail', urgent: true, onPress: () => undefined };
  usePageAction({ ...always, ...actionOf(page) });
}
