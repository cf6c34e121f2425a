/*
 * Turns the server's evaluation of a book from loose JSON into a `BookInsight` whose gaps are
 * filled with null, zero or empty values, and picks the language of its texts. `parseInsight`
 * reads the stored text and hands it to `normalizeInsight`, which checks field by field and drops
 * list items that it can't use. For display, `resolveContentLang` names a language and
 * `localizedInsight` lays the texts of that language over the Chinese ones. Nothing is changed in
 * place, so the original insight stays ready for another language.
 */
import { type AbilityKey } from '@/constants/abilities';
import {
  CONTENT_HOWS,
  CONTENT_SCOPES,
  isContentTag,
  type ContentHow,
  type ContentScope,
  type ContentTag,
} from '@/constants/content-notes';
import { type GenreKey, isGenreKey } from '@/constants/genres';
import { type TextLanguage } from '@/constants/text-languages';

import { parseJson } from './json';
import { toTextLanguage } from './text-form';

/** Years of age. */
export interface AgeRange {
  min: number;
  max: number;
}

interface InsightAbility {
  /** One of the ability keys, or a newer one that this app does not know. */
  key: AbilityKey | (string & {});
  score: number;
  evidence: string;
}

interface PagePrompt {
  no: number;
  parts: { zh: string; en?: string; quote?: true }[];
}

/**
 * Both the type and the check use this list; a source that isn't in it is read as `review`.
 */
const NOTE_SOURCES = ['review', 'publisher', 'parent_report', 'pages', 'ai'] as const;
const EVIDENCE_LEVELS = ['sourced', 'thin', 'none', 'pages'] as const;

export interface ContentNote {
  tag: ContentTag;
  how: ContentHow | null;
  scope: ContentScope | null;
  where: string | null;
  evidence: string;
  source: (typeof NOTE_SOURCES)[number];
}

/** The texts of an insight in another language, as the server sends them. */
export interface InsightTranslation {
  summary?: string | null;
  themes?: string[] | null;
  acclaim_evidence?: string[] | null;
  review_digest?: string | null;
  text_features?: Record<string, unknown> | null;
  abilities?: { evidence?: string }[] | null;
  content_notes?: { where?: string | null; evidence?: string | null }[] | null;
}

export interface OutsideRating {
  score: number;
  count?: number | null;
}

/**
 * What the server's evaluation says of a book, in Chinese. `translations` has its texts in other
 * languages.
 */
export interface BookInsight {
  summary: string;
  listen_age: AgeRange | null;
  independent_read_age: AgeRange | null;
  /**
   * 0 also where the server sent no number.
   */
  acclaim: number;
  acclaim_evidence: string[];
  ratings: { douban: OutsideRating | null; goodreads: OutsideRating | null };
  themes: string[];
  language_of_text: TextLanguage | null;
  abilities: InsightAbility[];
  text_features: Record<string, unknown>;
  leveling: Record<string, unknown> | null;
  evidence_level: (typeof EVIDENCE_LEVELS)[number] | null;
  page_prompts: PagePrompt[];
  /**
   * Null if no list was sent, empty if the list held no genre that this app knows.
   */
  genres: GenreKey[] | null;
  content_notes: ContentNote[] | null;
  review_digest: string;
  translations: Record<string, InsightTranslation | undefined>;
}

type Raw = Record<string, unknown>;

const isObject = (value: unknown): value is Raw =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * The text is only trimmed for the check: “ 看这里” keeps its space.
 */
const isFilled = (value: unknown): value is string =>
  typeof value === 'string' && value.trim() !== '';

const textOr = (value: unknown): string => (typeof value === 'string' ? value : '');

const memberOf = <T>(values: readonly T[], value: unknown): T | null =>
  values.includes(value as T) ? (value as T) : null;

/**
 * Equal limits are a range, 6 to 3 is none.
 */
export function ageRange(min: unknown, max: unknown): AgeRange | null {
  return typeof min === 'number' && typeof max === 'number' && min <= max ? { min, max } : null;
}

const rangeOf = (value: unknown) => (isObject(value) ? ageRange(value.min, value.max) : null);

/** A list of texts, or one text that separates them by semicolons and line breaks. */
export function textList(value: unknown): string[] {
  // Semicolons may be wide or plain. “友谊； 勇气;” splits into three pieces, of which the empty last
  // one is dropped below.
  const items = Array.isArray(value) ? value : textOr(value).split(/[；;\r\n]/);
  return items.map((item) => String(item ?? '').trim()).filter((item) => item !== '');
}

/**
 * A proper range under `listen_age` wins; otherwise `min_age` and `max_age` have to be numbers, in
 * whatever order they stand.
 */
function listenAge(raw: Raw): AgeRange | null {
  const { min_age: min, max_age: max } = raw;
  return (
    rangeOf(raw.listen_age) ??
    (typeof min === 'number' && typeof max === 'number' ? { min, max } : null)
  );
}

/**
 * Gives a list of one prompt or none, so that `flatMap` drops what can't be used. A prompt needs a
 * numeric `no` and at least one part with Chinese text.
 */
function pagePrompt(item: unknown): PagePrompt[] {
  if (!isObject(item) || typeof item.no !== 'number' || !Array.isArray(item.parts)) return [];
  const parts = item.parts
    .filter((part): part is Raw & { zh: string } => isObject(part) && isFilled(part.zh))
    .map((part) => ({
      zh: part.zh,
      ...(isFilled(part.en) && { en: part.en }),
      ...(!!part.quote && { quote: true as const }),
    }));
  return parts.length > 0 ? [{ no: item.no, parts }] : [];
}

