import { type ListOrigin, type ListSummary } from '@/store/book-lists';

import { listFitsMonths } from '../../list-parts/counts';
import { originOf, originsOf } from '../list-facts';

type ListTag = ListSummary['tags'][number];

export interface Wanted {
  /** Of the child that is chosen; `undefined` without one. */
  months: number | null | undefined;
  tag: ListTag | null;
  tab: 'all' | ListOrigin;
}

export const tagsOf = (lists: readonly ListSummary[]): ListTag[] => [
  ...new Set(lists.flatMap(({ tags }) => tags)),
];

/** The service's lists by where they come from; a tab without lists leads back to all. */
export function arrangeDiscover(lists: readonly ListSummary[], { months, tag, tab }: Wanted) {
  const fitting = lists.filter(
    (list) =>
      (months === undefined || listFitsMonths(list, months)) && (!tag || list.tags.includes(tag)),
  );
  const origins = originsOf(fitting);
  const shownTab: Wanted['tab'] =
    tab !== 'all' && origins.length > 1 && origins.includes(tab) ? tab : 'all';
  const groups = origins
    .filter((origin) => shownTab === 'all' || origin === shownTab)
    .map((origin) => ({ origin, lists: fitting.filter((list) => originOf(list) === origin) }));
  const count = groups.reduce((sum, group) => sum + group.lists.length, 0);
  return { tab: shownTab, origins, groups, count };
}
