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
  /** The title that is shown, also for a set without a name. */
  title: string;
}

const routeOf = ({ id }: NamedSet) => `/family-set/${id}`;

function tellDissolved({ id, title }: NamedSet, detail: string | null): void {
  // Forgets whether the shelf shows this set as one card or book by book.
  setSetMode(id, getShelfView().sets);
  void sync();
  const { familySet } = currentStrings();
  notify(familySet.dissolved(title), { tone: 'info', detail, route: '/(tabs)' });
}

/** Takes books out of the set. True if the set has ended because none was left in it. */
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

/**
 * Adds books to the set. They leave their former sets, and a set of the family's own that this
 * empties is deleted.
 */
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

/** Renames the set, unless the typed title is blank or the same as before. */
export async function rename(id: string, before: string, typed: string): Promise<void> {
  const title = typed.trim();
  if (!title || title === before) return;
  await renameFamilySet(id, title);
  void sync();
}

/** Brings a book that was away back to the shelf. It has kept its place in the set. */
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
