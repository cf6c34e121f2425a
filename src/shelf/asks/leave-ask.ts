import { onLocalScopeWiped } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { getAwayState, shelfPresence } from '@/store/away';
import { type Book, getBook } from '@/store/books';
import { listLogsForBook } from '@/store/reading-logs';
import { listAllVolumes } from '@/store/sets';

import { isChildDevice } from '../child-device';
import { homeSetOf, loadSetAsk, type SetAsk } from './set-ask';

const asks = listenerSet<[bookId: string]>();

/** The user leaves the page of a book that may belong on the shelf. */
export const requestLeaveAsk = asks.call;
export const subscribeLeaveAsk = asks.add;

/** What the user has said no to is not asked again until the app starts anew. */
const declined = new Set<string>();
onLocalScopeWiped(() => declined.clear());

export const noteShelfDeclined = (...ids: string[]): void => ids.forEach((id) => declined.add(id));
export const shelfDeclined = (...ids: string[]): boolean => ids.some((id) => declined.has(id));

/** What is missing on the shelf: the book, or the set that it is a volume of. */
export async function shelfAskTarget(book: Book): Promise<string> {
  const setId = homeSetOf(book);
  return setId && !(await shelfPresence(setId)) ? setId : book.id;
}

/** Whether to ask for a place on the shelf. A book that was read before stayed off it on purpose. */
export async function shelfAskDue(
  targetId: string,
  bookId: string,
  /** Readings that were written just now. */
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

export interface LeaveAsk {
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
  // It may have been on its way there when the page was left.
  if (await shelfPresence(target)) return null;
  return { book, target: set?.setId ?? book.id, set };
}
