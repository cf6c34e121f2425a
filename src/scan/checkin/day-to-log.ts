import { isRecent } from '@/lib/is-recent';
import { currentStrings } from '@/strings';

import { type Visit } from '../visit/visit';

/** A page that was put away in between is taken up for another reading. */
const PAUSE_MS = 30 * 60_000;

/** The earlier day that the page was opened for; none after a pause: then it logs as any other. */
export const dayToLog = ({ backfill, loggedAt }: Visit): Date | null =>
  isRecent(loggedAt, PAUSE_MS) ? backfill : null;

/** A reading was logged for `day`. True when it is the first one that no longer goes to the page's own day. */
export function noteLogged(visit: Visit, day: Date | null): boolean {
  if (visit.backfill && !day) {
    visit.backfill = null;
    return true;
  }
  // A sheet that lay open for long has kept its day; the next one is for today.
  if (dayToLog(visit)) visit.loggedAt = Date.now();
  return false;
}

export const logsFor = (day: Date): string =>
  currentStrings().scan.backfillFor(day.getMonth() + 1, day.getDate());
