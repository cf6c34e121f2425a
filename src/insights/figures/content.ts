import { ABILITY_KEYS, type AbilityKey } from '@/constants/abilities';
import { GENRE_KEYS, type GenreKey } from '@/constants/genres';
import { TEXT_LANGUAGES, type TextLanguage } from '@/constants/text-languages';
import { ageFit, childAgeKnown } from '@/api/current-child';
import { countsAsUnread, notForKids } from '@/lib/text-form';
import { type AbilityScores, type AnalyticsLog } from '@/store/analytics-logs';
import { type Child } from '@/store/children';
import { type ShelfBook } from '@/store/shelf-books';
import { wholeReadings } from '@/store/this-reading';

import { bookCount, bookOf, byText, type CoverBook, sum } from './days';
import { GATE } from './limits';

type BarLevel = 1 | 2 | 3;

interface Bar {
  share: number;
  /** The bar's length; the longest bar has 1. */
  fill: number;
  level: BarLevel;
}

const barOf = (share: number, longest: number): Bar => {
  const fill = share / longest;
  return { share, fill, level: fill >= 0.9 ? 3 : fill >= 0.5 ? 2 : 1 };
};

interface AbilityShare {
  key: AbilityKey;
  share: number;
}

/**
 * How the scores of the books read are spread over the abilities, the strongest first. Null if no
 * book has a score.
 */
export function abilityShares(scored: AnalyticsLog[]): AbilityShare[] | null {
  const sums = ABILITY_KEYS.map((key) => ({
    key,
    score: sum(scored.map(({ abilities }) => abilities?.[key] ?? 0)),
  }));
  const total = sum(sums.map(({ score }) => score));
  if (total === 0) return null;
  return sums
    .map(({ key, score }) => ({ key, share: score / total }))
    .sort((a, b) => b.share - a.share);
}

/** An ability comes short when it has less than half of an even share. */
export const isGap = (share: number): boolean => share < GATE.abilityGapRatio / ABILITY_KEYS.length;

export interface AbilityGap {
  key: AbilityKey;
  books: CoverBook[];
  total: number;
}

export interface AbilityFigures {
  rows: (Bar & { key: AbilityKey })[];
  basisLogs: number;
  unratedLogs: number;
  naLogs: number;
  gap: AbilityGap | null;
}

/**
 * Unread books that are strong in an ability and may suit the child's age, the strongest first.
 */
export function gapBooks(
  key: AbilityKey,
  shelf: ShelfBook[],
  scores: Map<string, AbilityScores>,
  read: ReadonlySet<string>,
  child: Child | null,
): ShelfBook[] {
  const hasAge = childAgeKnown(child);
  const suits = ({ listen_age: age }: ShelfBook) =>
    !hasAge || !age || ageFit(child, age.min, age.max) === 'fit';
  const scoreOf = ({ id }: ShelfBook) => scores.get(id)?.[key] ?? 0;
  return shelf
    .filter((book) => book.kind !== 'set' && countsAsUnread(book, read.has(book.id)))
    .filter((book) => scoreOf(book) >= GATE.gapBookScore && suits(book))
    .sort((a, b) => scoreOf(b) - scoreOf(a));
}

export const coverOf = ({ id, title, cover_url }: ShelfBook): CoverBook => ({
  book_id: id,
  title,
  cover_url,
});

/** The six abilities are a measure for younger children, so books for older ones don't count. */
const isForOlder = ({
  listen_age: age,
  abilities_na = false,
}: Pick<AnalyticsLog, 'listen_age'> & { abilities_na?: boolean }): boolean =>
  age ? age.min >= GATE.abilityAge : abilities_na;

export function abilityCard(
  logs: AnalyticsLog[],
  shelf: ShelfBook[] | null = null,
  scores: Map<string, AbilityScores> | null = null,
  read: ReadonlySet<string> = new Set(),
  child: Child | null = null,
): AbilityFigures | null {
  const scored = logs.filter((log) => log.abilities && !isForOlder(log));
  if (scored.length < GATE.abilityLogs || bookCount(scored) < GATE.abilityBooks) return null;
  const shares = abilityShares(scored);
  if (!shares) return null;
  const last = shares.at(-1)!;
  const strong = shelf && scores ? gapBooks(last.key, shelf, scores, read, child) : [];
  const books = strong.filter((book) => !isForOlder(book)).map(coverOf);
  const naLogs = logs.filter(isForOlder).length;
  return {
    rows: shares.map(({ key, share }) => ({ key, ...barOf(share, shares[0].share) })),
    basisLogs: scored.length,
    unratedLogs: logs.length - scored.length - naLogs,
    naLogs,
    gap: isGap(last.share) ? { key: last.key, books, total: books.length } : null,
  };
}

const MOST_ROWS = 6;

export interface GenreFigures {
  rows: (Bar & { key: GenreKey; logs: number })[];
  basisLogs: number;
  uncoveredLogs: number;
}

