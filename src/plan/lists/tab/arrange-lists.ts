import { formOfName, holds, searchForm } from '@/lib/search-tokens';
import { type ListSummary } from '@/store/book-lists';

import { isOfficial } from '../list-facts';

/**
 * The lists in the tab: the family's own, and those of the service that it has saved. On a child's
 * device, those that a child follows are there, too.
 */
export function keptLists(lists: readonly ListSummary[], isChild: boolean) {
  return {
    created: lists.filter((list) => !isOfficial(list)),
    saved: lists.filter(
      (list) => isOfficial(list) && (list.starred || (isChild && list.followers.length > 0)),
    ),
  };
}

/** The lists that match the search. Those that were followed last come first. */
export function arrangeLists(lists: readonly ListSummary[], query: string): ListSummary[] {
  const key = searchForm(query.trim());
  const followed = ({ followed_at }: ListSummary) => followed_at ?? '';
  return lists
    .filter(({ title, description }) =>
      [title, description ?? ''].some((text) => holds(formOfName(text), key)),
    )
    .sort((a, b) => (followed(a) === followed(b) ? 0 : followed(a) < followed(b) ? 1 : -1));
}
