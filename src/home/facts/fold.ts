import { addTo } from '@/lib/groups';
import { compareMembers, foldOf } from '@/lib/shelf-fold';
import { titleOrder, titlePlace } from '@/lib/title-order';
import { type FamilySet, type ShelfFoldSets } from '@/store/family-sets';
import { type ShelfBook } from '@/store/shelf-books';

/** What the shelf shows as one thing: a book, a set of the catalogue, or one that the family made. */
export interface ShelfEntry extends ShelfBook {
  /** Marks a set that the family has made itself. Unlike the catalogue's sets, it is no book. */
  card?: 'family';
}

export interface ShelfContent {
  /** Newest first. */
  shelfBooks: ShelfBook[];
  /** Sets that are not on the shelf themselves, while some of their books are. */
  partialSets: ShelfBook[];
  familySets: FamilySet[];
  foldSets: ShelfFoldSets;
}

type BySet<T> = ReadonlyMap<string, T>;

export interface FoldedShelf {
  /**
   * One entry for each thing on the shelf. A set that is not on the shelf itself takes the place of
   * its newest book.
   */
  topLevelBooks: ShelfEntry[];
  /** The books that the shelf shows in each set, in the order of their volumes. */
  volumesBySet: BySet<ShelfEntry[]>;
  /** The place of each book within its set, by the book's id. */
  placeInSet: ReadonlyMap<string, number>;
  /** How many books of each set the family has, also those that it has put into other sets. */
  ownedBySet: BySet<number>;
  setById: BySet<ShelfEntry>;
}

const NO_BOOKS: ShelfEntry[] = [];

export const volumesOf = ({ volumesBySet }: Pick<FoldedShelf, 'volumesBySet'>, id: string) =>
  volumesBySet.get(id) ?? NO_BOOKS;

const familyCard = (set: FamilySet, first: ShelfBook, untitled: string): ShelfEntry => ({
  ...first,
  id: set.id,
  title: set.title || untitled,
  cover_url: set.cover_url ?? first.cover_url,
  kind: 'set',
  ai_status: 'done',
  has_insight: false,
  borrowed: false,
  isbn: null,
  author: null,
  publisher: null,
  parent_id: null,
  volume_no: null,
  set_id: null,
  series: null,
  ai_error: null,
  audience: null,
  listen_age: null,
  language: null,
  card: 'family',
});

/** Gathers the books of the shelf under their sets. */
export function foldShelf(
  { shelfBooks, partialSets, familySets, foldSets }: ShelfContent,
  untitled: string,
): FoldedShelf {
  const families = new Map(familySets.map((set) => [set.id, set]));
  const sets = { ...foldSets, familySets: new Set(families.keys()) };

  const familyMembers = new Map<string, ShelfBook[]>();
  const ownedBySet = new Map(foldSets.memberOwned);
  const shelved = shelfBooks.map((book): ShelfEntry => {
    if (book.parent_id) ownedBySet.set(book.parent_id, (ownedBySet.get(book.parent_id) ?? 0) + 1);
    const target = foldOf(book, sets);
    if (target.to === 'family') addTo(familyMembers, target.id, book);
    const parent = target.to === 'self' ? null : target.id;
    // A volume's number belongs to its own set. A volume that was moved out of it has none.
    return parent === book.parent_id ? book : { ...book, parent_id: parent, volume_no: null };
  });

  const rank = new Map<string, number>();
  const cards = new Map<string, ShelfEntry>();
  for (const [id, members] of familyMembers) {
    members.sort(compareMembers).forEach((member, at) => rank.set(member.id, at));
    cards.set(id, familyCard(families.get(id)!, members[0], untitled));
  }

  const volumesBySet = new Map<string, ShelfEntry[]>();
  for (const book of shelved) if (book.parent_id) addTo(volumesBySet, book.parent_id, book);
  const placeInSet = new Map<string, number>();
  const rankOf = ({ id }: ShelfEntry) => rank.get(id) ?? 0;
  for (const [setId, volumes] of volumesBySet) {
    // The family may have added books that the catalogue doesn't list in this set. So the count is
    // at least that of the books shown.
    ownedBySet.set(setId, Math.max(ownedBySet.get(setId) ?? 0, volumes.length));
    volumes
      .sort((a, b) => (a.volume_no ?? 0) - (b.volume_no ?? 0) || rankOf(a) - rankOf(b))
      .forEach(({ id }, at) => placeInSet.set(id, at));
  }

  // Sets that have no shelf entry of their own.
  const unshelved = new Map([...partialSets.map((set) => [set.id, set] as const), ...cards]);
  const onShelf = new Set(shelfBooks.map((book) => book.id));
  const emitted = new Set<string>();
  const topLevelBooks = shelved.flatMap((book): ShelfEntry[] => {
    const parent = book.parent_id;
    const set = parent && unshelved.get(parent);
    if (set) {
      if (emitted.has(set.id)) return [];
      emitted.add(set.id);
      return [set];
    }
    if (parent && onShelf.has(parent)) return [];
    // The family has books of this set, but has put them all into other sets. Then it isn't shown.
    const isHollow =
      book.kind === 'set' &&
      ownedBySet.has(book.id) &&
      !volumesBySet.has(book.id) &&
      !foldSets.memberLoose.get(book.id);
    return isHollow ? [] : [book];
  });

  const shelvedSets = shelved.filter((book) => book.kind === 'set');
  const setById = new Map([...shelvedSets.map((set) => [set.id, set] as const), ...unshelved]);
  return { topLevelBooks, volumesBySet, placeInSet, ownedBySet, setById };
}

/** A set as the sheet for arranging the shelf lists it. */
export interface ViewSet {
  id: string;
  title: string;
  cover_url: string | null;
  owned: number;
}

/** All sets with a book on the shelf, sorted by title. */
export function viewSetsOf(shelf: FoldedShelf): ViewSet[] {
  const listed = [...shelf.setById.values()].flatMap(({ id, title, cover_url }) => {
    const owned = volumesOf(shelf, id).length;
    return owned > 0 ? [{ set: { id, title, cover_url, owned }, ...titlePlace(title) }] : [];
  });
  return listed.sort(titleOrder()).map(({ set }) => set);
}
