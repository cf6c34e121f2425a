/*
 * Writes down what the check-in sheet holds and then leads on, either to the next scan or to the
 * guided reading. `submitCheckin` closes the sheet first, logs one reading per picked volume in a
 * single transaction, and opens the sheet again if that fails. Only after the write come the
 * photos, the reaction, the streak and the banner, whose failures don't undo the reading. Ids go
 * through `visit.idNow` before they are stored or opened, since a sync may have replaced them.
 */
import { type Href } from 'expo-router';

import { saveCoverSample } from '@/api/book-photos';
import { notify } from '@/capsule';
import { afterReading } from '@/log/after-reading';
import { skipReaction } from '@/log/reaction/ask';
import { loadStreakState } from '@/milestones/milestones';
import { feelLightImpact } from '@/platform/haptics';
import { type Book, getBook } from '@/store/books';
import { getDb } from '@/store/db';
import { saveReadingFeedback } from '@/store/reactions';
import { addReadingLog } from '@/store/reading-logs';
import { currentStrings } from '@/strings';
import { shownTitle } from '@/strings/shown-title';

import { relayNotice, showBanner, tellFailure } from '../camera/tell';
import { replaceScan } from '../visit/leave';
import { closeSheet, openSheet } from '../visit/sheets';
import { type CheckinConfirm, type CheckinForm } from '../visit/state';
import { type Visit } from '../visit/visit';
import { logsFor, noteLogged } from './day-to-log';

/** `stay` scans the next book, `read` opens the guided reading of this one. */
export type CheckinHow = 'stay' | 'read';

/**
 * Keeps the order of the picks and drops an id that isn't among the volumes.
 */
const pickedVolumes = ({ volumes }: CheckinConfirm, { picks }: CheckinForm): Book[] =>
  picks.flatMap((id) => volumes.find((volume) => volume.id === id) ?? []);

/** Several volumes share the time, but each gets at least one minute. */
export const minutesEach = (minutes: number | null, volumes: number): number | null =>
  minutes && volumes > 1 ? Math.max(1, Math.round(minutes / volumes)) : minutes;

/** The one book about which the sheet may ask how the child liked it. */
export function reactionTarget(confirm: CheckinConfirm | null, form: CheckinForm): string | null {
  // One reaction can't be split among several volumes. One pick is asked about itself, no pick
  // about the book of the sheet.
  if (!confirm || form.picks.length > 1) return null;
  return form.picks[0] ?? confirm.book.id;
}

const warn = (failure: unknown) => console.warn('[checkin]', failure);

/** Logs a reading of each book; if one fails, none is logged. */
async function writeLogs(
  visit: Visit,
  books: Book[],
  day: Date | null,
  form: CheckinForm,
): Promise<string> {
  const { childId } = visit.get();
  const minutes = minutesEach(form.duration, books.length);
  const db = await visit.guard(getDb());
  let logId = '';
  // Everything is written through `tx`; a write past it would survive when a later volume fails.
  await db.withTransaction(async (tx) => {
    for (const { id } of books) {
      const bookId = visit.idNow(id);
      const options = { mode: form.mode };
      // Ends up as the id of the last reading, which is the only one wherever a reaction is kept.
      logId = await addReadingLog(bookId, childId, minutes, null, day, options, tx);
    }
  });
  // Reached only when all readings are written, so a failed try leaves the visit as it was.
  const logged = new Set([...visit.get().logged, ...books.map(({ id }) => id)]);
  visit.put({ logged, last: null });
  return logId;
}

/** Whether this reading, written down for an earlier day, can still mend the child's streak. */
async function canBridge(visit: Visit, day: Date | null): Promise<boolean> {
  const { logged, childId } = visit.get();
  // Only the first reading of a visit is looked at, and only for an earlier day. If the streak
  // can't be loaded, the answer is no.
  if (!day || logged.size > 0) return false;
  return loadStreakState(childId).then(
    (streak) => streak.canBridge,
    () => false,
  );
}

