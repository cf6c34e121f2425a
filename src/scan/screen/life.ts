import { registerCoverJobHandler } from '@/jobs/cover-jobs';
import { leaveScan } from '@/jobs/waiting-scans';
import { beginShelfSession, endShelfSession } from '@/shelf/batches/outgoing';
import { sync } from '@/sync';

import { followNames } from '../barcode/late-names';
import { type PageViews } from '../camera/camera-page';
import { onLookupResult } from '../lookup/lookup-job';
import { endPreview } from '../sets/offer';
import { onCoverResult } from '../shots/cover-job';
import { handOffPending } from '../visit/hand-off';
import { keepCovers } from '../visit/in-hand';
import { inVisit, type Visit } from '../visit/visit';
import { beginVisit } from './begin';

const RETURN_MS = 420;
const LEAVE_MS = 600;

/**
 * The page has opened. Call the returned function when it closes: that ends the visit, once all work
 * is done.
 */
export function pageOpened(visit: Visit, views: PageViews): () => void {
  visit.views = views;
  const session = beginShelfSession().catch(() => null);
  const unregister = registerCoverJobHandler((task, outcome, options) =>
    inVisit(
      visit,
      task.proposeOnly
        ? onLookupResult(visit, task, outcome, options)
        : onCoverResult(visit, task.id, outcome),
    ),
  );
  const endKeeping = keepCovers(visit);
  const endFollowing = followNames(visit);
  void beginVisit(visit).catch(() => undefined);
  return () => {
    unregister();
    clearTimeout(visit.bannerTimer);
    clearTimeout(visit.leaveTimer);
    // Otherwise `leaveStack` would run later, and take the next scan screen out of the stack.
    visit.leaving = false;
    // Some ways off the page don't end the visit first, such as a tapped notification.
    if (!visit.closing) void handOffPending(visit);
    visit.closing = true;
    // A tapped notification may also lead away from the question which book was scanned. The scan
    // is left to the background, so that the inbox asks.
    const asked = visit.get().sheets.sameIsbn?.scan;
    if (asked) leaveScan(asked);
    endKeeping();
    endFollowing();
    // A barcode that was read at the last moment may join the chain only during this wait, so the
    // chain is waited for once more.
    const rest = Promise.allSettled([visit.chain, ...visit.underWay]).then(() => visit.chain);
    void rest.then(visit.end);
    // The other phones learn at once what was shelved, and where it stands.
    void endShelfSession(session, rest)
      .catch(() => undefined)
      .then(() => sync());
  };
}

/** The page comes to the front. Call the returned function when another page covers it. */
export function pageInFront(visit: Visit, leaveStack: () => void): () => void {
  visit.focused = true;
  if (visit.preview) void inVisit(visit, endPreview(visit)).catch(() => undefined);
  const timer = setTimeout(() => {
    const act = visit.onReturn;
    visit.onReturn = null;
    act?.();
  }, RETURN_MS);
  return () => {
    clearTimeout(timer);
    visit.focused = false;
    clearTimeout(visit.leaveTimer);
    if (visit.leaving) visit.leaveTimer = setTimeout(leaveStack, LEAVE_MS);
  };
}
