import { type PlanWhy } from '@/store/plans';

import { inLanguages } from './languages';
import { focusServed, type HomeBook, isLeftOut, type Reader, type Reading } from './reader';
import { partsBefore, unreadBefore, wholeOf } from './series';

/** A book with how well it suits this child now, and why. */
export interface Ranked extends HomeBook {
  why: PlanWhy;
  points: number;
  /** Parts of its set or series that the child should read first, the nearest first. */
  after: string[][];
}

export const NEW_DAYS = 21;
/** Until then, each day makes a book that was read more welcome. */
const AGAIN_DAYS = 21;
/** For each part of a series that should be read before: rather an old book again. */
const OUT_OF_TURN = 60;
const YOUNG = 6;
/** Days that small children wait less for what they loved. */
const SOONER = 4;
/** So many books are enough to read from for a week. */
const ENOUGH = 3;

/** Only what comes out of turn, or was swapped away, is worth less without having been read. */
const UNWANTED = -30;

/** Years that the child is away from the ages that a book is read to. */
export function ageGap(range: { min: number; max: number } | null | undefined, age: number | null) {
  if (age === null) return 0;
  // Of unknown books some would be far off.
  if (!range) return 1;
  return Math.max(0, range.min - age, age - range.max - 1);
}

/**
 * Without the books of older children as soon as there is one for this child, and without those of
 * younger ones where there is a choice. Books that nobody has evaluated may be for anybody.
 */
function ofAge(books: HomeBook[], age: number | null): HomeBook[] {
  if (age === null) return books;
  const isFar = ({ insight }: HomeBook) => ageGap(insight.listen_age, age) > 1;
  const fitting = books.filter((book) => book.insight.listen_age && !isFar(book)).length;
  const isForOlder = ({ insight }: HomeBook) => (insight.listen_age?.min ?? 0) > age;
  return books.filter((book) => !isFar(book) || fitting < (isForOlder(book) ? 1 : ENOUGH));
}

/** The books of the shelf that a plan may choose for the child, the best first. */
export function rankBooks(home: HomeBook[], reader: Reader): Ranked[] {
  const allowed = home.filter((book) => !isLeftOut(book, reader));
  const books = ofAge(inLanguages(allowed, reader.goals.lang), reader.age);
  const before = partsBefore(books);
  return books.map((book) => judge(book, reader, before)).sort((a, b) => b.points - a.points);
}

/** Without what was swapped away lately, where enough others are there. */
export function withoutSwappedOut(books: Ranked[], { swappedOut }: Reader): Ranked[] {
  const others = books.filter(({ book }) => !swappedOut.includes(book.id));
  return others.length >= ENOUGH ? others : books;
}

/** Sets and series are read from their first unread part on: once that is planned, the next is due. */
export function inReadingOrder(books: Ranked[], planned: Pick<HomeBook, 'book'>[]): Ranked[] {
  const ids = new Set(planned.map(({ book }) => book.id));
  return books.map((book) => {
    if (book.after.length === 0) return book;
    const known = book.after.findIndex((parts) => parts.some((id) => ids.has(id)));
    const after = known < 0 ? book.after : book.after.slice(0, known);
    return { ...book, after, points: book.points - OUT_OF_TURN * after.length };
  });
}

function judge(home: HomeBook, reader: Reader, before: ReadonlyMap<string, string[]>): Ranked {
  const { book, insight, shelved } = home;
  const { age, goals, swappedOut, readings } = reader;
  const reading = readings.get(book.id);
  const goal = focusServed(home, goals.focuses);
  const after = reading ? [] : unreadBefore(home, before, readings);
  const isNext =
    !reading && !!book.volume_no && after.length === 0 && !!before.get(book.id)?.length;
  const isUnknown = !insight.listen_age;
  // What the family asks for by name is wanted, whomever it may be for.
  const gap = isUnknown && goal ? 0 : ageGap(insight.listen_age, age) + Number(isUnknown);
  const points =
    10 -
    12 * gap +
    (goal ? 12 : 0) +
    (isNext ? 5 : 0) +
    (reading ? rereadPoints(reading, age) : shelved <= NEW_DAYS ? 8 : 5) -
    // What was swapped away first comes back first.
    (swappedOut.includes(book.id) ? 60 + 10 * swappedOut.lastIndexOf(book.id) : 0) +
    Math.min(2, insight.acclaim ?? 0);
  const why = whyOf({ home, reading, goal, isNext, age });
  return { ...home, points, why, after };
}

/** What was read longest ago comes first; small children want a favourite again before that. */
function rereadPoints({ days, loved, disliked }: Reading, age: number | null): number {
  // What was read today is done in a plan that starts today.
  if (disliked || days === 0) return -60;
  const rested = days + (loved && (age ?? YOUNG) < YOUNG ? SOONER : 0);
  return (loved ? 4 : 0) - 2 * Math.max(0, AGAIN_DAYS - rested);
}

interface WhyFacts {
  home: HomeBook;
  reading: Reading | undefined;
  goal: string | undefined;
  isNext: boolean;
  age: number | null;
}

function whyOf({ home: { book, shelved }, reading, goal, isNext, age }: WhyFacts): PlanWhy {
  if (isNext) return { code: 'volume', n: book.volume_no! };
  if (goal) return { code: 'goal', goal };
  if (!reading) return { code: shelved <= NEW_DAYS ? 'new_arrival' : 'unread' };
  const { days, loved } = reading;
  if (loved && (age ?? YOUNG) < YOUNG) return { code: 'repeat', days, loved };
  return loved ? { code: 'favorite', days } : { code: 'reread', days };
}

type Chosen = Pick<HomeBook, 'book' | 'insight'> & { why?: PlanWhy };

/**
 * The next book for a week. Typed books, whose ages nobody knows, stand behind all others: they would never
 * be read while there are enough old ones, so these take turns with them.
 */
export function takeBest(from: Ranked[], week: Chosen[], { readings }: Reader): Ranked | null {
  const best = bestOf(from, week);
  const isOld = ({ book }: Chosen) => readings.has(book.id);
  const isUnknown = (one: Chosen) => !isOld(one) && !one.insight.listen_age;
  const olds = week.filter(isOld).length;
  if (!best || !isOld(best) || olds <= week.filter(isUnknown).length) return best;
  const planned = new Set(week.map(({ book }) => book.id));
  const waiting = from.filter(
    (one) => isUnknown(one) && one.points > UNWANTED && !planned.has(one.book.id),
  );
  return bestOf(waiting, week) ?? best;
}

/** The best of those that the week has least often, but rather another kind than it has already. */
function bestOf(from: Ranked[], week: Chosen[]): Ranked | null {
  const alike = (a: Chosen, b: Chosen) =>
    (wholeOf(a) && wholeOf(a) === wholeOf(b) ? 4 : 0) +
    (a.why?.goal && a.why.goal === b.why?.goal ? 3 : 0) +
    (a.insight.genres?.some((genre) => b.insight.genres?.includes(genre)) ? 1 : 0);
  let best: { of: Ranked; times: number; points: number } | null = null;
  for (const of of from) {
    const times = week.filter(({ book }) => book.id === of.book.id).length;
    const points = of.points - week.reduce((sum, other) => sum + alike(of, other), 0);
    const isBetter = !best || times < best.times || (times === best.times && points > best.points);
    if (isBetter) best = { of, times, points };
  }
  return best && best.times < 7 ? best.of : null;
}
