/*
 * Carries out the changes to a wish: adding, removing, asking, reminding and answering. Each one
 * awaits its store write first, then shows a receipt and starts a sync without waiting for it.
 * When the wish is no longer in the state the page assumed, reminding and answering throw Gone, so
 * no receipt appears.
 */
import { cancelWatch } from '@/jobs/analysis-watch';
import { scopeGuard } from '@/lib/scope';
import { ask } from '@/platform/dialog';
import { Gone } from '@/store/gone';
import {
  addWishlist,
  getWishRow,
  nudgeWish,
  removeWishlist,
  requestWish,
  reviewWish,
  type WishDeclineReason,
} from '@/store/wishlist';
import { sync } from '@/sync';

import { type BookPage, type LivePage } from '../page/book-page';
import { bookReceipt } from '../page/receipt';

export async function addWish(page: BookPage): Promise<void> {
  const { id, child, params, t } = page;
  // Every origin other than a share is recorded as 'detail'.
  await addWishlist(id, child?.id ?? null, params.via === 'share' ? 'share' : 'detail');
  // Neither awaited nor allowed to fail the action: the wish is stored by now, and a rejected
  // cancel is swallowed.
  cancelWatch(id).catch(() => undefined);
  bookReceipt(page, t.bookHome.wishAdded, { route: '/wishlist' });
  void sync();
}

export async function removeWish(page: BookPage): Promise<void> {
  await removeWishlist(page.id);
  bookReceipt(page, page.t.bookHome.wishRemoved, { tone: 'info' });
  void sync();
}

/** A child asks the grown-ups for the book. */
export async function askWish(page: BookPage): Promise<void> {
  const { id, access, t } = page;
  // Without a child id there is nobody to ask for, so this ends silently, with no receipt.
  if (!access.childId) return;
  await requestWish(id, access.childId);
  bookReceipt(page, t.wishReview.sentToast);
  void sync();
}

export async function remindOfWish(page: BookPage): Promise<void> {
  if (!page.wishRow) throw new Gone();
  await nudgeWish(page.wishRow.id);
  bookReceipt(page, page.t.wishReview.nudgedToast);
  void sync();
}

/** Answers a child's wish. One that was declined can still be granted. */
async function answerWish(
  page: BookPage,
  answer: 'approved' | 'declined',
  reason: WishDeclineReason | null = null,
  note: string | null = null,
): Promise<void> {
  const { id, myUserId, t } = page;
  const from = page.wishRow?.review_status;
  // An already approved wish is not open, so the write below is skipped and the stored status
  // alone decides the outcome.
  const isOpen = from === 'pending' || from === 'declined';
  const isDone = isOpen && (await reviewWish(id, from, answer, reason, note, myUserId));
  // It is no failure if the other parent has given the same answer meanwhile.
  if (!isDone && (await getWishRow(id))?.review_status !== answer) throw new Gone();
  const { approvedToast, declinedToast } = t.wishReview;
  if (answer === 'approved') bookReceipt(page, approvedToast, { route: '/wishlist' });
  else bookReceipt(page, declinedToast);
  void sync();
}

export const approveWish = (page: BookPage): Promise<void> => answerWish(page, 'approved');

export const declineWish = (
  page: BookPage,
  reason: WishDeclineReason | null = null,
  note: string | null = null,
): Promise<void> => answerWish(page, 'declined', reason, note);

/**
 * Null when no listed child matches the wish, so callers supply their own fallback.
 */
export const wishingChild = ({ kids, wishRow }: BookPage): string | null =>
  kids.find(({ id }) => id === wishRow?.child_id)?.name ?? null;

export async function askToDecline(page: LivePage): Promise<void> {
  const { wishReview: t } = page.t;
  const asking = ask({
    title: t.declineAskTitle(page.book.title),
    text: t.declineAskBody(wishingChild(page) ?? t.childFallback),
    buttons: [
      { label: t.declineAskCancel, answer: 'no', kind: 'cancel' },
      { label: t.declineAskReason, answer: 'why' },
      { label: t.decline, answer: 'yes', kind: 'destructive' },
    ],
  });
  const answer = await scopeGuard()(asking);
  // The page may have closed while the dialog was up, so the sheet for the reason needs a check. A
  // plain yes declines without one, and cancelling changes nothing.
  if (answer === 'why' && page.isOpen()) page.sheets.open('decline');
  if (answer === 'yes') await declineWish(page);
}
