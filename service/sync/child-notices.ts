/*
 * Goes through the changes of one push and turns them into at most three pieces of news for the
 * family: readings logged without a timer, changes to the plan, and books that left the shelf.
 * Each kind is gathered over the whole push first, so ten such readings make one notice with n =
 * 10.
 */
import { type ChildNotice } from '@/api/wire/sync';

import { getBook, isNameless } from '../books/catalogue';
import { bookBehind } from '../books/find-book';
import { onShelf } from '../books/shelf';
import { addNews } from '../core/news';
import { localTime, type Service } from '../core/service';
import { type Pushed } from './pushes';

/** Tells the parents what a child changed on its own device. */
export function noteChildChanges(
  service: Service,
  familyId: string,
  childId: string,
  { changed }: Pushed,
): void {
  const tell = (notice: Omit<ChildNotice, 'id' | 'child_id'>) =>
    addNews(service, { family: familyId }, 'child_notices', { child_id: childId, ...notice });
  const logged = changed.filter(
    ({ tab, before, after }) => tab === 'reading_logs' && !before && after.untimed === 1,
  );
  if (logged.length) tell({ kind: 'manual_log', n: logged.length });

  const detail: NonNullable<ChildNotice['detail']> = {};
  for (const { tab, before, after } of changed) {
    if (tab === 'list_follows') detail.lists = true;
    if (tab !== 'goals') continue;
    // Compares as JSON, so lists count by their contents, and a missing value equals null.
    const differs = (name: string) =>
      JSON.stringify(before?.[name] ?? null) !== JSON.stringify(after[name] ?? null);
    if (differs('minutes_per_session')) detail.minutes = Number(after.minutes_per_session);
    if (differs('focuses')) detail.focuses = (after.focuses as string[] | null) ?? [];
    if (differs('en_share') || differs('lang_mix'))
      detail.en_share = (after.en_share as number | null) ?? null;
  }
  if (Object.keys(detail).length) tell({ kind: 'plan', detail });

  // bookBehind comes first, so that isGone looks at the book it returns and not at the id in the
  // row. A book that is still on the shelf isn't reported.
  const book_ids = changed
    .filter(({ tab, goes }) => tab === 'family_books' && goes)
    .map(({ after }) => bookBehind(service, familyId, String(after.book_id)))
    .filter((id) => isGone(service, familyId, id));
  if (book_ids.length === 0) return;
  addNews(service, { family: familyId }, 'child_shelf_batches', {
    child_id: childId,
    book_ids,
    created_at: localTime(service.now()),
    left: true,
  });
}

/** What stood for a scanned barcode also leaves the shelf once its book is known. */
function isGone({ db }: Service, familyId: string, bookId: string): boolean {
  // An id for which there is no book counts as not gone.
  const book = getBook(db, bookId);
  return !!book && !isNameless(book) && !onShelf(db, familyId, bookId);
}
