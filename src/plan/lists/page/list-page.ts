import { type AccessRecord, isGrownUp } from '@/api/access';
import { getCurrentChildId } from '@/api/current-child';
import { ageMonthsAt } from '@/lib/day';
import { getBookList, listFollowedListTitles, type ListSummary } from '@/store/book-lists';
import { type Child, listChildren } from '@/store/children';
import { canAddWish, type ListItem, listBookListItems } from '@/store/list-items';

import { listFitsMonths } from '../../list-parts/counts';
import { hasUnread } from '../../list-parts/find-next';
import { isOfficial } from '../list-facts';

/** A list with its books, and how far one child has come with them. */
export interface ListPage {
  list: ListSummary;
  items: ListItem[];
  kids: readonly Child[];
  /** The lists that each child follows, by the child's id. */
  follows: ReadonlyMap<string, { id: string; title: string }[]>;
  viewChildId: string | null;
}

/** On a child's own device, a set is done only when the child has read all volumes at home. */
async function asTheChildSees(item: ListItem, childId: string): Promise<ListItem> {
  const isOn =
    item.kind === 'set' && item.state === 'done' && (await hasUnread(item.book_id, childId));
  return isOn ? { ...item, state: 'reading' } : item;
}

/** Loads the page; null when the list is gone. `ownChildId`: the child whose own device this is. */
export async function loadListPage(
  id: string,
  ownChildId: string | null,
): Promise<ListPage | null> {
  const [list, follows, kids] = await Promise.all([
    getBookList(id),
    listFollowedListTitles(),
    listChildren(),
  ]);
  if (!list) return null;
  const viewChildId = ownChildId ?? list.followers[0]?.child_id ?? (await getCurrentChildId());
  const all = await listBookListItems(id, viewChildId);
  const items = ownChildId
    ? await Promise.all(all.map((item) => asTheChildSees(item, ownChildId)))
    : all;
  return { list, items, kids, follows, viewChildId };
}

export const isFollower = ({ followers }: ListSummary, childId: string): boolean =>
  followers.some(({ child_id }) => child_id === childId);

/** The first book at home that the child has yet to begin, when it follows the list. */
export function nextItem({ list, items, viewChildId, kids }: ListPage) {
  const child = kids.find(({ id }) => id === viewChildId);
  if (!child || !isFollower(list, child.id)) return null;
  const at = items.findIndex(({ state }) => state === 'have');
  return at < 0 ? null : { child, at, item: items[at]! };
}

/** The child that the list is for, when there is no doubt about it. */
function soleCandidate({ list, kids }: ListPage): Child | null {
  if (kids.length === 1) return kids[0]!;
  const fitting = kids.filter(({ birthday }) => listFitsMonths(list, ageMonthsAt(birthday)));
  return fitting.length === 1 ? fitting[0]! : null;
}

export const mayFollow = (access: AccessRecord): boolean => access.perms.plan && isGrownUp(access);

type ListOffer =
  | { kind: 'back' | 'addBooks' | 'followWho' | 'star' }
  | { kind: 'followOne'; child: Child }
  | { kind: 'fillMissing'; count: number };

/** The one thing that the page offers in the capsule. */
export function listOffer(page: ListPage | null | undefined, access: AccessRecord): ListOffer {
  if (!page || access.pending || access.isChild) return { kind: 'back' };
  const { list, items, kids } = page;
  if (!isOfficial(list)) return { kind: 'addBooks' };

  const choosesFollowers = mayFollow(access) && kids.length > 0;
  if (choosesFollowers) {
    const child = soleCandidate(page);
    if (child && !isFollower(list, child.id)) return { kind: 'followOne', child };
    if (!child && list.followers.length === 0) return { kind: 'followWho' };
  }
  const count = items.filter(canAddWish).length;
  if (list.followers.length > 0 && count > 0) return { kind: 'fillMissing', count };
  return { kind: choosesFollowers || list.starred ? 'back' : 'star' };
}