function titleOf(book: Book, picked: Book[]): string {
  const [one, another] = picked;
  const title = shownTitle(book);
  if (another) return `${title} · ${currentStrings().scan.volumesCount(picked.length)}`;
  return one ? `${title} · ${one.title}` : title;
}

/** The photos by which the volumes were found may become their covers. */
function keepVolumePhotos(picked: Book[], { photos }: CheckinForm): void {
  // With one volume picked, a photo that matched none of the picks goes to that volume. With
  // several, or with none, such a photo is dropped.
  const only = picked.length === 1 ? picked[0]!.id : null;
  for (const { base64, volumeId } of photos) {
    const bookId = picked.some(({ id }) => id === volumeId) ? volumeId : only;
    if (bookId) saveCoverSample(bookId, base64, 'volume_shot').catch(() => undefined);
  }
}

export async function submitCheckin(
  visit: Visit,
  how: CheckinHow,
  /** The child's reaction was asked for. */
  asksReaction: boolean,
): Promise<void> {
  const confirm = visit.get().sheets.checkin;
  if (!confirm) return;
  const { form, childId } = visit.get();
  const picked = pickedVolumes(confirm, form);
  void closeSheet(visit, 'checkin');
  let logId: string;
  // Has to be asked before `writeLogs`, which fills `logged` and may itself close the gap in the
  // streak.
  const bridges = await canBridge(visit, confirm.day);
  try {
    const books = picked.length > 0 ? picked : [confirm.book];
    logId = await writeLogs(visit, books, confirm.day, form);
  } catch (error) {
    tellFailure(visit, error);
    // The form wasn't touched, so the sheet comes back with its values. If the page is gone or
    // closing, nothing is opened.
    if (visit.live() && !visit.closing) openSheet(visit, 'checkin', confirm);
    return;
  }
  const isBackToday = noteLogged(visit, confirm.day);
  keepVolumePhotos(picked, form);
  const target = asksReaction && childId ? reactionTarget(confirm, form) : null;
  if (target) await keepReaction(logId, visit.idNow(target), childId, form, how).catch(warn);
  afterReading(childId, { withBadges: how === 'stay' });
  // Loaded again, now with the new reading in it. A streak is only called mended from 2 days on.
  const streak = bridges ? await loadStreakState(childId).catch(() => null) : null;
  const mended = streak && streak.current >= 2 ? streak.current : null;
  if (how === 'read') {
    if (mended) tellMended(mended, false);
    const read = picked.length === 1 ? picked[0]! : confirm.book;
    openReading(visit, visit.idNow(read.id), logId, form);
    return;
  }
  feelLightImpact();
  const { scan: t } = currentStrings();
  // Silent, because the banner below says the same words.
  if (mended) tellMended(mended, true);
  // The book may have got its name while the sheet was open.
  const book = (await getBook(visit.idNow(confirm.book.id)).catch(() => null)) ?? confirm.book;
  showBanner(visit, mended ? t.backfillBridged(mended) : t.logged(titleOf(book, picked)));
  if (isBackToday) relayNotice(visit, logsFor(new Date()));
}

async function keepReaction(
  logId: string,
  bookId: string,
  childId: string | null,
  { reaction, tags }: CheckinForm,
  how: CheckinHow,
): Promise<void> {
  // A missing answer counts as skipped only for `stay`; on the way to the guided reading nothing
  // is noted.
  if (reaction) await saveReadingFeedback(logId, { reaction, reason_tags: tags });
  else if (how === 'stay') await skipReaction(bookId, childId);
}

function tellMended(days: number, silent: boolean): void {
  const text = currentStrings().scan.backfillBridged(days);
  notify(text, { tone: 'success', route: '/(tabs)/logs', silent });
}

/** The guided reading takes the place of the camera. */
function openReading(visit: Visit, bookId: string, logId: string, { mode }: CheckinForm): void {
  // Without a chosen mode the address leaves it out rather than passing an empty one.
  const how = mode ? `&mode=${mode}` : '';
  replaceScan(visit, `/coread/${bookId}?logId=${logId}${how}` as Href);
}
