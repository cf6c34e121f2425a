import { type Book, getBook } from '@/store/books';
import { getReadStatsFor } from '@/store/reading-stats';
import { listVolumes } from '@/store/sets';

export const findBook = (id: string): Promise<Book | null> => getBook(id).catch(() => null);

/** The volumes at home with the day when the child read them last, longest ago first; '' is never. */
async function volumesByReading(id: string, childId: string | null) {
  const volumes = await listVolumes(id);
  const reads = await getReadStatsFor(
    volumes.map((volume) => volume.id),
    childId,
  );
  return volumes
    .map((volume) => ({ volume, readOn: reads.get(volume.id)?.last.slice(0, 10) ?? '' }))
    .sort((a, b) => a.readOn.localeCompare(b.readOn));
}

/** Whether a volume of the set is at home that the child hasn't read yet. */
export const hasUnread = async (setId: string, childId: string): Promise<boolean> =>
  (await volumesByReading(setId, childId))[0]?.readOn === '';

/**
 * The book itself, or for a set the volume to read next: the first one at home that the child
 * hasn't read, or the one read longest ago if there is none.
 */
export async function findNext(id: string, childId: string | null): Promise<Book | null> {
  const book = await findBook(id);
  if (book?.kind !== 'set') return book;
  return (await volumesByReading(id, childId))[0]?.volume ?? book;
}
