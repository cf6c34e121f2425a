import { type ListOrigin, type ListSummary } from '@/store/book-lists';

import { listFitsMonths } from '../../list-parts/counts';
import { originOf, originsOf } from '../list-facts';

type ListTag = ListSummary['tags'][number];

export interface Wanted {
  /** The age of the chosen child; `undefined` when none is chosen. */
  months: number | null | undefined;
  tag: ListTag | null;
  tab: 'all' | ListOrigin;
}

export const tagsOf = (lists: readonly ListSummary[]): ListTag[] => [
  ...new Set(lists.flatMap(({ tags }) => tags)),
];

/** Groups the service's lists by their source. If the chosen tab has no lists, all are shown. */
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
