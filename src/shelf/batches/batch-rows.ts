import { type Book, getBook } from '@/store/books';
import { listChildren } from '@/store/children';
import { shelfStateFor } from '@/store/shelf';

import { cameWithSet, getCachedShelfBatch } from './received';

export interface BatchRow {
  book: Book;
  onShelf: boolean;
  /** The lender's name, which may be empty. Null if the book isn't borrowed. */
  lender: string | null;
}

export interface OpenBatch {
  childName: string | null;
  createdAt: string;
  bookIds: string[];
  rows: BatchRow[];
}

/**
 * The books that a child put on the shelf at one time, as they stand at present. Null if the service
 * doesn't keep this batch any longer.
 */
export async function loadShelfBatch(batchId: string): Promise<OpenBatch | null> {
  const batch = await getCachedShelfBatch(batchId);
  if (!batch) return null;
  const { book_ids: ids, child_id, created_at } = batch;
  const [children, states, books] = await Promise.all([
    listChildren(),
    shelfStateFor(ids),
    Promise.all(ids.map((id) => getBook(id).catch(() => null))),
  ]);
  const rows: BatchRow[] = [];
  for (const book of books) {
    if (!book || (await cameWithSet(book, ids))) continue;
    const { onShelf = false, lender = null } = states.get(book.id) ?? {};
    rows.push({ book, onShelf, lender });
  }
  return {
    childName: children.find(({ id }) => id === child_id)?.name ?? null,
    createdAt: created_at,
    bookIds: ids,
    rows,
  };
}
