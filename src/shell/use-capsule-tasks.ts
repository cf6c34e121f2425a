/*
 * Turns the state of background jobs, syncs, wishes, boxes and scan drafts into tasks of the
 * capsule. On mount, each feed subscribes to its source. Whenever the source reports, the feed
 * builds either a task or `false` and hands it to `show` under a fixed id. The feeds share no
 * state with each other, and each returns a function that ends its subscription at unmount.
 */
import { useEffect } from 'react';

import { getCachedChildId, getMyAccess } from '@/api/access';
import { type CapsuleTask, notify, removeTask, upsertTask } from '@/capsule';
import { subscribeBoxRegroups } from '@/jobs/box-regroups';
import { clearFailures, subscribeJobs } from '@/jobs/enrich-queue';
import { subscribeScanDrafts } from '@/jobs/scan-drafts';
import { subscribeLocalData } from '@/store/db';
import { listPendingWishes } from '@/store/wishlist';
import { currentStrings } from '@/strings';
import { subscribeSync, sync } from '@/sync';
import { openRoute } from '@/ui/open-route';

type Stop = () => void;

/** What runs or waits in the background is told by the capsule, as long as that is drawn. */
export function useCapsuleTasks(): void {
  useEffect(() => {
    const stops = FEEDS.map((feed) => feed());
    return () => stops.forEach((stop) => stop());
  }, []);
}

/** The task stands while there is something to say. */
function show(id: string, task: Omit<CapsuleTask, 'id'> | false): void {
  // Callers write `condition && {...}`, so a condition that no longer holds arrives as `false` and
  // takes the task away. A feed therefore needs no memory of whether its task is up.
  if (task) upsertTask({ id, ...task });
  else removeTask(id);
}

/**
 * Gaps are dropped before the cut: `['a', null, 'b', 'c', 'd']` gives a, b and c, not just a and
 * b.
 */
const pictures = (covers: (string | null)[]): string[] =>
  covers.filter((cover): cover is string => !!cover).slice(0, 3);

function feedAnalyses(): Stop {
  // How many failures have been announced. The source reports the whole list each time, so with
  // `told` at 1 and three failures, only the last two are fresh. An emptied list sets it back to
  // 0, and the next failure is announced again.
  let told = 0;
  return subscribeJobs(({ pending, current, failures }) => {
    const { capsule: t, common } = currentStrings();
    show(
      'jobs',
      pending.length > 0 && {
        kind: 'busy',
        title: t.jobsTask(pending.length),
        detail: current ? t.jobsBook(current.label) : t.jobsDetail,
      },
    );

    const fresh = failures.slice(told);
    told = failures.length;
    if (fresh.length > 0) {
      // Title and detail cover all failures, but a route is given only if exactly one is fresh,
      // since one notice can't lead to several books.
      notify(t.failuresTask(failures.length), {
        tone: 'error',
        unread: true,
        detail: failures.map(({ label }) => label).join(common.listSep),
        route: fresh.length === 1 ? `/book/${fresh[0]!.bookId}` : null,
      });
    }
    show(
      'job-failures',
      failures.length > 0 && {
        kind: 'busy',
        quiet: true,
        title: t.failuresTask(failures.length),
        detail: failures
          .map(({ label, message }) => `${label}${common.colon}${message}`)
          .join(' · '),
        actionLabel: t.inboxClear,
        onAction: clearFailures,
      },
    );
  });
}

function feedSync(): Stop {
  return subscribeSync(({ running, catchingUp, pendingCount }) => {
    const t = currentStrings().capsule;
    if (running && catchingUp) {
      show('sync-catchup', { kind: 'busy', title: t.catchUpTask, detail: t.catchUpDetail });
    } else {
      removeTask('sync-catchup', { immediate: true });
    }
    // Waiting changes are told only between syncs: with three pending, the task goes when a sync
    // starts, and returns if some are still left after it.
    show(
      'sync',
      pendingCount > 0 &&
        !running && {
          kind: 'busy',
          quiet: true,
          title: t.syncTask(pendingCount),
          detail: t.syncDetail,
          actionLabel: t.open,
          onAction: () => void sync(),
        },
    );
  });
}

/** What the children wish for waits for a parent's answer. */
function feedWishes(): Stop {
  let live = true;
  const look = async () => {
    const [childId, { isManager }, wishes] = await Promise.all([
      getCachedChildId(),
      getMyAccess(),
      listPendingWishes(),
    ]);
    // The feed may have been stopped during the wait. Without this check, a late answer would put
    // the task up again.
    if (!live) return;
    const { capsule: t, common } = currentStrings();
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
          // `second` only tells whether there is more than one wish: a single one opens its book,
          // several open the list.
          onAction: () => openRoute(second ? '/wishlist' : `/book/${first.book_id}`),
        },
    );
  };
  // If a look fails, the task stays as it was until the local data changes again.
  const lookAgain = () => void look().catch(() => undefined);
  lookAgain();
  const stop = subscribeLocalData(lookAgain);
  return () => {
    live = false;
    stop();
  };
}

function feedBoxes(): Stop {
  return subscribeBoxRegroups((boxes) => {
    const { capsule: t, common } = currentStrings();
    // Undefined if there are no boxes, which `!!newest` turns into the `false` that removes the
    // task.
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
}

/** Without an action of its own: the inbox opens, which shows the drafts as cards. */
function feedDrafts(): Stop {
  return subscribeScanDrafts((drafts) => {
    const t = currentStrings().capsule;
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
}

const FEEDS: (() => Stop)[] = [feedAnalyses, feedSync, feedWishes, feedBoxes, feedDrafts];
