import { enterReading } from '@/log/coread/enter-reading';
import { getReadStatsFor } from '@/store/reading-stats';

import { type BookPage, type LivePage } from '../page/book-page';

/** Opens the reading mode; a set that isn't at home yet is to be shelved with the volume. */
export function openReading(page: BookPage, bookId: string): void {
  const { id, book, held, onShelf, parentOnShelf, parentTally } = page;
  const isLoose =
    book.kind === 'volume' && !onShelf && !parentOnShelf && parentTally.held === 0
      ? book.parent_id
      : null;
  const shelve = bookId === id ? isLoose : held ? null : id;
  enterReading(bookId, shelve);
}

/** Of a set a volume is chosen first. */
export async function startReading(page: LivePage): Promise<void> {
  const { id, setHasVolumes, volumes, child, sheets } = page;
  if (!setHasVolumes) return openReading(page, id);
  const ids = volumes.map((volume) => volume.id);
  const reads = await getReadStatsFor(ids, child?.id ?? null).catch(() => new Map());
  if (await page.isFree()) sheets.open('pickVolume', { reads });
}
