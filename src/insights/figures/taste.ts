/*
 * Works out what a child likes and with whom it reads: reactions, favourite genres, how well the
 * books suit its age, and the companions. `genreTastes` and `companions` do the counting, and
 * `themeCard` and `readerCard` rank the results and shorten them to a few rows. The logs have to
 * come oldest first, because the latest reaction and the order of the companions follow from their
 * order. The cards give null when there is too little to go by.
 */
import { companionLabel, type FamilyMember } from '@/api/family-members';
import { GENRE_KEYS, type GenreKey } from '@/constants/genres';
import { type AnalyticsLog } from '@/store/analytics-logs';

import { firstLogs } from './content';
import { dayOf, type InsightsWindow, sum } from './days';
import { GATE } from './limits';

export interface ReactionFigures {
  loved: number;
  neutral: number;
  notInterested: number;
  total: number;
  showPct: boolean;
}

/**
 * Counts readings, not books, so a book read three times can add three reactions. Logs without a
 * reaction are left out of the total. From 5 to 9 reactions the card is there but `showPct` is
 * false.
 */
export function reactionCard(logs: AnalyticsLog[]): ReactionFigures | null {
  const count = (of: AnalyticsLog['reaction']) =>
    logs.filter(({ reaction }) => reaction === of).length;
  const [loved, neutral, notInterested] = [
    count('loved'),
    count('neutral'),
    count('not_interested'),
  ];
  const total = loved + neutral + notInterested;
  if (total < GATE.reactionsCard) return null;
  return { loved, neutral, notInterested, total, showPct: total >= GATE.pctMinSamples };
}

export interface GenreTaste {
  key: GenreKey;
  books: number;
  loved: number;
}

/**
 * For each genre: how many books had a reaction, and how many were loved. Only a book's latest
 * reaction counts.
 */
export function genreTastes(logs: AnalyticsLog[]): GenreTaste[] {
  const latest = new Map<string, AnalyticsLog>();
  // Later logs overwrite earlier ones. A later reading without a reaction is skipped and leaves
  // the earlier reaction in place.
  for (const log of logs) if (log.reaction) latest.set(log.book_id, log);
  const tastes = new Map<GenreKey, GenreTaste>();
  for (const { genres, reaction } of latest.values())
    for (const key of new Set(genres)) {
      const taste = tastes.get(key) ?? { key, books: 0, loved: 0 };
      taste.books += 1;
      if (reaction === 'loved') taste.loved += 1;
      tastes.set(key, taste);
    }
  return [...tastes.values()];
}

/**
 * Sorts by the loved share, then by the number of books: 6 of 8 and 3 of 4 are both 0.75, so the
 * genre with 8 books comes first. `books` must not be 0, which holds for what `genreTastes`
 * returns.
 */
export const byLove = (a: GenreTaste, b: GenreTaste): number =>
  b.loved / b.books - a.loved / a.books || b.books - a.books;

export interface ThemeFigures {
  rows: { key: GenreKey; books: number; share: number }[];
  /** How many genres have too few books to tell. */
  thin: number;
}

export function themeCard(logs: AnalyticsLog[]): ThemeFigures | null {
  const tastes = genreTastes(logs);
  const known = tastes
    .filter(({ books }) => books >= GATE.themeBooks)
    .sort((a, b) => byLove(a, b) || GENRE_KEYS.indexOf(a.key) - GENRE_KEYS.indexOf(b.key));
  if (known.length === 0) return null;
  return {
    rows: known.slice(0, 6).map(({ key, books, loved }) => ({ key, books, share: loved / books })),
    thin: tastes.length - known.length,
  };
}

export interface AgeFigures {
  early: number;
  fit: number;
  late: number;
  total: number;
}

/** How many months too young or too old a child may be for a book and still fit. */
const SLACK = 6;

export function ageCard(
  all: AnalyticsLog[],
  { start, end }: InsightsWindow,
  knownBefore?: ReadonlySet<string>,
): AgeFigures | null {
  const figures = { early: 0, fit: 0, late: 0, total: 0 };
  // The first readings are picked from the full history before the window is applied. The other
  // way round, a reread in the window would pass for a first reading.
  for (const log of firstLogs(all, knownBefore).values()) {
    const { age_months: age, listen_age: range } = log;
    const day = dayOf(log);
    if (day < start || day > end || age === null || !range) continue;
    // The range is in years, the age in months. For 3 to 5 years, the book fits from 30 to 66
    // months: 29 is early, 67 is late.
    const isEarly = age < range.min * 12 - SLACK;
    const isLate = age > range.max * 12 + SLACK;
    figures[isEarly ? 'early' : isLate ? 'late' : 'fit'] += 1;
    figures.total += 1;
  }
  return figures.total < GATE.ageBooks ? null : figures;
}

/** How often each companion read along, in the order in which they first did. */
export function companions(logs: AnalyticsLog[], members: FamilyMember[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const log of logs) {
    const label = companionLabel(log, members);
    if (label) counts.set(label, (counts.get(label) ?? 0) + 1);
  }
  return counts;
}

export interface ReaderFigures {
  /** The last one may stand for all others, without a label. */
  rows: { label: string | null; count: number }[];
  total: number;
}

export function readerCard(logs: AnalyticsLog[], members: FamilyMember[]): ReaderFigures | null {
  // The sort is stable, so companions with equal counts stay in the order in which they first read
  // along.
  const counted = [...companions(logs, members)]
    .map(([label, count]) => ({ label, count }))
    .sort((a, b) => b.count - a.count);
  // At least two companions need enough readings, as there is nothing to compare otherwise. The
  // rows below aren't held to that limit.
  if (counted.filter(({ count }) => count >= GATE.readerLogs).length < 2) return null;
  // Counts of 9, 6, 3, 2 and 1 give rows of 9, 6 and 3, one row of 3 for the others, and a total
  // of 21.
  const others = sum(counted.slice(3).map(({ count }) => count));
  return {
    rows: [...counted.slice(0, 3), ...(others > 0 ? [{ label: null, count: others }] : [])],
    total: sum(counted.map(({ count }) => count)),
  };
}
