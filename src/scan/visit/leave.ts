import { type Href, router } from 'expo-router';

import { dropCoverTask } from '@/jobs/cover-jobs';
import { within } from '@/lib/within';
import { currentStrings } from '@/strings';
import { leavePage } from '@/ui/leave-page';

import { isAnyBorrowed, undoMoves } from '../places/file-book';
import { handOffPending } from './hand-off';
import { askGuarded } from './tell';
import { type Visit } from './visit';

/** The page shows nothing more: the inbox and the background take over what is unfinished. */
function endVisit(visit: Visit): Promise<void> | null {
  if (visit.closing) return null;
  visit.closing = true;
  return handOffPending(visit);
}

/**
 * Opens a page that the scan has led to. The scan screen takes itself out from under it, unless it
 * still has to ask about books that were moved.
 */
export function openPageFrom(visit: Visit, to: Href): void {
  if (visit.get().moved.size > 0) {
    router.push(to);
    return;
  }
  void endVisit(visit);
  visit.leaving = true;
  router.push(to);
}

/** Another page takes the camera's place. */
export function replaceScan(visit: Visit, to: Href): void {
  void endVisit(visit);
  router.replace(to);
}

/** Opens the page of the scanned book, which offers to put it on the shelf when the user leaves. */
export function landOnBook(visit: Visit, bookId: string, scanned?: string | null): void {
  const id = visit.idNow(bookId);
  const params = { id, askLeave: '1', ...(scanned && { scanned }) };
  openPageFrom(visit, { pathname: '/book/[id]', params });
}

/** A user who leaves waits until the results are stored, but no longer than this. */
const STORING_MS = 500;

/**
 * Ends the visit and goes back. If books were moved, the user first says whether they return to
 * their former places.
 */
export async function closeScan(visit: Visit): Promise<void> {
  if (visit.isStoring) return;
  if (!visit.focused) {
    // Going back now would close the page that lies on top.
    visit.onReturn = () => void closeScan(visit);
    return;
  }
  const stored = endVisit(visit);
  if (stored) {
    // Storing comes first: the next page would keep the phone busy, and a user who is done may
    // close the app at once.
    visit.isStoring = true;
    await within(STORING_MS, stored, undefined);
    visit.isStoring = false;
    return closeScan(visit);
  }
  const count = visit.get().moved.size;
  if (count > 0) {
    const { scan: t } = currentStrings();
    // A second tap on the way out must not ask twice.
    visit.isStoring = true;
    const isBorrowed = await isAnyBorrowed(visit).catch(() => false);
    visit.isStoring = false;
    const body = isBorrowed ? t.movedToLender(count) : t.movedBody(count);
    const answer = await askGuarded(visit, t.movedTitle(count), body, [
      { label: t.movedKeep, answer: 'keep', kind: 'cancel' },
      { label: t.movedUndo(count), answer: 'undo' },
    ]);
    if (answer === 'undo') await undoMoves(visit);
    visit.put({ moved: new Map() });
  }
  leavePage();
}

/** The book that the page was opened for has got its name, or turned out to be another one. */
export async function finishIdentified(visit: Visit, bookId: string): Promise<void> {
  // All photos of this visit were taken for this one book, so the other answers are not needed.
  for (const shot of visit.get().shots) void dropCoverTask(shot.id);
  visit.put({ shots: [] });
  const id = visit.idNow(bookId);
  if (id === visit.retire) return closeScan(visit);
  visit.replacedBook = visit.retire;
  openPageFrom(visit, { pathname: '/book/[id]', params: { id } });
}
