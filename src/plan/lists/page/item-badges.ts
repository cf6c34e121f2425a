import { type Child } from '@/store/children';
import { type ListItem } from '@/store/list-items';
import { type UiStrings } from '@/strings';

import { facts } from '../list-facts';

export interface Badge {
  label: string;
  accent?: boolean;
}

/** What stands below the title of a book. */
export function itemMeta(item: ListItem, { bookLists, wishlistPage }: UiStrings): string {
  const { read_age: alone, listen_age: listening } = item;
  return facts([
    item.author,
    alone
      ? bookLists.readAge(alone.min, alone.max)
      : listening && wishlistPage.fitBase(listening.min, listening.max),
  ]);
}

/** `nextOf`: the name of the child whose next book it is. */
export function itemBadges(
  item: ListItem,
  kids: readonly Child[],
  nextOf: string | null,
  isManager: boolean,
  { bookLists: t, wishReview, lanes }: UiStrings,
): Badge[] {
  const badges: Badge[] = [];
  if (item.on_shelf) badges.push({ label: t.inShelf });
  if (item.state === 'done') badges.push({ label: t.read });
  if (item.state === 'reading') badges.push({ label: t.reading, accent: true });
  if (item.state === 'missing') {
    const asks = kids.find(({ id }) => id === item.wish_child_id)?.name ?? wishReview.childFallback;
    if (item.wished) badges.push({ label: t.wished });
    else if (item.wish_pending)
      badges.push({ label: wishReview.tagPending(asks, isManager), accent: true });
    else if (item.wish_status === 'declined') badges.push({ label: wishReview.tagDeclined });
  }
  if (nextOf !== null) badges.push({ label: lanes.kidNextBadge(nextOf), accent: true });
  return badges;
}

/** The one badge that a child sees on a book; null for a missing one that nobody has wished for. */
export function childBadge(item: ListItem, { bookLists: t, wishReview }: UiStrings): Badge | null {
  switch (item.state) {
    case 'reading':
      return {
        label: item.max_page ? t.childReading(item.max_page, item.pages) : t.reading,
        accent: true,
      };
    case 'done':
      return { label: t.childDone };
    case 'have':
      return { label: t.childHave };
    case 'missing':
      if (item.wish_pending) return { label: t.childPending, accent: true };
      if (item.wished) return { label: t.wished };
      if (item.wish_status !== 'declined') return null;
      return { label: declinedText(item, wishReview) };
  }
}

/** Tells a child that its wish was declined, and why. */
export const declinedText = (
  { wish_reason: reason }: ListItem,
  t: UiStrings['wishReview'],
): string => t.declinedChild(reason && reason !== 'other' ? t.reasons[reason] : null);

/** What a child can do with a book, besides looking at it. */
export function childOffer(item: ListItem): 'continue' | 'start' | 'want' | 'askAgain' | null {
  if (item.state === 'reading') return 'continue';
  if (item.state === 'have') return 'start';
  if (item.state === 'done' || item.wished) return null;
  if (item.wish_status === 'declined') return 'askAgain';
  return item.wish_status === null ? 'want' : null;
}
