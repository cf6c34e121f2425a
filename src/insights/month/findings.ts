/*
 * Works out what is worth telling about a month of readings. A set of functions each looks at the
 * month's logs and those of the month before, and returns either null, when there is too little
 * data or nothing notable, or a finding with a score. `pickFindings` runs them all and keeps the
 * best score in each category, so scores compete only within a category and need to be comparable
 * there. The minimum amounts for the month itself come from `MR_GATE`. Figures of the month before
 * have looser conditions and become null when those are not met, which does not drop the finding.
 */
import { type FamilyMember, memberSignature } from '@/api/family-members';
import { type AbilityKey } from '@/constants/abilities';
import { type TextLanguage } from '@/constants/text-languages';
import { ageMonthsAt, weekdayMon0 } from '@/lib/day';
import { type AnalyticsLog } from '@/store/analytics-logs';

import { abilityShares, firstLogs, isGap } from '../figures/content';
import { bookCount, meanMinutes, readingSlots, sum } from '../figures/days';
import { SLOT_KEYS, type SlotKey } from '../figures/limits';
import { byLove, companions, type GenreTaste, genreTastes } from '../figures/taste';
import { dayIn, monthDays, monthEnd, MR_GATE, shiftMonth } from './months';
import { type MonthReportInput } from './report-input';

interface Slots {
  n: number;
  total: number;
}
interface FreshBooks {
  fresh: number;
  reread: number;
}
interface BooksByLanguage {
  zh: number;
  en: number;
}
interface Ages {
  min: number;
  max: number;
}

/**
 * What a month shows. Each finding also has the same figure of the month before, if that is known.
 */
export type MonthFinding =
  | {
      cat: 'rhythm';
      kind: 'slot';
      top: SlotKey;
      counts: Record<SlotKey, number>;
      total: number;
      habit: boolean;
      prev: Slots | null;
    }
  | {
      cat: 'rhythm';
      kind: 'weekend';
      /** Readings a day. */
      weekday: number;
      weekend: number;
      prevWeekend: number | null;
      weekendMore: boolean;
    }
  | {
      cat: 'rhythm';
      kind: 'duration';
      avg: number;
      weekly: (number | null)[];
      prev: number | null;
    }
  | {
      cat: 'content';
      kind: 'ability';
      rows: { key: AbilityKey; share: number; prev: number | null }[];
      low: AbilityKey;
      /** The same ability came last in the month before, too. */
      twice: boolean;
    }
  | ({ cat: 'content'; kind: 'fresh'; prev: FreshBooks | null } & FreshBooks)
  | ({ cat: 'content'; kind: 'english'; prev: BooksByLanguage | null } & BooksByLanguage)
  | ({
      cat: 'taste';
      kind: 'genre';
      second: GenreTaste | null;
      /** No third genre has enough books with a reaction. */
      restIsThin: boolean;
      prev: Pick<GenreTaste, 'books' | 'loved'> | null;
    } & GenreTaste)
  | ({
      cat: 'taste';
      kind: 'age';
      fit: boolean;
      ageMonths: number | null;
      prev: Ages | null;
    } & Ages)
  | {
      cat: 'taste';
      kind: 'readers';
      rows: { label: string; count: number; prev: number | null }[];
      /** The person whose number of readings with the child changed most. */
      star: string;
    };

export type FindingOf<K extends MonthFinding['kind']> = Extract<MonthFinding, { kind: K }>;

/** A finding, and how much it is worth telling. */
interface Candidate {
  finding: MonthFinding;
  score: number;
}

interface Months {
  input: MonthReportInput;
  month: string;
  logs: AnalyticsLog[];
  prev: AnalyticsLog[];
}

/** Some findings are compared with the month before only if it has this many readings or books. */
const PREV_LEAST = 5;
const PREV_LEAST_SCORED = 10;

/**
 * The relative change, with a divisor of at least 1 so that a count of 0 before causes no division
 * by zero. From 4 to 6 gives 0.5, and from 0 to 3 gives 3, which is why callers cap the result at
 * 1.
 */
const change = (now: number, before: number) => Math.abs(now - before) / Math.max(1, before);

