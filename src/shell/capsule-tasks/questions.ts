/*
 * Turns pending wishes, regrouped boxes and scan drafts into capsule tasks that ask the user for
 * something. Each feed subscribes to its source and, on a change, hands `show` either a whole new
 * task or `false` under a fixed id, so the latest report replaces or removes the one before. The
 * function that a feed returns ends its subscription. `feedWishes` differs in that it has to query
 * its data asynchronously after each signal.
 */
import { getCachedChildId, getMyAccess } from '@/api/access';
import { subscribeBoxRegroups } from '@/jobs/box-regroups';
import { subscribeScanDrafts } from '@/jobs/scan-drafts';
import { subscribeLocalData } from '@/store/db';
import { listPendingWishes } from '@/store/wishlist';
import { currentStrings } from '@/strings';
import { openRoute } from '@/ui/open-route';

import { type Feed, pictures, show } from './show-task';

/** Tells parents of the books that a child has asked for, until a parent has answered. */
export const feedWishes: Feed = () => {
  // A look can still be waiting for its data when the feed is stopped. Without this flag it would
  // put the task back afterwards.
  let live = true;
  const look = async () => {
    const [childId, { isManager }, wishes] = await Promise.all([
      getCachedChildId(),
      getMyAccess(),
      listPendingWishes(),
    ]);
    if (!live) return;
    const { capsule: t, common } = currentStrings();
    // `second` only decides the route: one wish opens its book, two or more open the wishlist.
    const [first, second] = wishes;
    show(
      'wish-requests',
      !childId &&
        isManager &&
        !!first && {
          kind: 'confirm',
          title: t.wishReqTask(wishes.length),
          detail: wishes.map(({ title }) => title).join(common.listSep),
          covers: pictures(wishes.map(({ cover_url }) => cover_url)),
          actionLabel: t.wishReqAction,
          onAction: () => openRoute(second ? '/wishlist' : `/book/${first.book_id}`),
        },
    );
  };
  // A failed look leaves the task as it stands until the next change of local data.
  const lookAgain = () => void look().catch(() => undefined);
  lookAgain();
  const stop = subscribeLocalData(lookAgain);
  return () => {
    live = false;
    stop();
  };
};

export const feedBoxes: Feed = () => {
  return subscribeBoxRegroups((boxes) => {
    const { capsule: t, common } = currentStrings();
    const newest = boxes[0];
    show(
      'box-regroup',
      !!newest && {
        kind: 'confirm',
        title: t.boxRegroupTask(boxes.length),
        detail: boxes.map(({ title }) => title).join(common.listSep),
        covers: pictures(boxes.map(({ coverUrl }) => coverUrl)),
        actionLabel: t.goConfirm,
        onAction: () => openRoute(`/book/${newest.bookId}?setIsbn=1`),
      },
    );
  });
};

/** This task has no action: a tap opens the inbox, which shows the drafts as cards. */
export const feedDrafts: Feed = () => {
  return subscribeScanDrafts((drafts) => {
    const t = currentStrings().capsule;
    // Rejected drafts don't count: three drafts with one rejected give `draftsTask(2)`, and if all
    // are rejected, the task goes.
    const open = drafts.filter(({ rejected }) => !rejected);
    show(
      'scan-drafts',
      open.length > 0 && {
        kind: 'confirm',
        title: t.draftsTask(open.length),
        detail: t.draftsDetail,
        covers: pictures(open.map(({ coverUrl, photoUri }) => coverUrl || photoUri)),
        actionLabel: t.goConfirm,
      },
    );
  });
};
