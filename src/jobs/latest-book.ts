import { bookPreview } from '@/api/books';
import { isDefinitiveMiss } from '@/api/errors';
import { scopeGuard } from '@/lib/scope';
import { type Book, getBook } from '@/store/books';
import { type CatalogueBook, saveSharedBook } from '@/store/catalogue';
import { getDb } from '@/store/db';
import { isOnShelf } from '@/store/shelf';
import { bookIdIn, waitForSyncIdle } from '@/sync';

/**
 * Stores what the service has said about a book. If it has become another book since, as a sync may
 * have told before this answer arrived, that other book comes.
 */
export async function storeAnswer(record: CatalogueBook): Promise<Book | null> {
  const db = await getDb();
  return db.withTransaction(async (tx) => {
    const id = await bookIdIn(tx, record.id);
    return getBook(id === record.id ? await saveSharedBook(record, tx) : id, tx);
  });
}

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
    return (await guard(storeAnswer(record))) ?? undefined;
  } catch (error) {
    return book ?? (isDefinitiveMiss(error) ? null : undefined);
  }
}
