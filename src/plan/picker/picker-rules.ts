import { type ListOrigin, type ListSummary } from '@/store/book-lists';
import { type UiStrings } from '@/strings';

import { type ListLane } from '../lanes/list-lane';
import { listFitsMonths } from '../list-parts/counts';
import {
  facts,
  followerNames,
  isOfficial,
  listAges,
  originOf,
  originsOf,
} from '../lists/list-facts';

export type PickerTab = 'all' | 'family' | ListOrigin;

export interface PickerView {
  lists: ListSummary[];
  months: number | null;
  /** Only lists for the child's age. */
  fits: boolean;
  tab: PickerTab;
  /** Which of the service's lists stood among the saved ones when the picker opened. */
  isSaved: (list: ListSummary) => boolean;
}

/** What the picker shows under its chips. */
export function arrangePicker({ lists, months, fits, tab: chosen, isSaved }: PickerView) {
  const officials = lists.filter(isOfficial);
  const shown = fits ? officials.filter((list) => listFitsMonths(list, months)) : officials;
  const origins = originsOf(shown);
  const tab: PickerTab =
    chosen === 'all' || chosen === 'family' || origins.includes(chosen) ? chosen : 'all';

  const hasSections = tab === 'all' || tab === 'family';
  const created = lists.filter((list) => !isOfficial(list));
  const saved = officials.filter(isSaved);
  const groups = origins
    .filter((origin) => tab === 'all' || tab === origin)
    .map((origin) => ({
      origin,
      lists: shown.filter((list) => originOf(list) === origin && !(hasSections && isSaved(list))),
    }))
    .filter((group) => group.lists.length > 0);
  return { tab, origins, sections: hasSections ? { created, saved } : null, groups };
}

/** How many lists there are, and how many of them the child follows. */
export function pickerLine(
  { lists, months, fits, isSaved }: PickerView,
  tab: PickerTab,
  followed: readonly string[],
  childName: string | null,
  t: UiStrings['lanes'],
): string {
  const countFollowed = (among: ListSummary[]) =>
    among.filter(({ id }) => followed.includes(id)).length;
  if (tab === 'family' || !lists.some(isOfficial)) {
    const own = lists.filter((list) => !isOfficial(list) || isSaved(list));
    return t.pickSubAll(own.length, countFollowed(own));
  }
  const all = lists.filter((list) => isOfficial(list) && (tab === 'all' || originOf(list) === tab));
  const count = tab === 'all' ? followed.length : countFollowed(all);
  const fitting = all.filter((list) => listFitsMonths(list, months)).length;
  return fits && fitting < all.length
    ? t.pickSubFit(childName ?? '', fitting, count, all.length)
    : t.pickSubAll(all.length, count);
}

interface CardMeta {
  childId: string | null;
  /**
   * True while the picker filters by the child's age and the list fits. Its card then needn't tell
   * the ages.
   */
  hidesAge: boolean;
}

export function listCardMeta(
  list: ListSummary,
  { childId, hidesAge }: CardMeta,
  { bookLists: t, lanes }: UiStrings,
): string {
  const { item_count, on_shelf_count } = list;
  const followers = list.followers.filter((follower) => follower.child_id !== childId);
  return facts([
    t.factBooks(item_count),
    isOfficial(list) && !hidesAge && listAges(list, t),
    item_count > 0 && (on_shelf_count > 0 ? t.factHave(on_shelf_count) : lanes.haveNone),
    followers.length > 0 && t.following(followerNames({ followers }, t)),
  ]);
}

/**
 * Whether books of the list are missing at home that nobody has wished for yet. For a list that
 * isn't in `lanes`, any missing book is enough.
 */
export function listMissing(
  list: ListSummary | undefined,
  lanes: ReadonlyMap<string, ListLane>,
): boolean {
  if (!list) return false;
  const lane = lanes.get(list.id);
  return lane ? lane.missingUnwished > 0 : list.item_count > list.on_shelf_count;
}
