import { isRecent } from '@/lib/is-recent';
import { currentStrings } from '@/strings';

import { type Visit } from '../visit/visit';

/** A page that was opened for an earlier day logs for now again after this long a pause. */
const PAUSE_MS = 30 * 60_000;

/**
 * The earlier day that the page was opened for. Null after a pause, when it logs for now like any
 * other page.
 */
export const dayToLog = ({ backfill, loggedAt }: Visit): Date | null =>
  isRecent(loggedAt, PAUSE_MS) ? backfill : null;

/**
 * Notes that a reading was logged for `day`. True for the first one that was logged for now on a
 * page that was opened for an earlier day.
 */
export function noteLogged(visit: Visit, day: Date | null): boolean {
  if (visit.backfill && !day) {
    visit.backfill = null;
    return true;
  }
  // A sheet that stayed open through the pause still logs for its earlier day. That doesn't end the
  // pause: the next sheet logs for now.
  if (dayToLog(visit)) visit.loggedAt = Date.now();
  return false;
}

export const logsFor = (day: Date): string =>
  currentStrings().scan.backfillFor(day.getMonth() + 1, day.getDate());
