import { ABILITY_KEYS, ABILITY_MAX, type AbilityKey } from '@/constants/abilities';
import { type GenreKey, isGenreKey } from '@/constants/genres';
import { type TextLanguage } from '@/constants/text-languages';
import { bookLanguage } from '@/lib/book-language';
import { type AgeRange, ageRange, textList } from '@/lib/insight';
import { parseJson } from '@/lib/json';
import { toTextForm, toTextLanguage } from '@/lib/text-form';

import { FAMILY_FACTS } from './books';
import { getDb } from './db';
import { logsOf } from './log-filters';
import { type Reaction, REACTIONS } from './reactions';
import { type ReadingMode } from './reading-logs';
import { untilChange } from './until-change';

export type AbilityScores = Record<AbilityKey, number>;

/** A reading with the data of its book that insights and milestones are made from. */
export interface AnalyticsLog {
  id: string;
  book_id: string;
  read_at: string;
  logged_at: string | null;
  user_id: string | null;
  user_name: string | null;
  duration_min: number | null;
  reaction: Reaction | null;
  age_months: number | null;
  mode: ReadingMode | null;
  page_no: number | null;
  finished: number | null;
  title: string;
  cover_url: string | null;
  author: string | null;
  kind: 'single' | 'set' | 'volume';
  pages: number | null;
  parent_id: string | null;
  abilities: AbilityScores | null;
  /** The evaluation says that abilities do not apply to this book. */
  abilities_na: boolean;
  genres: GenreKey[] | null;
  themes: string[];
  /** The same themes in English, or empty. */
  themes_en: string[];
  language: TextLanguage | null;
  listen_age: AgeRange | null;
}

/** The scores from an evaluation's list of abilities; null if the list is missing or empty. */
export function abilityScores(list: unknown): AbilityScores | null {
  if (!Array.isArray(list) || list.length === 0) return null;
  const scores = Object.fromEntries(ABILITY_KEYS.map((key) => [key, 0])) as AbilityScores;
  for (const item of list) {
    if (!ABILITY_KEYS.includes(item?.key)) continue;
    scores[item.key as AbilityKey] = Math.min(ABILITY_MAX, Math.max(0, Number(item.score) || 0));
  }
  return scores;
}

export const parseAbilityScores = (text: string | null): AbilityScores | null =>
  abilityScores(parseJson(text));

export function isEmptyJsonArray(text: string | null): boolean {
  const list = parseJson(text);
  return Array.isArray(list) && list.length === 0;
}

export function parseGenres(text: string | null): GenreKey[] | null {
  const list = parseJson(text);
  return Array.isArray(list) ? list.filter(isGenreKey) : null;
}

/**
 * Parses the themes of an evaluation, which a query returns as the JSON text of a list. An odd
 * evaluation may have a plain text or a number instead.
 */
export function parseThemeList(value: unknown): string[] {
  if (typeof value !== 'string' || !value.startsWith('[')) return textList(value);
  const list = parseJson(value);
  return Array.isArray(list) ? textList(list) : [];
}

/** The fields of a log that describe its book. They are the same in all logs of the book. */
type BookSide = Omit<AnalyticsLog, keyof LogSide>;

type LogSide = Pick<
  AnalyticsLog,
  | 'id'
  | 'book_id'
  | 'read_at'
  | 'logged_at'
  | 'user_id'
  | 'user_name'
  | 'duration_min'
  | 'reaction'
  | 'age_months'
  | 'mode'
  | 'page_no'
  | 'finished'
>;

type LogRow = Record<
  Exclude<keyof LogSide, 'duration_min' | 'age_months' | 'page_no' | 'finished'>,
  string | null
> &
  Pick<AnalyticsLog, 'id' | 'book_id' | 'read_at' | 'page_no' | 'finished'> & {
    duration_min: unknown;
    age_months: unknown;
    note: string | null;
  };

type BookRow = Record<
  | 'isbn'
  | 'cover_url'
  | 'author'
  | 'kind'
  | 'parent_id'
  | 'text_form'
  | 'family_text_form'
  | 'family_language'
  | 'insight_language'
  | 'abilities'
  | 'genres',
  string | null
> &
  Record<'themes' | 'themes_en' | 'listen_min' | 'listen_max', unknown> & {
    id: string;
    title: string;
    pages: number | null;
  };

function modeOf({ mode, note }: LogRow): ReadingMode | null {
  if (mode === 'solo' || mode === 'together') return mode;
  return note === 'coread' ? 'together' : null;
}

/**
 * Copies field by field. With the spread syntax, joining years of logs takes longer than reading
 * them from the database.
 */
