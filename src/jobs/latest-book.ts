import { bookPreview } from '@/api/books';
import { isDefinitiveMiss } from '@/api/errors';
import { scopeGuard } from '@/lib/scope';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { isOnShelf } from '@/store/shelf';
import { waitForSyncIdle } from '@/sync';

/**
 * The latest state of a book. Syncs keep books on the family's shelf up to date; the service is asked
 * for others. If `bookId` has turned out to be another book, that other book comes, with its own id.
 * Null when the book is gone, undefined while neither the phone nor the service can tell.
 */
export async function latestBook(bookId: string): Promise<Book | null | undefined> {
  const guard = scopeGuard();
  // A running sync may be giving a new book its final id. Until that is done, looking the book up by
  // either id can fail.
  await guard(waitForSyncIdle());
  const book = await guard(getBook(bookId).catch(() => null));
  if (book?.pending || (book && (await guard(isOnShelf(bookId).catch(() => true))))) return book;
  try {
    const { book: record } = await guard(bookPreview(bookId));
    return await guard(saveSharedBook(record).then(getBook));
  } catch (error) {
    return book ?? (isDefinitiveMiss(error) ? null : undefined);
  }
}
