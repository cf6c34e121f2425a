import { scopeGuard } from '@/lib/scope';
import { getBook } from '@/store/books';
import { assignToCatalogSet, getShelfSetId, setIsMine } from '@/store/set-shelving';
import { sync } from '@/sync';

import { homeSetOf, memberSetsOf, setBody } from './set-ask';
import { forgetSetRefs } from './set-refs';

async function follow(bookId: string): Promise<void> {
  const guard = scopeGuard();
  if (await getShelfSetId(bookId)) return;
  const book = await guard(getBook(bookId));
  const sets = book ? await guard(memberSetsOf(book)) : [];
  if (!book || sets.length === 0) return;
  const homeId = homeSetOf(book);
  if (homeId && (await guard(setIsMine(homeId, book.id, true)))) return;

  const owned = await guard(Promise.all(sets.map(({ id }) => setIsMine(id, book.id, false))));
  const [set, another] = sets.filter((_, at) => owned[at]);
  if (!set || another || !(await guard(setBody(set.id)))) return;
  // Somebody may have filed the book while its sets were looked up.
  if (await guard(getShelfSetId(bookId))) return;
  await assignToCatalogSet(set.id, [bookId]);
  forgetSetRefs();
  void sync();
}

/**
 * When a book is new on the shelf, files it in the set that lists it, if the family has just one
 * such set.
 */
export const followSet = (bookId: string): Promise<void> => follow(bookId).catch(() => {});
