import { type CoverTask } from '@/jobs/cover-task';
import { type CheckinIntent } from '@/jobs/owed-readings';

import { makeShot, type ScanShot } from './shot';
import { type Visit } from './visit';

/*
 * Photos, jobs and the user's choices change the list of shots side by side, so each change starts
 * from the newest list.
 */

export const shotById = (visit: Visit, id: string | null): ScanShot | null =>
  [...visit.get().shots, ...visit.get().sought].find((shot) => shot.id === id) ?? null;

/** The scan of a book that has no name yet. */
export const scanOf = (
  visit: Visit,
  of: { isbn: string | null } | { bookId: string | null },
): ScanShot | null =>
  [...visit.get().shots, ...visit.get().sought].find(
    ({ kind, status, isbn, bookId }) =>
      kind === 'scan' &&
      status !== 'done' &&
      ('isbn' in of ? isbn === of.isbn : bookId === of.bookId),
  ) ?? null;

/** Changes a shot. One that has left the list in the meantime doesn't come back. */
export function patchShot(visit: Visit, id: string | null, fields: Partial<ScanShot>): void {
  const shots = visit.get().shots.map((shot) => (shot.id === id ? { ...shot, ...fields } : shot));
  visit.put({ shots });
}

export function removeShot(visit: Visit, id: string | null): void {
  visit.put({ shots: visit.get().shots.filter((shot) => shot.id !== id) });
}

export function addShot(visit: Visit, fields: Parameters<typeof makeShot>[0]): ScanShot {
  const shot = makeShot(fields);
  visit.put({ shots: [...visit.get().shots, shot] });
  return shot;
}

/** How many scanned books still have no name. */
export const countNameless = (shots: ScanShot[]): number =>
  shots.filter(({ kind, status }) => kind === 'scan' && status !== 'done').length;

/** The unidentified book of a scanned barcode, or the one that a cover photo is to identify. */
export const placeholderOf = (shot: ScanShot | null): string | null =>
  (shot?.kind === 'scan' ? shot.bookId : shot?.placeholderId) ?? null;

/** Whether a cover photo was taken for this unidentified book, and hasn't failed to identify it. */
export const isCoverRead = (visit: Visit, bookId: string | null): boolean =>
  visit
    .get()
    .shots.some(
      (shot) => placeholderOf(shot) === bookId && !['unresolved', 'failed'].includes(shot.status),
    );

export const wasLogged = (visit: Visit, ...bookIds: (string | null | undefined)[]): boolean =>
  bookIds.some((id) => id && visit.get().logged.has(visit.idNow(id)));

/** The reading to log once the shot's book is known, unless one of `bookIds` was logged already. */
export const intentOf = (
  visit: Visit,
  shot: ScanShot,
  ...bookIds: (string | null | undefined)[]
): CheckinIntent =>
  shot.intent === 'checkin' && !wasLogged(visit, ...bookIds)
    ? { intent: 'checkin', childId: shot.intentChildId, scanAt: shot.shotAt }
    : {};

/**
 * The task that goes on looking for a cover's book without the page; `foundId` is the book that the
 * cover seems to show.
 */
export function taskOf(visit: Visit, shot: ScanShot, foundId?: string): Omit<CoverTask, 'at'> {
  const { id, uri: photoUri, frame, isbn, shotAt: scanAt, lookup, notThis } = shot;
  const task = { id, jobId: '', photoUri, frame, isbn, scanAt };
  if (!lookup) {
    const forBookId = placeholderOf(shot);
    const intent = intentOf(visit, shot, forBookId, foundId);
    return { ...task, forBookId, placeholderId: forBookId, ...intent };
  }
  return {
    ...task,
    forBookId: null,
    placeholderId: null,
    proposeOnly: true,
    ...(notThis && { notThis, childId: visit.get().childId }),
    ...(notThis?.mode === 'checkin' && { intent: 'checkin' }),
  };
}
