import { type AccessRecord } from '@/api/access';
import { ageFit, getCurrentChild } from '@/api/current-child';
import { matchesTokens, searchTokens } from '@/lib/search-tokens';
import { type Child, listChildren } from '@/store/children';
import { listShelfBookIds } from '@/store/shelf';
import { findWishlistShelfMatches, type WishShelfMatch } from '@/store/wish-matches';
import { listWishlist, type WishItem } from '@/store/wishlist';
import { type UiStrings } from '@/strings';

export interface Wishes {
  items: WishItem[];
  /** The books at home that may be the same as a wished one, by the wished book's id. */
  matches: ReadonlyMap<string, WishShelfMatch>;
  /** The child whose age decides which books fit. */
  child: Child | null;
  /** The children's names by their ids. */
  names: ReadonlyMap<string, string>;
  shelvedIds: ReadonlySet<string>;
}

/** Loads the wishes. Those that were declined are only shown to children, on their own devices. */
export async function loadWishes(isChild: boolean): Promise<Wishes> {
  const [items, matches, child, children, shelved] = await Promise.all([
    listWishlist(),
    findWishlistShelfMatches(),
    getCurrentChild(),
    listChildren(),
    listShelfBookIds(),
  ]);
  return {
    items: isChild ? items : items.filter((item) => item.review_status !== 'declined'),
    matches,
    child,
    names: new Map(children.map(({ id, name }) => [id, name])),
    shelvedIds: new Set(shelved),
  };
}

/** Whether the wished book is at home, in this edition or in another one. */
export const isSettled = (item: WishItem): boolean => item.on_shelf || !!item.other_edition;

/** A child's request that waits for an answer. Once the book is at home, none is needed. */
export const isAsked = (item: WishItem): boolean =>
  item.review_status === 'pending' && !item.on_shelf;

const isDeclined = (item: WishItem): boolean => item.review_status === 'declined' && !item.on_shelf;

/** Whether the wish neither waits for the grown-ups' answer nor was declined. */
export const isGranted = (item: WishItem): boolean => !isAsked(item) && !isDeclined(item);

export function searchWishes(items: readonly WishItem[], query: string): WishItem[] {
  const tokens = searchTokens(query);
  return items.filter(({ title, author, isbn }) => matchesTokens(tokens, [title, author, isbn]));
}

/** What stands below the title. */
export function wishMeta(item: WishItem, child: Child | null, t: UiStrings): string {
  const words = t.wishlistPage;
  const day = t.shortDate(item.created_at);
  if (item.on_shelf) return words.cleared(day);
  if (item.other_edition) return words.otherEditionMeta(item.other_edition.title);

  const sources: Record<string, string> = {
    scan: words.sourceScan,
    search: words.sourceSearch,
    detail: words.sourceDetail,
  };
  const source = sources[item.source ?? ''] ?? words.sourceOther;
  const waits = item.ai_status === 'pending' ? words.analyzing : null;
  return [source, day, ageText(item, child, words) ?? waits].filter(Boolean).join(' · ');
}

function ageText(
  { insight }: WishItem,
  child: Child | null,
  t: UiStrings['wishlistPage'],
): string | null {
  const ages = insight?.listen_age;
  if (!ages) return null;
  const suffix = {
    fit: t.fitFitSuffix,
    young: t.fitWaitSuffix,
    old: t.fitSimpleSuffix,
    unknown: '',
  };
  return t.fitBase(ages.min, ages.max) + suffix[ageFit(child, ages.min, ages.max)];
}

/** Says that a child's request waits or was declined; null for other wishes. */
export function reviewLine(
  item: WishItem,
  {
    names,
    isChild,
    isManager,
  }: Pick<Wishes, 'names'> & Pick<AccessRecord, 'isChild' | 'isManager'>,
  { wishReview: t }: UiStrings,
): string | null {
  if (isAsked(item)) {
    if (isChild) return t.tagPendingChild;
    return t.tagPending(names.get(item.child_id ?? '') ?? t.childFallback, isManager);
  }
  if (!isDeclined(item)) return null;
  const { other: _, ...reasons }: Record<string, string> = t.reasons;
  return [t.tagDeclined, reasons[item.review_reason ?? ''], item.review_note]
    .filter(Boolean)
    .join(' · ');
}
