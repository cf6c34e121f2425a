/*
 * Chooses the note for a book that isn't on the shelf. shelfNote tests the cases from the most
 * specific to the most general: some volumes at home, a book that has left, and then a plain
 * absence, told differently to children and grown-ups. The notes offer putting the book on the
 * shelf to users with the inventory permission. For wishes, the status of the wish row decides the
 * wording and which wish action a tap runs.
 */
import { type ReactElement } from 'react';

import { isRecent } from '@/lib/is-recent';
import { IconHeart, IconShelf } from '@/ui/icons';

import { type BookPage } from '../page/book-page';
import { addToShelf } from '../shelve/shelve-actions';
import { HomeNote } from './home-row';
import { RowIcon } from './row-icon';
import { addWish, askWish, remindOfWish, removeWish, wishingChild } from './wish-actions';
import { declineReason, replyLine } from './wish-note';

/**
 * One day: 24 × 60 × 60 × 1000 milliseconds.
 */
const REMINDED_MS = 86_400_000;

const shelf = (lit = false) => <RowIcon of={IconShelf} lit={lit} />;

/** Says how many volumes of the set are at home, when the set as a whole isn't on the shelf. */
function partialNote({ volumes, allVolumes, access, sheets, t }: BookPage): ReactElement {
  // There must be volumes left to add. With 3 of 5 at home the button appears, with 5 of 5 it
  // doesn't.
  const canAdd = access.perms.inventory && allVolumes.length > volumes.length;
  return (
    <HomeNote
      key="partial"
      icon={shelf(true)}
      title={t.bookHome.setPartial(volumes.length, allVolumes.length)}
      action={canAdd ? t.bookHome.setPartialAdd : null}
      onAction={() => sheets.open('shelveSet', { preselectRest: false })}
    />
  );
}

/**
 * Must be called with away set, as the assertions below rely on it; shelfNote checks that first.
 */
function awayNote(page: BookPage): ReactElement {
  const { away, access, run, t } = page;
  const { awayReturned, awayGiven, awayLost, awayLender, awayBody } = t.bookHome;
  // The reason selects a text function, which then gets the short date, or the empty value if no
  // date is known.
  const left = { returned: awayReturned, given: awayGiven, lost: awayLost }[away!.reason];
  const lender = away!.lender && awayLender(away!.lender.name || t.locationUnnamed);
  return (
    <HomeNote
      key="away"
      icon={shelf()}
      title={[left(away!.at && t.shortDate(away!.at)), lender].filter(Boolean).join(' · ')}
      text={awayBody}
      action={access.perms.inventory ? t.restoreShelf : null}
      onAction={() => run(addToShelf)}
    />
  );
}

/** What a child can do to get the book. */
function childNote(page: BookPage): ReactElement {
  const { wished, wishRow, access, run, t } = page;
  const { wishReview, bookHome, capsule } = t;
  const status = wishRow?.review_status ?? null;
  // A wish without a review status counts as approved, since nobody has to decide on it.
  const approved = status === 'approved' || (wished && !status);
  // Reminding is reserved for the child whose wish it is. A sibling sees the approval but gets no
  // button.
  const isOwn = approved && wishRow?.child_id === access.childId;
  // The stored form "2026-03-01 19:00:00" becomes "2026-03-01T19:00:00", which has no offset and
  // is therefore read as local time. A missing value turns into an empty string and parses to NaN.
  const remindedAt = Date.parse((wishRow?.nudged_at ?? '').replace(' ', 'T'));
  const wasReminded = isOwn && isRecent(remindedAt, REMINDED_MS);

  // These defaults stand when there is no wish at all; the branches below replace them.
  let title: string = bookHome.offShelfTitle;
  let text: string | null = null;
  let wish: string | null = wishReview.askChild;
  if (status === 'declined') {
    title = wishReview.declinedChild(declineReason(page));
    text = replyLine(page);
    wish = wishReview.askAgain;
  } else if (approved) {
    title = wishReview.approvedChild;
    text = wasReminded ? wishReview.nudgedChild : wishReview.nextStepChild;
    // After a reminder the button goes away until the day is over, and the text says that the
    // reminder was sent.
    wish = isOwn && !wasReminded ? wishReview.nudge : null;
  } else if (status === 'pending') {
    title = wishReview.pendingChild;
    wish = null;
  }
  return (
    <HomeNote
      key="offshelf"
      icon={<RowIcon of={IconHeart} lit={status !== 'declined'} />}
      title={title}
      text={text}
      extraAction={wish}
      onExtraAction={() => run(approved ? remindOfWish : askWish)}
      action={access.perms.inventory ? capsule.actionShelve : null}
      onAction={() => run(addToShelf)}
    />
  );
}

function offShelfNote(page: BookPage): ReactElement {
  const { wished, wishRow, access, run, t } = page;
  const { bookHome, wishReview, capsule } = t;
  const reminded = wished ? wishRow?.nudged_at : null;
  // A wish row with a review status already stands for a child's request, so adding a second wish
  // is not offered.
  const mayWish = !wished && !wishRow?.review_status;
  return (
    <HomeNote
      key="offshelf"
      icon={shelf()}
      title={wished ? bookHome.wishedTitle : bookHome.offShelfTitle}
      text={
        reminded &&
        wishReview.nudgedParent(wishingChild(page) ?? capsule.famSomeone, t.shortDate(reminded))
      }
      extraAction={wished ? bookHome.removeWish : mayWish ? bookHome.addWish : null}
      onExtraAction={() => run(wished ? removeWish : addWish)}
      action={access.perms.inventory ? capsule.actionShelve : null}
      onAction={() => run(addToShelf)}
    />
  );
}

/** Says that the book is not on the shelf, and why. */
export function shelfNote(page: BookPage): ReactElement | null {
  const { unidentified, onShelf, held, away, access } = page;
  if (unidentified || onShelf) return null;
  // Held but not on the shelf means that volumes are at home while the set as a whole isn't. This
  // has to come before the away case, or those volumes would go unmentioned.
  if (held) return partialNote(page);
  if (away) return awayNote(page);
  return access.isChild ? childNote(page) : offShelfNote(page);
}
