import { type AccessRecord } from '@/api/access';
import { isAppLinkTarget, targetHref } from '@/api/app-links';
import { type FaqItem } from '@/api/wire/content';
import { holds, searchForm } from '@/lib/search-tokens';
import { type UiStrings } from '@/strings';

/** The subjects, in the order in which they first appear. */
export const faqCategories = (items: FaqItem[]): string[] => [
  ...new Set(items.map(({ category }) => category)),
];

/** The words of an answer, with the captions of its pictures but without any addresses. */
const plainText = (answer: string) => answer.replace(/\]\([^)]*\)|[*#>!]/g, ' ');

/** Whether all words of the search are somewhere in the question or its answer. */
export function faqMatches({ q, a }: Pick<FaqItem, 'q' | 'a'>, search: string): boolean {
  const text = searchForm(`${q}\n${plainText(a)}`);
  return searchForm(search)
    .trim()
    .split(/\s+/)
    .every((word) => holds(text, word));
}

export const relatedFaq = (items: FaqItem[], { id, category }: FaqItem, limit = 2): FaqItem[] =>
  items.filter((other) => other.category === category && other.id !== id).slice(0, limit);

/** The button below an answer; null if there is none, or if this user can't open its page. */
export function faqLink(
  link: FaqItem['link'],
  { faqPage: t }: Pick<UiStrings, 'faqPage'>,
  isGuest: boolean,
  access: AccessRecord,
): { href: string; label: string } | null {
  if (!link || !isAppLinkTarget(link.target)) return null;
  const href = targetHref(link.target, isGuest, access);
  return href ? { href, label: link.label || t.linkDefault[link.target] } : null;
}