function slotFinding({ logs, prev }: Months): Candidate | null {
  const slots = readingSlots(logs);
  if (slots.length < MR_GATE.slotSessions) return null;
  const countOf = (all: SlotKey[], key: SlotKey) => all.filter((slot) => slot === key).length;
  const counts = Object.fromEntries(SLOT_KEYS.map((key) => [key, countOf(slots, key)])) as Record<
    SlotKey,
    number
  >;
  // The strict comparison keeps the slot that comes earlier in `SLOT_KEYS` when two have the same
  // count.
  const top = SLOT_KEYS.reduce((best, key) => (counts[key] > counts[best] ? key : best));
  const share = counts[top] / slots.length;
  const habit = share >= 0.6;
  // The earlier month is asked about this month's top slot, not about its own. The shift in that
  // share raises the score: 12 of 20 now is a habit (0.6), and with 4 of 10 before the score is
  // 0.4 + 0.2 = 0.6.
  const before = readingSlots(prev);
  const known =
    before.length >= PREV_LEAST ? { n: countOf(before, top), total: before.length } : null;
  return {
    finding: {
      cat: 'rhythm',
      kind: 'slot',
      top,
      counts,
      total: slots.length,
      habit,
      prev: known,
    },
    score: (habit ? 0.4 : 0.1) + (known ? Math.abs(share - known.n / known.total) : 0),
  };
}

/** Readings on a weekday, and on a day of a weekend. */
function dailyRates(logs: AnalyticsLog[], month: string) {
  // Counted from Monday as 0, so 5 and 6 are Saturday and Sunday.
  const isWeekend = (day: string) => weekdayMon0(day) >= 5;
  // Divides by all the days of the month, including those without a reading. With 22 weekdays and
  // 8 weekend days, 11 and 8 readings give 0.5 and 1 a day. Every calendar month has at least 8
  // weekend days and 20 weekdays, so neither divisor is 0.
  const days = Array.from({ length: monthDays(month) }, (_, at) => dayIn(month, at + 1));
  const weekendDays = days.filter(isWeekend).length;
  const onWeekends = logs.filter(({ read_at }) => isWeekend(read_at)).length;
  return {
    weekday: (logs.length - onWeekends) / (days.length - weekendDays),
    weekend: onWeekends / weekendDays,
  };
}

function weekendFinding({ logs, prev, month }: Months): Candidate | null {
  if (logs.length < MR_GATE.weekendLogs) return null;
  const { weekday, weekend } = dailyRates(logs, month);
  const [low, high] = weekday < weekend ? [weekday, weekend] : [weekend, weekday];
  // The higher rate must be at least one and a half times the lower: 0.7 against 0.5 is dropped,
  // 0.75 is kept. Equal rates never get past this line, so `weekendMore` has no tie to settle.
  if (high === 0 || high < 1.5 * low) return null;
  // A ratio of 4 or more reaches the full score of 1, and 1 against 0.5 scores 0.5. The lower rate
  // counts as at least 0.1 here, since it may be 0.
  return {
    finding: {
      cat: 'rhythm',
      kind: 'weekend',
      weekday,
      weekend,
      prevWeekend:
        prev.length >= PREV_LEAST ? dailyRates(prev, shiftMonth(month, -1)).weekend : null,
      weekendMore: weekend > weekday,
    },
    score: Math.min(1, high / Math.max(0.1, low) / 4),
  };
}

function durationFinding({ logs, prev }: Months): Candidate | null {
  const isTimed = ({ duration_min }: AnalyticsLog) => duration_min !== null;
  const timed = logs.filter(isTimed);
  if (timed.length < MR_GATE.durationLogs) return null;
  const avg = meanMinutes(timed)!;
  // Splits by the day of the month, not by calendar weeks. Day 7 gives 0 and day 8 gives 1. Day 29
  // would give 4, so the cap of 3 puts all days from the 22nd on into the last part.
  const weekOf = ({ read_at }: AnalyticsLog) =>
    Math.min(3, Math.floor((Number(read_at.slice(8, 10)) - 1) / 7));
  const before = prev.filter(isTimed).length >= PREV_LEAST ? meanMinutes(prev) : null;
  // Going from 16 to 20 minutes scores 0.25 + 0.1 = 0.35. Without an earlier average the score is
  // only 0.05, so nearly any other finding about rhythm wins.
  return {
    finding: {
      cat: 'rhythm',
      kind: 'duration',
      avg,
      weekly: [0, 1, 2, 3].map((week) => meanMinutes(timed.filter((log) => weekOf(log) === week))),
      prev: before,
    },
    score: before === null ? 0.05 : Math.min(1, change(avg, before)) + 0.1,
  };
}

