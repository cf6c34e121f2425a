import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { setBookLocation } from '@/store/book-places';
import { getDb } from '@/store/db';
import { createLocation } from '@/store/locations';
import { type WishItem } from '@/store/wishlist';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';
import { bookIdNow } from '@/sync/former-ids';

export type ShelvedBook = Pick<WishItem, 'book_id' | 'title'>;

/** Makes a new bookcase and puts the book there. If either fails, neither is stored. */
export async function savePlace(book: ShelvedBook, name: string, picture: string): Promise<void> {
  const guard = scopeGuard();
  const db = await guard(getDb());
  await guard(
    db.withTransaction(async (tx) => {
      const place = await createLocation(name, picture, tx);
      // The sync that follows the shelving may have given the book another id.
      await setBookLocation(bookIdNow(book.book_id), place, tx);
    }),
  );
  const { locationSavedToast, common } = currentStrings();
  notify(locationSavedToast, {
    tone: 'success',
    detail: [common.bookTitle(book.title), name.trim()].filter(Boolean).join(' · '),
    route: `/book/${bookIdNow(book.book_id)}`,
  });
  void sync();
}