/**
 * Gives one note or none, like `pagePrompt`. An unknown tag or blank evidence discards the note;
 * the other fields fall back, so that a `how` of “recurring” becomes the scope and leaves `how`
 * null.
 */
function contentNote(item: unknown): ContentNote[] {
  if (!isObject(item) || !isContentTag(item.tag) || !isFilled(item.evidence)) return [];
  return [
    {
      tag: item.tag,
      how: memberOf(CONTENT_HOWS, item.how),
      // Older insights have the scope under `how`.
      scope: memberOf(CONTENT_SCOPES, item.scope) ?? memberOf(CONTENT_SCOPES, item.how),
      where: isFilled(item.where) ? item.where : null,
      evidence: item.evidence,
      source: memberOf(NOTE_SOURCES, item.source) ?? 'review',
    },
  ];
}

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/**
 * Any plain object gives a whole insight, even `{}`; texts, numbers and arrays give null. The
 * result is built anew, so a new field of the server has to be added here to get through.
 */
export function normalizeInsight(raw: unknown): BookInsight | null {
  if (!isObject(raw)) return null;
  const ratings = (isObject(raw.ratings) ? raw.ratings : {}) as Partial<BookInsight['ratings']>;
  return {
    summary: textOr(raw.summary),
    listen_age: listenAge(raw),
    independent_read_age: rangeOf(raw.independent_read_age),
    acclaim: typeof raw.acclaim === 'number' ? raw.acclaim : 0,
    acclaim_evidence: textList(raw.acclaim_evidence),
    ratings: { douban: ratings.douban ?? null, goodreads: ratings.goodreads ?? null },
    themes: textList(raw.themes),
    language_of_text: toTextLanguage(raw.language_of_text),
    abilities: listOf(raw.abilities).filter(
      (item) => isObject(item) && typeof item.key === 'string',
    ) as InsightAbility[],
    text_features: isObject(raw.text_features) ? raw.text_features : {},
    leveling: isObject(raw.leveling) ? raw.leveling : null,
    evidence_level: memberOf(EVIDENCE_LEVELS, raw.evidence_level),
    page_prompts: listOf(raw.page_prompts).flatMap(pagePrompt),
    genres: Array.isArray(raw.genres) ? raw.genres.filter(isGenreKey) : null,
    content_notes: Array.isArray(raw.content_notes) ? raw.content_notes.flatMap(contentNote) : null,
    review_digest: textOr(raw.review_digest),
    translations: isObject(raw.translations)
      ? (raw.translations as BookInsight['translations'])
      : {},
  };
}

/** Reads an insight from the text in the database; null if that can't be read. */
export function parseInsight(text: string | null): BookInsight | null {
  return normalizeInsight(parseJson(text));
}

/**
 * `Object.hasOwn` keeps a language such as “constructor” from finding what objects inherit.
 */
const translationOf = (insight: BookInsight, lang: string) =>
  Object.hasOwn(insight.translations, lang) ? (insight.translations[lang] ?? null) : null;

/**
 * Chinese counts as translated even without an insight, since its own texts are Chinese.
 */
export const hasTranslation = (insight: BookInsight | null, lang: string): boolean =>
  lang === 'zh' || (!!insight && translationOf(insight, lang) !== null);

/** The language to show an insight in; `auto` follows the language of the book. */
export function resolveContentLang(
  insight: BookInsight | null,
  preferred: string,
  fallback: string,
): string {
  const text = insight?.language_of_text;
  // Only English and Chinese books are followed. For a French one the fallback is tried, and the
  // last line settles on Chinese if that isn't translated.
  const followed = text === 'en' || text === 'zh' ? text : fallback;
  const lang = preferred === 'auto' ? followed : preferred;
  return hasTranslation(insight, lang) ? lang : 'zh';
}

/** The insight with the texts of a language laid over its own. */
export function localizedInsight(insight: BookInsight, lang: string): BookInsight {
  const over = lang === 'zh' ? null : translationOf(insight, lang);
  // The same object comes back, not a copy.
  if (!over) return insight;
  const { abilities, content_notes: notes } = over;
  // An empty summary or list in the translation does replace the original, as `??` passes over
  // null and undefined alone. A note's evidence uses `||`, so there an empty text keeps the
  // original.
  return {
    ...insight,
    summary: over.summary ?? insight.summary,
    themes: over.themes ?? insight.themes,
    acclaim_evidence: over.acclaim_evidence ?? insight.acclaim_evidence,
    review_digest: over.review_digest ?? insight.review_digest,
    text_features: over.text_features ?? insight.text_features,
    // Translated texts are matched by their position. A list of another length doesn't fit this
    // insight, and isn't used.
    abilities:
      abilities?.length === insight.abilities.length
        ? insight.abilities.map((ability, at) => ({
            ...ability,
            evidence: abilities[at]?.evidence ?? '',
          }))
        : insight.abilities,
    content_notes:
      insight.content_notes && notes?.length === insight.content_notes.length
        ? insight.content_notes.map((note, at) => ({
            ...note,
            where: notes[at]?.where ?? note.where,
            evidence: notes[at]?.evidence || note.evidence,
          }))
        : insight.content_notes,
  };
}

/**
 * If a key occurs twice, the later ability wins; without an insight the map is empty.
 */
export function abilityMap(insight: BookInsight | null): Map<string, InsightAbility> {
  return new Map((insight?.abilities ?? []).map((ability) => [ability.key, ability]));
}