/** The abilities of the logs whose books have scores, and the weakest of them. */
export function monthAbilities(logs: AnalyticsLog[], least: number) {
  const scored = logs.filter(({ abilities }) => abilities);
  const shares = scored.length >= least ? abilityShares(scored) : null;
  if (!shares) return null;
  // Relies on the shares running from highest to lowest. If several share the lowest value, the
  // first of them in the list is taken: with 0.5, 0.1 and 0.1 it is the second entry.
  const lowest = shares.at(-1)!.share;
  return { shares, low: shares.find(({ share }) => share === lowest)! };
}

function abilityFinding({ logs, prev }: Months): Candidate | null {
  const now = monthAbilities(logs, MR_GATE.abilityLogs);
  if (!now || !isGap(now.low.share)) return null;
  // Asks for more scored books than the other comparisons do. If there are too few, `before` is
  // null, `twice` is false and each row's `prev` is null.
  const before = monthAbilities(prev, PREV_LEAST_SCORED);
  const twice = before?.low.key === now.low.key;
  return {
    finding: {
      cat: 'content',
      kind: 'ability',
      rows: now.shares.map(({ key, share }) => ({
        key,
        share,
        prev: before?.shares.find((other) => other.key === key)?.share ?? null,
      })),
      low: now.low.key,
      twice,
    },
    score: twice ? 0.8 : 0.5,
  };
}

/**
 * Counts each book once, however often it was read, and leaves out logs of the kind `set`. A book
 * is fresh if its first log is among these logs. With 10 different books, 6 of them first read
 * here, the result is 6 fresh and 4 reread.
 */
function freshBooks(logs: AnalyticsLog[], first: Map<string, AnalyticsLog>): FreshBooks {
  const books = new Set(logs.flatMap(({ kind, book_id }) => (kind === 'set' ? [] : book_id)));
  const ids = new Set(logs.map(({ id }) => id));
  const fresh = [...books].filter((id) => ids.has(first.get(id)?.id ?? '')).length;
  return { fresh, reread: books.size - fresh };
}

function freshFinding({ input, logs, prev }: Months): Candidate | null {
  if (bookCount(logs) < MR_GATE.freshBooks) return null;
  // Built from the whole input, not from the month, since only the full history tells whether a
  // book was read earlier. Both months use the same map, so a book first read last month is fresh
  // there and reread here.
  const first = firstLogs(input.logs, input.knownBefore);
  const now = freshBooks(logs, first);
  // One reading in the month before is enough for a comparison. Going from 4 fresh books to 6
  // scores 0.5 * 0.8 = 0.4.
  const before = prev.length > 0 ? freshBooks(prev, first) : null;
  return {
    finding: { cat: 'content', kind: 'fresh', ...now, prev: before },
    score: before ? Math.min(1, change(now.fresh, before.fresh)) * 0.8 : 0.1,
  };
}

/**
 * Books in a language other than these two are in neither count.
 */
function booksByLanguage(logs: AnalyticsLog[]): BooksByLanguage {
  const count = (of: TextLanguage) => bookCount(logs.filter(({ language }) => language === of));
  return { zh: count('zh'), en: count('en') };
}

function englishFinding({ logs, prev }: Months): Candidate | null {
  const now = booksByLanguage(logs);
  if (now.en < MR_GATE.englishBooks) return null;
  const before = prev.length > 0 ? booksByLanguage(prev) : null;
  return {
    finding: { cat: 'content', kind: 'english', ...now, prev: before },
    score: before ? Math.min(1, change(now.en, before.en)) * 0.8 : 0.2,
  };
}

function genreFinding({ logs, prev }: Months): Candidate | null {
  // The minimum is applied before sorting, so a genre with a few well-loved books cannot take
  // first place. The third genre is needed only to tell whether there is one.
  const [best, second, third] = genreTastes(logs)
    .filter(({ books }) => books >= MR_GATE.genreBooks)
    .sort(byLove);
  if (!best) return null;
  // No minimum applies here, so even one book of the genre in the month before gives a comparison.
  const before = genreTastes(prev).find(({ key }) => key === best.key);
  return {
    finding: {
      cat: 'taste',
      kind: 'genre',
      ...best,
      second: second ?? null,
      restIsThin: !third,
      prev: before ? { books: before.books, loved: before.loved } : null,
    },
    score: best.loved / best.books,
  };
}

/**
 * Averages the two middle numbers, which are the same one when the length is odd. For 5 numbers
 * both indexes are 2, and for 4 they are 1 and 2. The list must not be empty, as the result would
 * be NaN.
 */
