import { FOREIGN_LANGS, TEXT_LANGUAGES, type TextLanguage } from '@/constants/text-languages';

/** `added_text`: a wordless book that was printed again with words, as box sets like to do. */
export const TEXT_FORMS = ['printed', 'wordless', 'added_text'] as const;
export type TextForm = (typeof TEXT_FORMS)[number];

/** Who a book is written for; null is not judged yet and counts as a children's book. */
const AUDIENCES = ['kids', 'adult', 'restricted'] as const;
export type Audience = (typeof AUDIENCES)[number];

const oneOf =
  <T>(values: readonly T[]) =>
  (value: unknown): T | null =>
    values.includes(value as T) ? (value as T) : null;

export const toTextForm = oneOf(TEXT_FORMS);
export const toTextLanguage = oneOf(TEXT_LANGUAGES);
export const toAudience = oneOf(AUDIENCES);

export const isForeignLanguage = (value: unknown): boolean => oneOf(FOREIGN_LANGS)(value) !== null;

export const notForKids = (audience?: string | null): boolean =>
  audience === 'adult' || audience === 'restricted';

export const countsAsUnread = (book: { audience?: string | null }, read: boolean): boolean =>
  !read && !notForKids(book.audience);

/**
 * What the catalogue, the family and the insight say about a book's text, as one row of a query.
 */
interface TextFacts {
  family_text_form?: TextForm | null;
  family_language?: TextLanguage | null;
  text_form?: TextForm | null;
  insight_language?: TextLanguage | null;
}

export function resolveTextForm(facts: TextFacts): TextForm | null {
  const stated = facts.family_text_form ?? facts.text_form;
  if (stated) return stated;
  if (!facts.insight_language) return null;
  return facts.insight_language === 'wordless' ? 'wordless' : 'printed';
}

export function resolveLanguage(facts: TextFacts): TextLanguage | null {
  if (facts.family_language) return facts.family_language;
  if (resolveTextForm(facts) === 'wordless') return 'wordless';
  if (facts.insight_language !== 'wordless') return facts.insight_language ?? null;
  // The insight speaks of the original without words. The added words are taken to be English.
  return facts.family_text_form === 'added_text' || facts.text_form === 'added_text'
    ? 'en'
    : 'wordless';
}

/** A book with its insight, as the store gives it. */
export interface TextBook extends Omit<TextFacts, 'insight_language'> {
  insight?: { language_of_text?: unknown } | null;
}

const factsOf = (book: TextBook): TextFacts => ({
  ...book,
  insight_language: toTextLanguage(book.insight?.language_of_text),
});

export const effectiveTextForm = (book: TextBook | null): TextForm | null =>
  book && resolveTextForm(factsOf(book));

export const effectiveLanguage = (book: TextBook | null): TextLanguage | null =>
  book && resolveLanguage(factsOf(book));

export const isWordless = (book: TextBook | null): boolean =>
  effectiveTextForm(book) === 'wordless';
