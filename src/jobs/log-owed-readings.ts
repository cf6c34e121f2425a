import { getMyPerms } from '@/api/access';
import { isUnidentified } from '@/lib/book-title';
import { localDate, localDateTime } from '@/lib/day';
import { inTurn } from '@/lib/in-turn';
import { scopeGuard } from '@/lib/scope';
import { getAwayState, getOffShelfBookIds } from '@/store/away';
import { addReadingLog, getLatestReadingLogOwner } from '@/store/reading-logs';

import { latestBook } from './latest-book';
import { onSynced } from './on-synced';
import {
  type CheckinIntent,
  moveOwedReadings,
  owedReadings,
  type OwedReading,
  oweReading,
} from './owed-readings';
import { listScanDrafts } from './scan-drafts';
import { celebrateReading } from './slots';

/** Logs a promised reading, unless the book has one from the day of the scan or from a later day. */
async function log({ bookId, childId, scanAt, signer }: OwedReading): Promise<string | null> {
  const scanned = new Date(scanAt);
  // Only the right to log counts. `canLog` also needs a child on this phone, and there may be none
  // yet when the family has just become part of another one.
  const { log: mayLog } = await getMyPerms();
  const there = await getLatestReadingLogOwner(bookId, null, localDate(scanned));
  // This very scan may be logged already, by the phone that heard the book's name first.
  if (there) return there.read_at === localDateTime(scanned) ? there.id : null;
  if (!mayLog) return null;
  const options = { logged_at: scanned, signer };
  const logId = await addReadingLog(bookId, childId, null, null, scanned, options);
  celebrateReading.call(childId).catch(() => undefined);
  return logId;
}

const logging = inTurn();

/** Logs what is owed for a book that has its name now; returns the id of the last such reading. */
async function logOwed(bookId: string): Promise<string | null> {
  const guard = scopeGuard();
  let logId: string | null = null;
  for (const reading of await owedReadings.list()) {
    if (reading.bookId !== bookId) continue;
    logId = (await guard(log(reading))) ?? logId;
    await owedReadings.take(reading);
  }
  return logId;
}

/** Logs the reading that a scan promised, now that the user has said which book it was. */
export async function logPromised(
  { at, scanAt = at, ...promise }: CheckinIntent & { at: number },
  bookId: string,
): Promise<string | null> {
  const guard = scopeGuard();
  // In one turn: otherwise a sync that ends in between may log the reading first, and the caller
  // doesn't get its id.
  return guard(
    logging(async () => {
      await guard(oweReading(bookId, { ...promise, scanAt }));
      return logOwed(bookId).catch((error) => {
        console.warn('[checkin]', error);
        return null;
      });
    }),
  );
}

/**
 * Whether the book was taken off the shelf because it had been added by mistake. Its promised
 * readings are not logged then.
 */
const isTakenBack = async (bookId: string): Promise<boolean> =>
  (await getOffShelfBookIds([bookId])).has(bookId) && !(await getAwayState(bookId));

/** Logs the readings that were promised for books which have their names by now, whoever named them. */
async function logNamed(): Promise<void> {
  const guard = scopeGuard();
  const asked = (await listScanDrafts()).filter(({ kind }) => kind === 'pick');
  const owed = new Set((await owedReadings.list()).map(({ bookId }) => bookId));
  for (const bookId of owed) {
    if (asked.some((draft) => draft.bookId === bookId)) continue;
    const book = await guard(latestBook(bookId));
    if (book === undefined || (book && isUnidentified(book))) continue;
    if (!book || (await guard(isTakenBack(book.id)))) {
      await owedReadings.change((all) => all.filter((reading) => reading.bookId !== bookId));
      continue;
    }
    await guard(moveOwedReadings(bookId, book.id));
    await guard(logging(() => logOwed(book.id)));
  }
}

/** Logs promised readings at once. By itself this happens after every sync. */
export const logOwedReadings = (): Promise<void> => owedReadings.tick(logNamed);

onSynced(() => void logOwedReadings());