const joined = (row: LogRow, book: BookSide): AnalyticsLog => ({
  id: row.id,
  book_id: row.book_id,
  read_at: row.read_at.replace('T', ' '),
  logged_at: row.logged_at,
  user_id: row.user_id,
  user_name: row.user_name,
  duration_min:
    typeof row.duration_min === 'number' && row.duration_min > 0 ? row.duration_min : null,
  reaction: REACTIONS.find((known) => known === row.reaction) ?? null,
  age_months: typeof row.age_months === 'number' ? row.age_months : null,
  mode: modeOf(row),
  page_no: row.page_no,
  finished: row.finished,
  title: book.title,
  cover_url: book.cover_url,
  author: book.author,
  kind: book.kind,
  pages: book.pages,
  parent_id: book.parent_id,
  abilities: book.abilities,
  abilities_na: book.abilities_na,
  genres: book.genres,
  themes: book.themes,
  themes_en: book.themes_en,
  language: book.language,
  listen_age: book.listen_age,
});

function toBookSide(row: BookRow): BookSide {
  const themes = parseThemeList(row.themes);
  const english = parseThemeList(row.themes_en);
  return {
    title: row.title,
    cover_url: row.cover_url,
    author: row.author?.trim() || null,
    kind: row.kind === 'set' || row.kind === 'volume' ? row.kind : 'single',
    pages: row.pages,
    parent_id: row.parent_id,
    abilities: parseAbilityScores(row.abilities),
    abilities_na: isEmptyJsonArray(row.abilities),
    genres: parseGenres(row.genres),
    themes,
    themes_en: english.length === themes.length ? english : [],
    language: bookLanguage({
      title: row.title,
      isbn: row.isbn,
      family_text_form: toTextForm(row.family_text_form),
      family_language: toTextLanguage(row.family_language),
      text_form: toTextForm(row.text_form),
      insight: { language_of_text: row.insight_language },
    }),
    listen_age: ageRange(row.listen_min, row.listen_max),
  };
}

/**
 * Reads each book's evaluation once, not once for each of its logs. Where nobody could judge the book,
 * an older evaluation has an empty list of abilities. That doesn't say that they don't apply.
 */
export async function readLogsForAnalytics(childId?: string | null): Promise<AnalyticsLog[]> {
  const db = await getDb();
  const of = logsOf(childId);
  const [logs, books] = await Promise.all([
    db.getAll<LogRow>(
      `SELECT id, book_id, read_at, logged_at, user_id, user_name, duration_min, reaction,
         age_months, mode, page_no, finished, note
       FROM reading_logs WHERE ${of.sql} ORDER BY read_at`,
      of.params,
    ),
    db.getAll<BookRow>(
      `SELECT b.id, b.isbn, b.title, COALESCE(f.cover_url, b.cover_url) AS cover_url, b.author, b.kind,
         b.parent_id, b.pages, b.text_form, ${FAMILY_FACTS},
         b.facts ->> '$.language_of_text' AS insight_language,
         IIF(b.facts ->> '$.evidence_level' IS 'none', NULL, b.facts ->> '$.abilities') AS abilities,
         b.facts ->> '$.genres' AS genres,
         b.facts ->> '$.themes' AS themes, b.facts ->> '$.translations.en.themes' AS themes_en,
         COALESCE(b.facts ->> '$.listen_age.min', b.facts ->> '$.min_age') AS listen_min,
         COALESCE(b.facts ->> '$.listen_age.max', b.facts ->> '$.max_age') AS listen_max
       FROM (SELECT *, CASE WHEN json_valid(insight) THEN insight END AS facts FROM books) b
       LEFT JOIN family_books f ON f.book_id = b.id
       WHERE b.id IN (SELECT book_id FROM reading_logs WHERE ${of.sql})`,
      of.params,
    ),
  ]);
  const sides = new Map(books.map((book) => [book.id, toBookSide(book)]));
  return logs.flatMap((log) => {
    const book = sides.get(log.book_id);
    return book ? [joined(log, book)] : [];
  });
}

const loadOnce = untilChange((childId: string | null) => readLogsForAnalytics(childId));

/**
 * Reads the logs only once until something changes. Callers may change the list, which is their
 * own, but not the records in it, which are shared.
 */
export const listLogsForAnalytics = async (childId?: string | null): Promise<AnalyticsLog[]> => [
  ...(await loadOnce(childId || null)),
];

/** The scores of the books on the shelf whose evaluation has any. */
export async function listShelfAbilityScores(): Promise<Map<string, AbilityScores>> {
  const db = await getDb();
  const rows = await db.getAll<{ id: string; abilities: string | null }>(
    `SELECT b.id, CASE WHEN json_valid(b.insight) THEN b.insight ->> '$.abilities' END AS abilities
     FROM family_books f JOIN books b ON b.id = f.book_id
     WHERE f.deleted = 0 AND b.insight IS NOT NULL`,
  );
  const scores = new Map<string, AbilityScores>();
  for (const { id, abilities } of rows) {
    const own = parseAbilityScores(abilities);
    if (own) scores.set(id, own);
  }
  return scores;
}
