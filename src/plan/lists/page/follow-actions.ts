/*
 * Works out how the wanted followers differ from the present ones, saves the difference in one
 * transaction and reports it in a single notice. The present state comes from the loaded page, and
 * only children in `page.kids` can change.
 */
import { notify } from '@/capsule';
import { getDb } from '@/store/db';
import { mustBeThere } from '@/store/gone';
import { followList, unfollowList } from '@/store/list-follows';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { isFollower, type ListPage } from './list-page';

/** Lets exactly these children follow the list, and shows a notice about what has changed. */
export async function setFollowers(page: ListPage, childIds: readonly string[]): Promise<void> {
  const { list, items, kids } = page;
  const { bookLists: t, lanes, common } = currentStrings();
  // If a and b follow and `childIds` is [b, c], then c is added, a is removed and b isn't touched.
  const added = kids.filter(({ id }) => childIds.includes(id) && !isFollower(list, id));
  const removed = kids.filter(({ id }) => !childIds.includes(id) && isFollower(list, id));
  if (added.length + removed.length === 0) return;

  const db = await getDb();
  // The check and all writes share `tx`, and the check comes before the first write.
  await db.withTransaction(async (tx) => {
    await mustBeThere('book_lists', list.id, tx);
    for (const { id } of added) await followList(id, list.id, tx);
    for (const { id } of removed) await unfollowList(id, list.id, tx);
  });

  const names = (children: typeof kids) => children.map(({ name }) => name).join(t.nameSep);
  const title = common.quoted(list.title);
  if (added.length === 0) {
    notify(t.unfollowedToast(names(removed)), { tone: 'info', detail: title });
  } else {
    // `every` is true for an empty array, so the length test keeps an empty list from counting as
    // "none at home".
    const noneAtHome = items.length > 0 && items.every((item) => !item.on_shelf);
    notify(t.followedToast(names(added)), {
      tone: 'success',
      route: '/(tabs)/plan',
      detail:
        removed.length > 0
          ? t.unfollowedToast(names(removed))
          : [title, noneAtHome && lanes.followedNoneAtHome].filter(Boolean).join(' · '),
    });
  }
  void sync();
}
