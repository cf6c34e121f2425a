import { type ListSummary, createBookList, listBookLists } from '@/store/book-lists';
import { getDb } from '@/store/db';
import {
  addBookToList,
  addSetToList,
  listIdsContainingAll,
  listIdsContainingBook,
  listIdsCoveringVolume,
  removeBookFromList,
} from '@/store/list-items';
import { getSetOfVolume } from '@/store/sets';

/** The family's lists, and which of them hold certain books. */
export interface ListMarks {
  lists: ListSummary[];
  /** The lists that hold the book, or all of the books if there are several. */
  holding: ReadonlySet<string>;
  /** The lists that hold the whole set to which the book belongs. */
  covering: ReadonlySet<string>;
  setOfVolume: { id: string; title: string; count: number } | null;
}

const NONE: ReadonlySet<string> = new Set();

/** Loads the marks for one book, or for all of `bookIds` together if they are given. */
export async function loadListMarks(bookId: string, bookIds?: string[]): Promise<ListMarks> {
  const [lists, holding, covering, setOfVolume] = await Promise.all([
    listBookLists(),
    bookIds ? listIdsContainingAll(bookIds) : listIdsContainingBook(bookId),
    bookIds ? NONE : listIdsCoveringVolume(bookId),
    bookIds ? null : getSetOfVolume(bookId),
  ]);
  const own = lists.filter((list) => list.kind === 'family');
  return { lists: own, holding, covering, setOfVolume };
}

/** Puts the books on a list, or takes them off. */
export async function setOnList(listId: string, bookIds: string[], on: boolean): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    for (const id of bookIds) {
      if (on) await addBookToList(listId, id, tx);
      else await removeBookFromList(listId, id, tx);
    }
  });
}

/**
 * Puts a whole set on the list, or takes it off. The set replaces those of its volumes that were
 * on the list. Answers how many these were.
 */
export async function setWholeSetOnList(
  listId: string,
  setId: string,
  on: boolean,
): Promise<number> {
  if (on) return (await addSetToList(listId, setId)).merged;
  await removeBookFromList(listId, setId);
  return 0;
}

export async function createListWith(name: string, bookIds: string[]): Promise<string> {
  const db = await getDb();
  return db.withTransaction(async (tx) => {
    const listId = await createBookList(name, {}, tx);
    for (const id of bookIds) await addBookToList(listId, id, tx);
    return listId;
  });
}
