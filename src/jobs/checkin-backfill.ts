import { getMyAccess } from '@/api/access';
import { localDate } from '@/lib/day';
import { addReadingLog, getLatestReadingLogId } from '@/store/reading-logs';

import { type CheckinIntent } from './scan-drafts';
import { celebrateReading } from './slots';

/**
 * Logs the reading that a check-in scan promised, now that its book is known. Nothing when somebody
 * has logged that book since then; returns the id of what it wrote.
 */
export async function backfillCheckin(
  { intent, childId = null, scanAt, at }: CheckinIntent & { at: number },
  bookId: string,
): Promise<string | null> {
  if (intent !== 'checkin') return null;
  try {
    const scanned = new Date(scanAt ?? at);
    const { canLog } = await getMyAccess();
    if (!canLog || (await getLatestReadingLogId(bookId, null, localDate(scanned)))) return null;
    const logId = await addReadingLog(bookId, childId, null, null, scanned, { logged_at: scanned });
    celebrateReading.call(childId).catch(() => undefined);
    return logId;
  } catch (error) {
    console.warn('[checkin]', error);
    return null;
  }
}
