import { enterReading } from '@/log/coread/enter-reading';
import { getReadStatsFor } from '@/store/reading-stats';

import { type BookPage, type LivePage } from '../page/book-page';

/**
 * Opens the reading mode. If nothing of the book's set is at home, the app may ask afterwards
 * whether to shelve the set.
 */
export function openReading(page: BookPage, bookId: string): void {
  const { id, book, held, onShelf, parentOnShelf, parentTally } = page;
  const isLoose =
    book.kind === 'volume' && !onShelf && !parentOnShelf && parentTally.held === 0
      ? book.parent_id
      : null;
  const shelve = bookId === id ? isLoose : held ? null : id;
  enterReading(bookId, shelve);
}

/** Starts a reading. If the book is a set, the user first picks a volume. */
export async function startReading(page: LivePage): Promise<void> {
  const { id, setHasVolumes, volumes, child, sheets } = page;
  if (!setHasVolumes) return openReading(page, id);
  const ids = volumes.map((volume) => volume.id);
  const reads = await getReadStatsFor(ids, child?.id ?? null).catch(() => new Map());
  if (await page.isFree()) sheets.open('pickVolume', { reads });
}
