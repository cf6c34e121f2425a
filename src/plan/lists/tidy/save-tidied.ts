/*
 * Compares the tidied order and notes with the items as they were loaded, and writes the
 * differences in one transaction.
 */
import { getDb } from '@/store/db';
import { mustBeThere } from '@/store/gone';
import { type ListItem, reorderListItems, setListItemNote } from '@/store/list-items';
import { bookIdNow } from '@/sync/former-ids';

interface Tidied {
  order: readonly string[];
  items: readonly ListItem[];
  notes: ReadonlyMap<string, string>;
}

/** Writes what has changed, under the books' newest ids: a sync may have replaced the old ones. */
export async function saveTidied(listId: string, { order, items, notes }: Tidied): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    await mustBeThere('book_lists', listId, tx);
    // Compares with the loaded items, not the stored rows. A page that moved nothing so leaves
    // alone an order stored since.
    const isMoved = items.some(({ book_id: id }, at) => id !== order[at]);
    if (isMoved) await reorderListItems(listId, order.map(bookIdNow), tx);
    for (const { book_id, note } of items) {
      // A missing entry counts as an empty note, so `notes` must also hold the notes that nobody
      // edited.
      const edited = (notes.get(book_id) ?? '').trim();
      if (edited !== (note ?? '')) {
        await setListItemNote(listId, bookIdNow(book_id), edited, tx);
      }
    }
  });
}
