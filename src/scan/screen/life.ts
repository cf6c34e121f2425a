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

/** The page is there; what it returns ends the visit, once all that was begun has ended too. */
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
    // What leaves with the page would take the next scan out of the stack.
    visit.leaving = false;
    // Some ways out ask nobody, such as a change of family.
    if (!visit.closing) void handOffPending(visit);
    visit.closing = true;
    // A tapped notice may lead away from an open question: the inbox asks it.
    const asked = visit.get().sheets.sameIsbn?.scan;
    if (asked) leaveScan(asked);
    endKeeping();
    endFollowing();
    // A barcode that was read in the last moment joins the others only now.
    const rest = Promise.allSettled([visit.chain, ...visit.underWay]).then(() => visit.chain);
    void rest.then(visit.end);
    // The other phones learn at once what was shelved, and where it stands.
    void endShelfSession(session, rest)
      .catch(() => undefined)
      .then(() => sync());
  };
}

/** The page is in front; what it returns is called when another one covers it. */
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
