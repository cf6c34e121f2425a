import { bookPreview } from '@/api/books';
import { isDefinitiveMiss } from '@/api/errors';
import { scopeGuard } from '@/lib/scope';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { isOnShelf } from '@/store/shelf';
import { waitForSyncIdle } from '@/sync';

/**
 * A book as it stands now. A sync brings only the family's; any other is asked for by itself. It may
 * have become another one, under that one's id. Null when it is gone, undefined while nobody can tell.
 */
export async function latestBook(bookId: string): Promise<Book | null | undefined> {
  const guard = scopeGuard();
  // Between its two ids a new book is nowhere.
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
