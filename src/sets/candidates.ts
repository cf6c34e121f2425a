import { ownerOf } from '@/lib/shelf-fold';
import { listFamilySets, loadFoldSets } from '@/store/family-sets';
import { listPartialSets } from '@/store/sets';
import { listShelfBooks, type ShelfBook } from '@/store/shelf-books';

export interface Candidate {
  book: ShelfBook;
  /** The title of the set that the book would leave; null if it is in none. */
  inSet: string | null;
}

interface CandidateOptions {
  /** Books of the set, on the shelf or away. */
  memberIds: string[];
  /** Books by these authors come first. */
  authors: ReadonlySet<string>;
  /** What a set without a name is called. */
  untitled: string;
}

/** The books on the shelf that can join a set. */
export async function loadCandidates(options: CandidateOptions): Promise<Candidate[]> {
  const { memberIds, authors, untitled } = options;
  const [books, partialSets, foldSets, familySets] = await Promise.all([
    listShelfBooks(),
    listPartialSets(),
    loadFoldSets(),
    listFamilySets(),
  ]);
  const names = new Map(familySets.map((set) => [set.id, set.title || untitled]));
  for (const { id, kind, title } of [...books, ...partialSets]) {
    if (kind === 'set') names.set(id, title);
  }
  const members = new Set(memberIds);
  const candidates = books
    .filter(({ id }) => !members.has(id) && !foldSets.splitSets.has(id))
    .map((book) => {
      const owner = ownerOf(book, foldSets);
      return { book, inSet: (owner && names.get(owner.id)) ?? null };
    });
  const isByThem = ({ book }: Candidate) => authors.has(book.author?.trim() ?? '');
  return [...candidates.filter(isByThem), ...candidates.filter((one) => !isByThem(one))];
}
