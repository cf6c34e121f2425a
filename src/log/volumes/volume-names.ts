import { isPlaceholderVolume } from '@/lib/book-title';
import { lettersOf } from '@/lib/same-work';
import { matchesTokens, searchTokens } from '@/lib/search-tokens';
import { type Book } from '@/store/books';
import { type UiStrings } from '@/strings';

type Texts = UiStrings['scan'];

/** What the choice among a set's volumes needs to know of each book. */
export type Volume = Pick<
  Book,
  'id' | 'title' | 'cover_url' | 'kind' | 'meta_source' | 'volume_no'
>;

/** How often a volume was read, and when last. */
export type VolumeReads = ReadonlyMap<string, { count: number; last: string }>;

/** The title of a volume, or its number if nothing else is known of it. */
export const volumeName = (volume: Volume, t: Texts): string =>
  isPlaceholderVolume(volume) && volume.volume_no !== null
    ? t.volNo(volume.volume_no)
    : volume.title;

/** The volume that was read last; null if none was. */
export function lastRead(reads: VolumeReads): string | null {
  let newest: { id: string; last: string } | null = null;
  for (const [id, { last }] of reads) if (!newest || last > newest.last) newest = { id, last };
  return newest?.id ?? null;
}

const MOST_RECENT = 3;

export const recentlyRead = (volumes: Volume[], reads: VolumeReads): Volume[] =>
  volumes
    .filter(({ id }) => reads.has(id))
    .sort((a, b) => (reads.get(a.id)!.last < reads.get(b.id)!.last ? 1 : -1))
    .slice(0, MOST_RECENT);

/**
 * Finds volumes by their title or their number. The number may be typed alone or as the app writes
 * it (“Vol. 3”); spaces, dots and capitals don't matter.
 */
export function findVolumes(volumes: Volume[], query: string, t: Texts): Volume[] {
  const wanted = lettersOf(query);
  if (!wanted) return volumes;
  const tokens = searchTokens(query);
  return volumes.filter(
    ({ title, volume_no: no }) =>
      matchesTokens(tokens, [title]) || (no !== null && lettersOf(t.volNo(no)).includes(wanted)),
  );
}
