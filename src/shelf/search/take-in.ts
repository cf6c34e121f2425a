import { getMyAccess } from '@/api/access';
import { bookPreview } from '@/api/books';
import { adoptBook } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBook } from '@/store/catalogue';
import { addWishlist, isWishlisted, requestWish } from '@/store/wishlist';
import { sync } from '@/sync';

import { type FoundCard } from './found-cards';

/** A found book under its id on this phone. */
export interface TakenIn {
  localId: string;
  title: string;
  /** Whether its evaluation is still being written. */
  isEvaluated: boolean;
}

/** Fetches a found book; one that the catalogue lacks is taken in there first. */
export async function takeIn({ bookId, record, source }: FoundCard): Promise<TakenIn> {
  const guard = scopeGuard();
  const { isbn = null, title, author = null, publisher = null, cover_url = null } = record;
  const { cover_sig = null, dd_pid = null } = record;
  const answer = bookId
    ? bookPreview(bookId)
    : adoptBook({ isbn, title, author, publisher, cover_url, cover_sig, source, dd_pid });
  const { book, status } = await guard(answer);
  const localId = await guard(saveSharedBook(book));
  return { localId, title: book.title ?? title, isEvaluated: !!bookId || status === 'ready' };
}

/** Wishes for a book; a child asks its parents, and answers true then. */
export async function wishFor(bookId: string, childId: string | null): Promise<boolean> {
  const { isChild, childId: ownId } = await getMyAccess();
  const asks = isChild && ownId !== null;
  if (!(await isWishlisted(bookId))) {
    if (asks) await requestWish(bookId, ownId);
    else await addWishlist(bookId, childId, 'search');
  }
  void sync();
  return asks;
}
