import { type AwayReason } from '@/store/away';
import { getLocationChain, getOwnLocations } from '@/store/book-places';
import {
  type FamilySetRow,
  getFamilySet,
  getFamilySetMergedInto,
  listFamilySetAway,
  listFamilySetBooks,
} from '@/store/family-sets';
import { type Location, type LocationChain } from '@/store/location-tree';
import { getVolumeReadState, type VolumeReadState } from '@/store/reading-stats';
import { getSetLocationGroups } from '@/store/set-places';
import { type ShelfBook } from '@/store/shelf-books';
import { compareMembers } from '@/lib/shelf-fold';

export interface SetEntry {
  book: ShelfBook;
  /** Why the book isn't on the shelf; null if it is. */
  away: AwayReason | null;
}

export interface PlaceGroup {
  /** Null for the books that have no place. */
  location: Location | null;
  chain: LocationChain | null;
  count: number;
}

export interface SetFacts {
  set: FamilySetRow;
  /** On the shelf. */
  members: ShelfBook[];
  /** All books of the set in order, also those that are away. */
  entries: SetEntry[];
  reads: Map<string, VolumeReadState>;
  /** The places of those books that stand apart from the others. */
  places: Map<string, LocationChain>;
  groups: PlaceGroup[];
}

/**
 * The places of the books that stand apart. The place with the most books counts as the set's own.
 */
function placesApart(own: ReadonlyMap<string, LocationChain>): Map<string, LocationChain> {
  const counts = new Map<string, number>();
  for (const { leaf } of own.values()) counts.set(leaf.id, (counts.get(leaf.id) ?? 0) + 1);
  const most = Math.max(...counts.values());
  const main = [...counts].find(([, count]) => count === most)?.[0];
  return new Map([...own].filter(([, { leaf }]) => leaf.id !== main));
}

async function placeGroups(setId: string): Promise<PlaceGroup[]> {
  const groups = (await getSetLocationGroups(setId)) ?? [];
  return Promise.all(
    groups.map(async ({ location, count }) => ({
      location,
      chain: location && (await getLocationChain(location).catch(() => null)),
      count,
    })),
  );
}

/**
 * Loads all that the set's page shows. If a set of the catalogue has taken this one's place,
 * `mergedInto` is its id.
 */
export async function loadFamilySet(
  id: string,
): Promise<{ facts: SetFacts | null; mergedInto: string | null }> {
  const set = await getFamilySet(id);
  if (!set) return { facts: null, mergedInto: await getFamilySetMergedInto(id) };
  const [members, away, groups] = await Promise.all([
    listFamilySetBooks(id),
    listFamilySetAway(id),
    placeGroups(id),
  ]);
  const entries: SetEntry[] = [...members.map((book) => ({ book, away: null })), ...away];
  entries.sort((a, b) => compareMembers(a.book, b.book));
  const [reads, own] = await Promise.all([
    getVolumeReadState(entries.map(({ book }) => book.id)),
    getOwnLocations(members.map((book) => book.id)),
  ]);
  const facts = { set, members, entries, reads, places: placesApart(own), groups };
  return { facts, mergedInto: null };
}

/** The book whose cover stands for the set. */
export function coverBookOf({ set, members, entries }: SetFacts): ShelfBook | null {
  const chosen = members.find(({ id }) => id === set.cover_book_id);
  return chosen ?? members[0] ?? entries[0]?.book ?? null;
}

/** The author, if all books have the same one. */
export function commonAuthor(entries: SetEntry[]): string | null {
  const authors = new Set(entries.map(({ book }) => book.author?.trim() ?? ''));
  const [only] = authors;
  return (authors.size === 1 && only) || null;
}
