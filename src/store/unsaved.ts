import { leaveNote, takeNote } from '@/platform/tab-notes';

const NOTE = 'wrenfold-unsaved';

let isClosed = false;

/**
 * Whether this error, or one before it, shows that the library is closed. Safari may close the
 * files of a page that rests for long, and only a new start of the app opens them again.
 */
export function seesClosed(error: unknown): boolean {
  isClosed ||= String(error).includes('InvalidStateError');
  return isClosed;
}

/**
 * Called when something has failed. If the library is closed, the app is about to restart, and an
 * error on the screen would vanish with the page: so the next start tells the user.
 */
export function noteUnsaved(): void {
  if (isClosed) leaveNote(NOTE);
}

export const takeUnsaved = (): boolean => takeNote(NOTE);