export function genreCard(logs: AnalyticsLog[]): GenreFigures | null {
  const covered = logs.filter(({ genres }) => genres);
  const filed = covered.filter(({ genres }) => genres!.length > 0);
  if (covered.length === 0 || covered.length / logs.length < GATE.genreCoverage) return null;
  if (filed.length < GATE.genreLogs || bookCount(filed) < GATE.genreBooks) return null;
  const counts = new Map<GenreKey, number>();
  for (const { genres } of filed)
    for (const key of new Set(genres)) counts.set(key, (counts.get(key) ?? 0) + 1);
  const rows = GENRE_KEYS.flatMap((key) => ({ key, logs: counts.get(key) ?? 0 }))
    .filter((row) => row.logs > 0)
    .sort((a, b) => b.logs - a.logs)
    .slice(0, MOST_ROWS);
  return {
    rows: rows.map((row) => ({
      ...row,
      ...barOf(row.logs, rows[0].logs),
      share: row.logs / filed.length,
    })),
    basisLogs: filed.length,
    uncoveredLogs: logs.length - covered.length,
  };
}

export interface LangSlice {
  key: TextLanguage | 'more';
  n: number;
  /** The languages behind the row `more`. */
  langs?: TextLanguage[];
}

/** The languages read, the most frequent first. Null unless at least two were read often enough. */
export function langMix(logs: AnalyticsLog[]): LangSlice[] | null {
  const counts = new Map<TextLanguage, number>();
  for (const { language } of logs)
    if (language) counts.set(language, (counts.get(language) ?? 0) + 1);
  const slice = (key: TextLanguage): LangSlice[] =>
    counts.has(key) ? [{ key, n: counts.get(key)! }] : [];
  const named = TEXT_LANGUAGES.filter(
    (key) => key !== 'bilingual' && key !== 'wordless' && key !== 'other',
  )
    .flatMap(slice)
    .sort((a, b) => b.n - a.n);
  const rest = [...named.slice(GATE.langTop), ...slice('other')];
  const rows = named.slice(0, GATE.langTop);
  if (rest.length > 0)
    rows.push({
      key: 'more',
      n: sum(rest.map(({ n }) => n)),
      langs: rest.map(({ key }) => key as TextLanguage),
    });
  if (rows.filter(({ n }) => n >= GATE.langEach).length < 2) return null;
  return [...rows, ...slice('bilingual'), ...slice('wordless')];
}

export interface MixFigures {
  lang: LangSlice[] | null;
  fresh: { fresh: number; reread: number } | null;
}

/**
 * The first log of each book, unless the child knew the book before the family used this app. `all`
 * has to be in the order of reading.
 */
export function firstLogs(
  all: AnalyticsLog[],
  knownBefore: ReadonlySet<string> = new Set(),
): Map<string, AnalyticsLog> {
  const first = new Map<string, AnalyticsLog>();
  for (const log of all)
    if (!first.has(log.book_id) && !knownBefore.has(log.book_id)) first.set(log.book_id, log);
  return first;
}

export function mixCard(
  logs: AnalyticsLog[],
  all: AnalyticsLog[],
  knownBefore?: ReadonlySet<string>,
): MixFigures | null {
  const lang = langMix(logs);
  const ofBooks = logs.filter(({ kind }) => kind !== 'set');
  const isMany = bookCount(ofBooks) >= GATE.rereadBooks;
  if (!lang && !isMany) return null;
  const first = firstLogs(all, knownBefore);
  const fresh = ofBooks.filter((log) => first.get(log.book_id)?.id === log.id).length;
  return { lang, fresh: isMany ? { fresh, reread: ofBooks.length - fresh } : null };
}

export interface CountedBook extends CoverBook {
  count: number;
}

/** The most read first. Of books that were read equally often, the one read last comes first. */
export function booksByReads(logs: AnalyticsLog[]): CountedBook[] {
  const books = new Map<string, { count: number; last: AnalyticsLog }>();
  for (const log of logs)
    books.set(log.book_id, { count: (books.get(log.book_id)?.count ?? 0) + 1, last: log });
  return [...books.values()]
    .sort((a, b) => b.count - a.count || byText(b.last.read_at, a.last.read_at))
    .map(({ count, last }) => ({ ...bookOf(last), count }));
}

export interface RereadFigures {
  top: CountedBook[];
}

export function rereadCard(logs: AnalyticsLog[]): RereadFigures | null {
  const often = booksByReads(wholeReadings(logs.filter(({ kind }) => kind !== 'set'))).filter(
    ({ count }) => count >= GATE.topRereadMin,
  );
  return often.length < GATE.topRereadRows ? null : { top: often.slice(0, 5) };
}

export interface UsageFigures {
  total: number;
  read: number;
  unread: number;
  /** How many unread books suit the child's age; null if that isn't known. */
  unreadFit: number | null;
}

/**
 * The books that count for children: children's books, and others that a child has read all the
 * same.
 */
export function kidsShelf(shelf: ShelfBook[], read: ReadonlySet<string>) {
  const books = shelf.filter(
    (book) => book.kind !== 'set' && (!notForKids(book.audience) || read.has(book.id)),
  );
  return { books, unread: books.filter((book) => countsAsUnread(book, read.has(book.id))) };
}

export function usageCard(
  { books, unread }: ReturnType<typeof kidsShelf>,
  child: Child | null,
): UsageFigures | null {
  if (books.length < GATE.shelfBooks) return null;
  const fits = ({ listen_age: age }: ShelfBook) =>
    !!age && ageFit(child, age.min, age.max) === 'fit';
  return {
    total: books.length,
    read: books.length - unread.length,
    unread: unread.length,
    unreadFit: child?.birthday ? unread.filter(fits).length : null,
  };
}
