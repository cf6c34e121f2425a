import { notify } from '@/capsule';
import { getShelfView, setSetMode } from '@/shelf/view-settings';
import { getDb } from '@/store/db';
import {
  dissolveFamilySet,
  pruneFamilySet,
  renameFamilySet,
  takeOutOfFamilySet,
} from '@/store/family-sets';
import { setShelfSetId } from '@/store/set-shelving';
import { ensureOnShelf } from '@/store/shelf';
import { type ShelfBook } from '@/store/shelf-books';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

interface NamedSet {
  id: string;
  /** As it is shown. */
  title: string;
}

const routeOf = ({ id }: NamedSet) => `/family-set/${id}`;

function tellDissolved({ id, title }: NamedSet, detail: string | null): void {
  // A set that is gone has no look of its own on the shelf.
  setSetMode(id, getShelfView().sets);
  void sync();
  const { familySet } = currentStrings();
  notify(familySet.dissolved(title), { tone: 'info', detail, route: '/(tabs)' });
}

/** The books go back to where they were filed; true when the set has ended with them. */
export async function takeOut(set: NamedSet, bookIds: string[]): Promise<boolean> {
  const hasEnded = await takeOutOfFamilySet(set.id, bookIds);
  if (hasEnded) {
    tellDissolved(set, null);
    return true;
  }
  void sync();
  notify(currentStrings().familySet.tookOut(set.title, bookIds.length), {
    tone: 'info',
    detail: null,
    route: routeOf(set),
  });
  return false;
}

/** Books leave the sets that they were in; those of the family's own that they leave empty go. */
export async function addToSet(set: NamedSet, books: ShelfBook[]): Promise<void> {
  const left = new Set(books.map((book) => book.set_id));
  left.delete(set.id);
  const db = await getDb();
  const ids = books.map(({ id }) => id);
  await db.withTransaction(async (tx) => {
    await setShelfSetId(ids, set.id, tx);
    for (const former of left) if (former) await pruneFamilySet(former, tx);
  });
  void sync();
  const { familySet, common } = currentStrings();
  notify(familySet.added(set.title, books.length), {
    tone: 'success',
    detail: books.map((book) => common.bookTitle(book.title)).join(''),
    route: routeOf(set),
  });
}

export async function dissolve(set: NamedSet): Promise<void> {
  await dissolveFamilySet(set.id);
  tellDissolved(set, currentStrings().familySet.dissolveBody);
}

/** What is blank, or the same as before, changes nothing. */
export async function rename(id: string, before: string, typed: string): Promise<void> {
  const title = typed.trim();
  if (!title || title === before) return;
  await renameFamilySet(id, title);
  void sync();
}

/** A book that was away is back; it has kept its place in the set. */
export async function putBackOnShelf(bookId: string, title: string | null): Promise<void> {
  await ensureOnShelf(bookId);
  void sync();
  const { setVolumeAddedToast, common } = currentStrings();
  notify(setVolumeAddedToast, {
    tone: 'success',
    detail: title && common.bookTitle(title),
    route: `/book/${bookId}`,
  });
}
