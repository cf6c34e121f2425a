import { getMyAccess } from '@/api/access';
import { bookPreview } from '@/api/books';
import { adoptBook } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBook } from '@/store/catalogue';
import { addWishlist, isWishlisted, requestWish } from '@/store/wishlist';
import { sync } from '@/sync';

import { type FoundCard } from './found-cards';

/** A found book that is stored on this phone, under its id there. */
interface TakenIn {
  localId: string;
  title: string;
  /** False if the service may still be writing the book's evaluation. */
  isEvaluated: boolean;
}

/** Stores a found book on this phone. If the catalogue lacks the book, it is added there first. */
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

/**
 * Puts a book on the wish list. A child can only ask its parents for it; then this returns true.
 */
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
