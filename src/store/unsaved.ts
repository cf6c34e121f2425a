import { leaveNote, takeNote } from '@/platform/tab-notes';

const NOTE = 'wrenfold-unsaved';

let isClosed = false;

/** Safari may close the files of a page that rests for long; only a new start opens them again. */
export function seesClosed(error: unknown): boolean {
  isClosed ||= String(error).includes('InvalidStateError');
  return isClosed;
}

/** Something has failed. Where the page is about to go, the next start tells. */
export function noteUnsaved(): void {
  if (isClosed) leaveNote(NOTE);
}

export const takeUnsaved = (): boolean => takeNote(NOTE);
