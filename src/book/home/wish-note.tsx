/*
 * Shows grown-ups a child's wish that is waiting or was declined, and supplies the texts for the
 * answer that the child's note uses as well. A pending wish gives managers both choices, while
 * others learn that a manager has to decide. A declined one can still be approved by a manager.
 */
import { type ReactElement } from 'react';

import { memberSignature } from '@/api/family-members';
import { IconHeart } from '@/ui/icons';

import { type BookPage } from '../page/book-page';
import { HomeNote } from './home-row';
import { RowIcon } from './row-icon';
import { approveWish, wishingChild } from './wish-actions';

/** What a grown-up answered to a child's wish. */
export function replyLine({ members, wishRow, t }: BookPage): string {
  // A reviewer who isn't among the members leaves no signature to rely on, hence the fallback
  // name.
  const reviewer = members.find(({ id }) => id === wishRow?.reviewed_by);
  const name = memberSignature(reviewer) ?? t.wishReview.replierFallback;
  const note = wishRow?.review_note;
  return note ? t.wishReview.repliedWith(name, note) : t.wishReview.replied(name);
}

export function declineReason({ wishRow, t }: BookPage): string | null {
  const reasons: Record<string, string> = t.wishReview.reasons;
  const reason = wishRow?.review_reason;
  // 'other' says nothing worth showing, and a reason without a text is treated the same way: both
  // give null, and the title is built without a reason.
  return reason && reason !== 'other' ? (reasons[reason] ?? null) : null;
}

/** A child's wish, for the grown-ups. */
export function wishNote(page: BookPage): ReactElement | null {
  const { access, onShelf, wishRow, sheets, run, t } = page;
  const { wishReview } = t;
  // Children have their own version of this in the shelf note, and a book on the shelf has settled
  // the wish.
  if (access.isChild || onShelf) return null;
  if (wishRow?.review_status === 'pending') {
    const title = wishReview.requestTitle(wishingChild(page) ?? '');
    if (!access.isManager)
      return (
        <HomeNote
          key="request"
          icon={<RowIcon of={IconHeart} lit />}
          title={title}
          text={wishReview.waitManager}
        />
      );
    return (
      <HomeNote
        key="request"
        icon={<RowIcon of={IconHeart} lit />}
        title={title}
        extraAction={wishReview.decline}
        onExtraAction={() => sheets.open('decline')}
        action={wishReview.approve}
        onAction={() => run(approveWish)}
      />
    );
  }
  // An approved wish, or none at all, needs no answer and gets no note.
  if (wishRow?.review_status !== 'declined') return null;
  return (
    <HomeNote
      key="request"
      icon={<RowIcon of={IconHeart} />}
      title={wishReview.declinedChild(declineReason(page))}
      text={replyLine(page)}
      action={access.isManager ? wishReview.changeToApprove : null}
      onAction={() => run(approveWish)}
    />
  );
}
