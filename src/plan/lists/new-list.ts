import { fetchRelatedBookIds, relatedQuery } from '@/api/related-books';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { createBookList } from '@/store/book-lists';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

/** Begins a list of the family's own; null when the title is blank. */
export async function startList(text: string): Promise<string | null> {
  const title = text.trim();
  if (!title) return null;
  const id = await scopeGuard()(createBookList(title));
  // Fetches ahead which books the list's book picker will propose.
  void fetchRelatedBookIds(relatedQuery(title));
  notify(currentStrings().bookLists.createdToast(title), {
    tone: 'success',
    route: `/list/${id}`,
  });
  void sync();
  return id;
}
