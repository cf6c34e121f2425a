import { LIST_ORIGINS, type ListOrigin, type ListSummary } from '@/store/book-lists';
import { type UiStrings } from '@/strings';

type ListTexts = UiStrings['bookLists'];

/** The ages that a list is for; null unless both the lowest and the highest are known. */
export const listAges = (
  { age_min_months: from, age_max_months: to }: ListSummary,
  t: ListTexts,
): string | null =>
  from === null || to === null ? null : t.factAge(Math.floor(from / 12), Math.ceil(to / 12));

export const followerNames = (
  { followers }: Pick<ListSummary, 'followers'>,
  t: ListTexts,
): string => followers.map(({ name }) => name).join(t.nameSep);

export const facts = (parts: readonly (string | null | false | undefined)[]): string =>
  parts.filter(Boolean).join(' · ');

export const isOfficial = (list: ListSummary): boolean => list.kind === 'official';

export const originOf = ({ origin }: ListSummary): ListOrigin => origin ?? 'editor';

/** The sources of the lists, in the order in which the app shows them. */
export const originsOf = (lists: readonly ListSummary[]): ListOrigin[] =>
  LIST_ORIGINS.filter((origin) => lists.some((list) => originOf(list) === origin));
