import { type Book, getBook } from '@/store/books';
import { getReadStatsFor } from '@/store/reading-stats';
import { listVolumes } from '@/store/sets';

export const findBook = (id: string): Promise<Book | null> => getBook(id).catch(() => null);

/**
 * A set is read volume by volume: with the first one at home that the child hasn't read, else with the
 * one read longest ago.
 */
export async function findNext(id: string, childId: string | null): Promise<Book | null> {
  const book = await findBook(id);
  if (book?.kind !== 'set') return book;
  const volumes = await listVolumes(id);
  const reads = await getReadStatsFor(
    volumes.map((volume) => volume.id),
    childId,
  );
  const readOn = (volume: Book) => reads.get(volume.id)?.last.slice(0, 10) ?? '';
  const byReading = volumes.sort((a, b) => readOn(a).localeCompare(readOn(b)));
  return byReading[0] ?? book;
}
