import { type Book, getBook } from '@/store/books';
import { listChildren } from '@/store/children';
import { shelfStateFor } from '@/store/shelf';

import { countShelfBatch, getCachedShelfBatch } from './received';

export interface BatchRow {
  book: Book;
  onShelf: boolean;
  /** Empty for a lender without a name. */
  lender: string | null;
}

export interface OpenBatch {
  childName: string | null;
  createdAt: string;
  rows: BatchRow[];
}

/** What a child added together, as it stands now; null when the service keeps it no more. */
export async function loadShelfBatch(batchId: string): Promise<OpenBatch | null> {
  const batch = await getCachedShelfBatch(batchId);
  if (!batch) return null;
  const { book_ids: ids, child_id, created_at } = batch;
  const [children, count, states, books] = await Promise.all([
    listChildren(),
    countShelfBatch(ids),
    shelfStateFor(ids),
    Promise.all(ids.map((id) => getBook(id).catch(() => null))),
  ]);
  const isShown = ({ id, kind, parent_id }: Book) =>
    count.ids.includes(id) || !(kind === 'volume' && parent_id && ids.includes(parent_id));
  return {
    childName: children.find(({ id }) => id === child_id)?.name ?? null,
    createdAt: created_at,
    rows: books
      .filter((book) => book !== null)
      .filter(isShown)
      .map((book) => {
        const { onShelf = false, lender = null } = states.get(book.id) ?? {};
        return { book, onShelf, lender };
      }),
  };
}
