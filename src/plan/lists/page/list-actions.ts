/*
 * Carries out what users do with a list and its books. Each change is written to the local store
 * first, then reported if it has a notice, and then a sync starts that nobody waits for; a failed
 * write thus brings neither notice nor sync. Removals ask first, and texts are compared with the
 * list as the caller passed it in.
 */
import { fetchRelatedBookIds, relatedQuery } from '@/api/related-books';
import { notify } from '@/capsule';
import { type ListSummary, updateBookList } from '@/store/book-lists';
import { type ListItem, removeBookFromList } from '@/store/list-items';
import { starList, unstarList } from '@/store/list-stars';
import { addWishlist, requestWish } from '@/store/wishlist';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';
import { bookIdNow } from '@/sync/former-ids';
import { isSure } from '@/ui/questions';

import { setOnList } from '../../list-parts/list-marks';

/**
 * Goes by `list.starred` as passed in, so an outdated list repeats the last change and doesn't
 * reverse it.
 */
export async function toggleStar(list: ListSummary): Promise<void> {
  const { bookLists: t, common } = currentStrings();
  const detail = common.quoted(list.title);
  if (list.starred) {
    await unstarList(list.id);
    notify(t.unstarredToast, { tone: 'info', detail });
  } else {
    await starList(list.id);
    notify(t.starredToast, { tone: 'success', detail, route: '/(tabs)?filter=lists' });
  }
  void sync();
}

/** Renames the list, unless the title is blank or the user has left it as it was. */
export async function renameList(before: ListSummary, text: string): Promise<void> {
  const { id, description } = before;
  // Trimmed before both tests, so " Rain " counts as unchanged for a list named "Rain".
  const title = text.trim();
  if (!title || title === before.title) return;
  await updateBookList(id, { title });
  // Fetches ahead which books the list's book picker will propose.
  void fetchRelatedBookIds(relatedQuery(title, description));
  void sync();
}

/**
 * Unlike a title, a description may be emptied. A missing one compares as an empty text, so
 * leaving an empty field empty writes nothing.
 */
export async function describeList(before: ListSummary, text: string): Promise<void> {
  const { id, title } = before;
  if (text.trim() === (before.description ?? '')) return;
  await updateBookList(id, { description: text });
  void fetchRelatedBookIds(relatedQuery(title, text));
  void sync();
}

export async function removeItemIfSure(
  list: ListSummary,
  { book_id, title }: ListItem,
): Promise<void> {
  const { bookLists: t, common } = currentStrings();
  const sure = await isSure({
    title: t.removeItemAsk(title),
    label: t.removeOk,
    kind: 'destructive',
  });
  if (!sure) return;
  // Looked up after the answer and not before: a sync can give the book another id while the
  // question is open, and the list would then no longer hold `book_id`.
  const bookId = bookIdNow(book_id);
  await removeBookFromList(list.id, bookId);
  notify(t.removedToast(list.title), {
    tone: 'info',
    detail: common.bookTitle(title),
    route: `/book/${bookId}`,
  });
  void sync();
}

/** Takes the books off the list if the user agrees. Answers whether they are gone. */
export async function removeItemsIfSure(
  list: ListSummary,
  items: readonly ListItem[],
): Promise<boolean> {
  const { bookLists: t } = currentStrings();
  const title = t.removeManyTitle(items.length);
  if (!(await isSure({ title, label: t.removeOk, kind: 'destructive' }))) return false;
  // As in `removeItemIfSure`, the present ids are looked up only after the yes. The titles for the
  // notice still come from the items passed in.
  const ids = items.map(({ book_id }) => bookIdNow(book_id));
  await setOnList(list.id, ids, false);
  tellRemoved(
    list,
    items.map((item) => item.title),
  );
  void sync();
  return true;
}

/**
 * Only reports, so the books must be off the list before the call. The count and the titles come
 * from the same array and therefore agree.
 */
export function tellRemoved({ id, title }: ListSummary, bookTitles: readonly string[]): void {
  const { bookLists: t, common } = currentStrings();
  notify(t.removedMany(title, bookTitles.length), {
    tone: 'info',
    detail: bookTitles.map(common.bookTitle).join(''),
    route: `/list/${id}`,
  });
}

/** A grown-up wishes for a missing book. */
export async function wishItem(
  { book_id, title }: ListItem,
  childId: string | null,
): Promise<void> {
  // Adds the wish directly, whereas `askForItem` sends a request and needs a child's id for it.
  await addWishlist(book_id, childId, 'list');
  notify(currentStrings().bookLists.wishedToast(title), { tone: 'success', route: '/wishlist' });
  void sync();
}

/** A child asks the grown-ups for a missing book. */
export async function askForItem({ book_id, title }: ListItem, childId: string): Promise<void> {
  const { wishReview, common } = currentStrings();
  await requestWish(book_id, childId);
  notify(wishReview.sentToast, { tone: 'success', detail: common.bookTitle(title) });
  void sync();
}
