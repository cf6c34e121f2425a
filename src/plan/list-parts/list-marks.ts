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

/** The family's lists, and where the books stand in them. */
export interface ListMarks {
  lists: ListSummary[];
  /** Lists that hold the book, or every one of several. */
  holding: ReadonlySet<string>;
  /** Lists that hold a volume through its set. */
  covering: ReadonlySet<string>;
  setOfVolume: { id: string; title: string; count: number } | null;
}

const NONE: ReadonlySet<string> = new Set();

/** For one book, or for several at once. */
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

/** Tells how many of the set's books were on the list one by one, and now are there with the set. */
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
