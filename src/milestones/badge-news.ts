/*
 * Sends one inbox message for a whole batch of new badges, however many there are, with a link
 * that opens the last of them.
 */
import { notify } from '@/capsule';
import { currentStrings } from '@/strings';

import { type EarnedBadge } from './badge';
import { badgeTitle } from './badge-texts';

/** Puts new badges into the inbox. With `loud`, the capsule also shows them at once. */
export function inboxMilestones(
  badges: EarnedBadge[],
  childName: string | null = null,
  childId: string | null = null,
  loud = false,
): void {
  // The last entry is taken as the newest, so callers must pass the badges oldest first. An empty
  // list sends nothing.
  const newest = badges.at(-1);
  if (!newest) return;
  const t = currentStrings();
  const titles = badges.map((badge) => badgeTitle(t, badge));
  const all = titles.join(t.milestones.sep);
  const child = childId ? `&child=${encodeURIComponent(childId)}` : '';
  const single = badges.length === 1;
  notify(single ? titles[0] : t.milestones.receiptMany(badges.length), {
    detail: single
      ? t.milestones.receiptDetail(childName)
      : childName
        ? t.milestones.receiptManyDetail(childName, all)
        : all,
    tone: 'success',
    route: `/milestones?badge=${encodeURIComponent(newest.id)}${child}`,
    silent: !loud,
  });
}
