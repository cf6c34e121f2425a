import { type PlanWhy } from '@/store/plans';

import { inLanguages } from './languages';
import { focusServed, type HomeBook, isLeftOut, isLong, type Reader, type Reading } from './reader';
import { type Part, partsBefore, unreadBefore, wholeOf } from './series';

/** A book with how well it suits this child now, and why. */
export interface Ranked extends HomeBook {
  why: PlanWhy;
  points: number;
  /** Parts of its set or series that the child should read first, the nearest first. */
  after: string[][];
}

export const NEW_DAYS = 21;
/** For this many days after a reading, a book becomes more welcome with each day. */
const AGAIN_DAYS = 21;
/**
 * The points that a book loses for each part of its series that should be read before it. They are
 * so many that the plan rather brings an old book again.
 */
const OUT_OF_TURN = 60;
/**
 * The points that a book loses for each day on which it was planned lately and not read. Otherwise
 * the books that a family passes over would fill all its plans.
 */
const PASSED = 3;
/** Younger children hear one chapter book at a time, with picture books in between. */
const SEVERAL_LONG = 8;
const YOUNG = 6;
/** By how many days earlier small children may have a book again that they loved. */
const SOONER = 4;
/** With this many books, there is enough to choose from for a week. */
const ENOUGH = 3;

/**
 * An unread book of unknown ages only has fewer points than this if it comes out of turn or was
 * swapped away. A book for the child's age that was read before has fewer if the child dislikes it or
 * has read it today.
 */
const UNWANTED = -30;

/** By how many years a child is too young or too old for a book. */
export function ageGap(range: { min: number; max: number } | null | undefined, age: number | null) {
  if (age === null) return 0;
  // A book of unknown ages counts as a year off, since some of them are for quite other ages.
  if (!range) return 1;
  return Math.max(0, range.min - age, age - range.max - 1);
}

/**
 * Leaves out books that are more than a year off: those for older children as soon as there is one
 * for this child, and those for younger ones as soon as there are enough to choose from. Books of
 * unknown ages stay, since they may be for anybody.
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

/** Leaves out the books that were swapped away lately, if there are enough others. */
export function withoutSwappedOut(books: Ranked[], { swappedOut }: Reader): Ranked[] {
  const others = books.filter(({ book }) => !swappedOut.includes(book.id));
  return others.length >= ENOUGH ? others : books;
}

/**
 * Sets and series are read in order. An unread part loses points for each part between it and the
 * last one before it that was read or is planned.
 */
export function inReadingOrder(books: Ranked[], planned: Pick<HomeBook, 'book'>[]): Ranked[] {
  const ids = new Set(planned.map(({ book }) => book.id));
  return books.map((book) => {
    if (book.after.length === 0) return book;
    const known = book.after.findIndex((parts) => parts.some((id) => ids.has(id)));
    const after = known < 0 ? book.after : book.after.slice(0, known);
    return { ...book, after, points: book.points - OUT_OF_TURN * after.length };
  });
}

/**
 * Leaves out chapter books if the week of a small child has one already, unless there is no other
 * book left. Otherwise a family that reads what is planned would soon be in the middle of seven
 * chapter books, and get no picture book for weeks.
 */
export function withoutSecondLong(books: Ranked[], planned: Part[], reader: Reader): Ranked[] {
  const isYoung = (reader.age ?? SEVERAL_LONG) < SEVERAL_LONG;
  if (!isYoung || !planned.some((one) => isLong(one, reader))) return books;
  const ids = new Set(planned.map(({ book }) => book.id));
  const short = books.filter((one) => !isLong(one, reader));
  const hasOthers = short.some(({ book, points }) => points >= UNWANTED && !ids.has(book.id));
  return hasOthers ? short : books;
}

function judge(home: HomeBook, reader: Reader, before: ReadonlyMap<string, string[]>): Ranked {
  const { book, insight, shelved } = home;
  const { age, goals, swappedOut, readings, passed } = reader;
  const reading = readings.get(book.id);
  const goal = focusServed(home, goals.focuses);
  const after = reading ? [] : unreadBefore(home, before, readings);
  const isNext =
    !reading && !!book.volume_no && after.length === 0 && !!before.get(book.id)?.length;
  const isUnknown = !insight.listen_age;
  // A book of unknown ages that serves one of the child's goals is wanted, whatever ages it is for.
  const gap = isUnknown && goal ? 0 : ageGap(insight.listen_age, age) + Number(isUnknown);
  const points =
    10 -
    12 * gap +
    (goal ? 12 : 0) +
    (isNext ? 5 : 0) +
    (reading ? rereadPoints(reading, age) : shelved <= NEW_DAYS ? 8 : 5) -
    PASSED * (passed.get(book.id) ?? 0) -
    // Of the books that were swapped away, the first one comes back first.
    (swappedOut.includes(book.id) ? 60 + 10 * swappedOut.lastIndexOf(book.id) : 0) +
    Math.min(2, insight.acclaim ?? 0);
  const why = whyOf({ home, reading, goal, isNext, age });
  return { ...home, points, why, after };
}

/** What was read longest ago comes first; small children want a favourite again before that. */
function rereadPoints({ days, loved, disliked }: Reading, age: number | null): number {
  // A plan that starts today would show a book that was read today as done already.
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
 * The next book for a week. Unread books of unknown ages, such as typed ones, have few points, and
 * would never come while there are enough books that were read long ago. So the two kinds take
 * turns.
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

/**
 * The best of the books that the week has least often. A book loses points if it is of the same
 * kind as others of the week.
 */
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
