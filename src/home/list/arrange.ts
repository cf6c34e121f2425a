import {
  compareText,
  sectionOf,
  shuffleRank,
  titleOrder,
  type TitlePlace,
  titlePlace,
} from '@/lib/title-order';
import { setModeFor, type ShelfOrder, type ShelfView } from '@/shelf/view-settings';

import { type FoldedShelf, type ShelfEntry, volumesOf } from '../facts/fold';

/** What the shelf shows. In the grid, `view` says whether a set is one card or its single books. */
export function displayBooks(shelf: FoldedShelf, view: ShelfView): ShelfEntry[] {
  if (view.layout === 'list') return shelf.topLevelBooks;
  return shelf.topLevelBooks.flatMap((entry) => {
    const volumes = entry.kind === 'set' ? volumesOf(shelf, entry.id) : [];
    return volumes.length > 0 && setModeFor(view, entry.id) === 'spread' ? volumes : [entry];
  });
}

/** The set of a book, if the shelf shows that set as its single books; otherwise null. */
export function spreadSetOf(
  { parent_id: parent }: ShelfEntry,
  shelf: FoldedShelf,
  view: ShelfView,
): ShelfEntry | null {
  if (!parent || view.layout === 'list' || setModeFor(view, parent) === 'fold') return null;
  return shelf.setById.get(parent) ?? null;
}

export interface Arranged {
  books: ShelfEntry[];
  /** The letter that each book stands under; null unless the books are sorted by title. */
  sections: ReadonlyMap<string, string> | null;
}

interface Keyed extends TitlePlace {
  book: ShelfEntry;
  section: string;
}

/** Sorts "#" after all letters, though its character code comes before theirs. */
const behindLetters = (section: string) => (section === '#' ? '[' : section);

type Arrange = (books: ShelfEntry[], shelf: FoldedShelf, view: ShelfView, seed: number) => Arranged;

const shuffled: Arrange = (books, _shelf, _view, seed) => {
  const ranked = books.map((book) => ({ book, rank: shuffleRank(book.id, seed) }));
  ranked.sort((a, b) => a.rank - b.rank);
  return { books: ranked.map(({ book }) => book), sections: null };
};

const underLetters: Arrange = (books, shelf, view) => {
  const keyed = books.map((book): Keyed => {
    const set = spreadSetOf(book, shelf, view);
    // A set's books come right after a book with the set's own title, and before any longer title.
    const at = String(shelf.placeInSet.get(book.id)).padStart(4, '0');
    const { key: own, known, name } = titlePlace(set?.title ?? book.title);
    const key = set ? `${own}\u0001${at}` : own;
    return { book, key, known, name, section: sectionOf(key) };
  });
  const compare = titleOrder();
  keyed.sort(
    (a, b) =>
      compareText(behindLetters(a.section), behindLetters(b.section)) ||
      compare(a, b) ||
      a.book.title.localeCompare(b.book.title),
  );
  return {
    books: keyed.map(({ book }) => book),
    sections: new Map(keyed.map(({ book, section }) => [book.id, section])),
  };
};

const ORDERS: Record<ShelfOrder, Arrange> = {
  recent: (books) => ({ books, sections: null }),
  title: underLetters,
  shuffle: shuffled,
};

/**
 * Puts the books into the order of the view. Searches and filters come after this and only leave
 * books out, so that nothing has to be sorted while the user types.
 */
export const arrange: Arrange = (books, shelf, view, seed) =>
  ORDERS[view.order](books, shelf, view, seed);
