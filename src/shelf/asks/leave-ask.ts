import { onLocalScopeWiped } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { getAwayState, shelfPresence } from '@/store/away';
import { type Book, getBook } from '@/store/books';
import { listLogsForBook } from '@/store/reading-logs';
import { listAllVolumes } from '@/store/sets';

import { isChildDevice } from '../child-device';
import { homeSetOf, loadSetAsk, type SetAsk } from './set-ask';

const asks = listenerSet<[bookId: string]>();

/** Call this when the user leaves the page of a book that may belong on the shelf. */
export const requestLeaveAsk = asks.call;
export const subscribeLeaveAsk = asks.add;

/**
 * Books and sets that the user has said no to. Until a restart, leaving a book's page doesn't ask
 * about them again.
 */
const declined = new Set<string>();
onLocalScopeWiped(() => declined.clear());

export const noteShelfDeclined = (...ids: string[]): void => ids.forEach((id) => declined.add(id));
export const shelfDeclined = (...ids: string[]): boolean => ids.some((id) => declined.has(id));

/** What is missing on the shelf: the book, or the set that it is a volume of. */
export async function shelfAskTarget(book: Book): Promise<string> {
  const setId = homeSetOf(book);
  return setId && !(await shelfPresence(setId)) ? setId : book.id;
}

/**
 * Whether to ask the user if the book belongs on the shelf. A book that was returned, given away or
 * lost may have come back. Any other that has been read before is kept off the shelf on purpose.
 */
export async function shelfAskDue(
  targetId: string,
  bookId: string,
  /** Readings that were logged just now, and so say nothing about earlier times. */
  exceptLogIds: readonly (string | null | undefined)[],
  enabled: boolean,
): Promise<boolean> {
  if (!enabled || (await shelfPresence(targetId))) return false;
  if (await getAwayState(targetId)) return true;
  const volumes = await listAllVolumes(targetId).catch(() => []);
  const others = new Set([bookId, ...volumes.map(({ id }) => id)]);
  others.delete(targetId);
  const logs = await listLogsForBook(targetId, [...others]);
  return logs.every(({ id }) => exceptLogIds.includes(id));
}

interface LeaveAsk {
  book: Book;
  target: string;
  set: SetAsk | null;
}

export async function loadLeaveAsk(bookId: string): Promise<LeaveAsk | null> {
  const book = await getBook(bookId);
  if (!book) return null;
  const target = await shelfAskTarget(book);
  if (shelfDeclined(bookId, target) || !(await shelfAskDue(target, bookId, [], true))) return null;
  const set = (await isChildDevice()) ? null : await loadSetAsk(book);
  // The book may have reached the shelf in the meantime. Then there is nothing left to ask.
  if (await shelfPresence(target)) return null;
  return { book, target: set?.setId ?? book.id, set };
}