function median(numbers: number[]): number {
  const sorted = [...numbers].sort((a, b) => a - b);
  const half = sorted.length / 2;
  return (sorted[Math.ceil(half) - 1] + sorted[Math.floor(half)]) / 2;
}

/** The ages that most books are made for. */
function usualAges(logs: AnalyticsLog[], least: number): Ages | null {
  // Takes one log for each book, so that rereading a book does not give its ages more weight.
  // Books without ages are left out before the minimum is checked.
  const ages = [...firstLogs(logs).values()].flatMap(({ listen_age }) => listen_age ?? []);
  if (ages.length < least) return null;
  return { min: median(ages.map(({ min }) => min)), max: median(ages.map(({ max }) => max)) };
}

function ageFinding({ input, logs, prev, month }: Months): Candidate | null {
  const ages = usualAges(logs, MR_GATE.ageBooks);
  if (!ages) return null;
  // Uses the age at the end of the reported month, so an old report does not change as the child
  // grows. The books' ages are in years and this one is in months, with half a year of leeway:
  // books for 3 to 5 fit from 30 to 66 months. Without a known age, `fit` is false.
  const age = ageMonthsAt(input.child?.birthday, monthEnd(month));
  return {
    finding: {
      cat: 'taste',
      kind: 'age',
      ...ages,
      fit: age !== null && age >= ages.min * 12 - 6 && age <= ages.max * 12 + 6,
      ageMonths: age,
      prev: usualAges(prev, PREV_LEAST),
    },
    score: 0.25,
  };
}

/** Sorts the names as the family lists its members. Names that belong to no member come last. */
function inFamilyOrder(labels: string[], members: FamilyMember[]): string[] {
  const place = (label: string) => {
    const at = members.findIndex((member) => memberSignature(member) === label);
    // All names without a member get the same place after the last one. The sort is stable, so
    // they keep their order among themselves.
    return at < 0 ? members.length : at;
  };
  return [...labels].sort((a, b) => place(a) - place(b));
}

function readersFinding({ input, logs, prev }: Months): Candidate | null {
  const now = companions(logs, input.members);
  // At least two people must reach the minimum, as with one reader there is nobody to compare.
  const often = [...now.values()].filter((count) => count >= MR_GATE.readerLogs);
  if (often.length < 2) return null;
  const before = companions(prev, input.members);
  // The cut to four follows the family's order and not the counts. The star is chosen from these
  // rows, so someone beyond the fourth place cannot become it.
  const rows = inFamilyOrder([...now.keys()], input.members)
    .slice(0, 4)
    .map((label) => ({
      label,
      count: now.get(label)!,
      prev: before.size > 0 ? (before.get(label) ?? 0) : null,
    }));
  // Without any earlier readings, the whole count is the change, so the person with the most
  // readings becomes the star. On a tie the one listed first stays.
  const changeOf = (row: (typeof rows)[number]) => Math.abs(row.count - (row.prev ?? 0));
  const star = rows.reduce((best, row) => (changeOf(row) > changeOf(best) ? row : best));
  // A star whose count changed by 4, with 16 readings summed over all companions, scores 0.25. The
  // sum includes people whose rows were cut.
  return {
    finding: { cat: 'taste', kind: 'readers', rows, star: star.label },
    score: before.size > 0 ? changeOf(star) / Math.max(1, sum([...now.values()])) : 0.05,
  };
}

/**
 * The order matters on equal scores: within a category, the function listed first wins.
 */
const CANDIDATES = [
  slotFinding,
  weekendFinding,
  durationFinding,
  abilityFinding,
  freshFinding,
  englishFinding,
  genreFinding,
  ageFinding,
  readersFinding,
];

/** The most telling finding of each category. */
export function pickFindings(
  input: MonthReportInput,
  logs: AnalyticsLog[],
  prev: AnalyticsLog[],
  month: string,
): MonthFinding[] {
  const found = CANDIDATES.flatMap((find) => find({ input, logs, prev, month }) ?? []);
  // Fixes the order of the result, whatever the scores are. A category without candidates adds
  // nothing, so the list holds from zero to three findings.
  return (['rhythm', 'content', 'taste'] as const).flatMap((cat) => {
    const own = found.filter(({ finding }) => finding.cat === cat);
    if (own.length === 0) return [];
    return own.reduce((best, one) => (one.score > best.score ? one : best)).finding;
  });
}
