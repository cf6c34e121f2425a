import { type PlanWhy } from '@/store/plans';

import { inLanguages } from './languages';
import { type HomeBook } from './home-books';
import { focusServed } from './focus';
import { isHalfRead, isKnown, isLeftOut, isLong, type Reader, type Reading } from './reader';
import { partsBefore, unreadBefore, wholeOf } from './series';

/** A book with how well it suits this child now, and why. */
export interface Ranked extends HomeBook {
  why: PlanWhy;
  points: number;
  /** Parts of its set or series that the child should read first, the nearest first. */
  after: string[][];
}

/** For so many days, a book counts as new. */
export const NEW_DAYS = 21;
/**
 * The points that a book lacks on the day on which it was read or planned. After nine days it lacks a
 * tenth of them, after a hundred days a hundredth. So the books that have rested longest come first,
 * and all books of the shelf have their turn.
 */
const REST = 150;
/** A favourite counts as read so many times as long ago. */
const FAVOURITE = 5;
/**
 * The points that a book loses for each part of its series that should be read before it. They are
 * so many that the plan rather brings an old book again.
 */
const OUT_OF_TURN = 60;
/** On so many planned evenings, the later parts of a series wait for one that stays unread. */
const WAITING = 2;
/** Children younger than this hear picture books between their chapter books. */
const SEVERAL_LONG = 8;
/** The points that a chapter book loses for each other one in the week of such a child. */
const LONG = 6;
/** Children younger than this want to hear their favourites again and again. */
const YOUNG = 6;
/** With this many books, there is enough to choose from for a week. */
const ENOUGH = 3;

/**
 * An unread book of unknown ages only has fewer points than this if it comes out of turn, or was
 * planned or swapped away lately.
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
  // While a chapter book is half read, the next one of its series isn't due. But if a part stays unread
  // evening after evening, the child may know it from before, and the others don't wait for it.
  const isWaitedFor = ({ book: { id } }: HomeBook) =>
    (reader.planned.get(id)?.evenings ?? 0) < WAITING;
  const read = books.filter(
    (one) => !isHalfRead(one, reader) && (isKnown(one, reader) || !isWaitedFor(one)),
  );
  const parts = { before, read: new Set(read.map(({ book }) => book.id)) };
  return books.map((book) => judge(book, reader, parts)).sort((a, b) => b.points - a.points);
}

/** Leaves out the books that the child dislikes, if there are enough others. */
export function withoutDisliked(books: Ranked[], { readings }: Reader): Ranked[] {
  const others = books.filter(({ book }) => !readings.get(book.id)?.disliked);
  return others.length >= ENOUGH ? others : books;
}

/**
 * Sets and series are read in order. An unread part loses points for each part between it and the
 * last one before it that was read or is planned. Long parts take more than one evening, so those that
 * are planned don't count.
 */
export function inReadingOrder(
  books: Ranked[],
  planned: Pick<HomeBook, 'book'>[],
  reader: Reader,
): Ranked[] {
  const ids = new Set(planned.filter((one) => !isLong(one, reader)).map(({ book }) => book.id));
  return books.map((book) => {
    if (book.after.length === 0) return book;
    const known = book.after.findIndex((parts) => parts.some((id) => ids.has(id)));
    const after = known < 0 ? book.after : book.after.slice(0, known);
    return { ...book, after, points: book.points - OUT_OF_TURN * after.length };
  });
}

interface Parts {
  /** For each part of a set or series, the ids of the one before it. */
  before: ReadonlyMap<string, string[]>;
  /** The ids of all books that the child has read to the end. */
  read: ReadonlySet<string>;
}

function judge(home: HomeBook, reader: Reader, { before, read }: Parts): Ranked {
  const { book, insight, shelved } = home;
  const { age, goals, readings, planned, swappedAway } = reader;
  const reading = readings.get(book.id);
  const goal = focusServed(home, goals.focuses);
  // A book of unknown ages is wanted if it serves one of the child's goals or was read before.
  const unknownGap = goal || reading ? 0 : 2;
  const gap = insight.listen_age ? ageGap(insight.listen_age, age) : unknownGap;

  const isUnread = !isKnown(home, reader);
  const after = isUnread ? unreadBefore(home, before, read) : [];
  const isNext = isUnread && after.length === 0 && !!before.get(book.id)?.length;
  const isNew = shelved <= NEW_DAYS;
  // An unread book comes before the old ones for so many evenings, and then rests like them. Nobody can
  // tell whether an evening was missed or the book isn't wanted.
  const evenings = isNext ? 3 : isNew ? 2 : 1;
  const isFirst =
    isUnread && !swappedAway.has(book.id) && (planned.get(book.id)?.evenings ?? 0) < evenings;
  const rested = isFirst ? Infinity : daysOfRest(book.id, reader);
  const firstTime = (isNew ? 8 : 5) + (isNext ? 5 : 0) + Math.min(2, insight.acclaim ?? 0);

  const points =
    10 - 12 * gap + (goal ? 12 : 0) + (rested === Infinity ? firstTime : -REST / (1 + rested));
  const why = whyOf({ home, reading, goal, isNext, age });
  return { ...home, points, why, after };
}

/**
 * The days since a book was last read or planned. One that was swapped away counts as planned on the
 * first day of that plan.
 */
function daysOfRest(id: string, { readings, planned, swappedAway }: Reader): number {
  const { days = Infinity, loved, disliked } = readings.get(id) ?? {};
  // A disliked book comes last where there are too few others to leave it out.
  if (disliked) return 0;
  const passed = Math.min(planned.get(id)?.days ?? Infinity, swappedAway.get(id) ?? Infinity);
  return Math.min(days, passed) * (loved ? FAVOURITE : 1);
}

interface WhyFacts {
  home: HomeBook;
  reading: Reading | undefined;
  goal: string | undefined;
  isNext: boolean;
  age: number | null;
}

function whyOf({ home: { book, shelved }, reading, goal, isNext, age }: WhyFacts): PlanWhy {
  if (isNext && book.volume_no) return { code: 'volume', n: book.volume_no };
  if (goal) return { code: 'goal', goal };
  if (!reading) return { code: shelved <= NEW_DAYS ? 'new_arrival' : 'unread' };
  const { days, loved } = reading;
  if (loved && (age ?? YOUNG) < YOUNG) return { code: 'repeat', days, loved };
  return loved ? { code: 'favorite', days } : { code: 'reread', days };
}

type Chosen = Pick<HomeBook, 'book' | 'insight'> & { why?: PlanWhy };

/**
 * The next book for a week. Unread books of unknown ages, such as typed ones, have few points, and
 * would never come while there are enough books that were planned or read long ago. So the two kinds
 * take turns.
 */
export function takeBest(from: Ranked[], week: Chosen[], reader: Reader): Ranked | null {
  const best = bestOf(from, week, reader);
  const isUnknown = ({ book, insight }: Chosen) =>
    !insight.listen_age && !reader.readings.has(book.id);
  const isOld = (one: Chosen) =>
    !isUnknown(one) && (reader.readings.has(one.book.id) || reader.planned.has(one.book.id));
  const olds = week.filter(isOld).length;
  if (!best || !isOld(best) || olds <= week.filter(isUnknown).length) return best;
  const planned = new Set(week.map(({ book }) => book.id));
  const waiting = from.filter(
    (one) => isUnknown(one) && one.points > UNWANTED && !planned.has(one.book.id),
  );
  return bestOf(waiting, week, reader) ?? best;
}

/**
 * The best of the books that the week has least often. A book loses points if it is of the same
 * kind as others of the week.
 */
function bestOf(from: Ranked[], week: Chosen[], reader: Reader): Ranked | null {
  const isYoung = (reader.age ?? SEVERAL_LONG) < SEVERAL_LONG;
  const longs = isYoung ? week.filter((one) => isLong(one, reader)).length : 0;
  const alike = (a: Chosen, b: Chosen) =>
    (wholeOf(a) && wholeOf(a) === wholeOf(b) ? 4 : 0) +
    (a.why?.goal && a.why.goal === b.why?.goal ? 3 : 0) +
    (a.insight.genres?.some((genre) => b.insight.genres?.includes(genre)) ? 1 : 0);
  let best: { of: Ranked; times: number; points: number } | null = null;
  for (const of of from) {
    const times = week.filter(({ book }) => book.id === of.book.id).length;
    const points =
      of.points -
      (isLong(of, reader) ? LONG * longs : 0) -
      week.reduce((sum, other) => sum + alike(of, other), 0);
    const isBetter = !best || times < best.times || (times === best.times && points > best.points);
    if (isBetter) best = { of, times, points };
  }
  // A book comes once a day at most.
  return best && best.times < 7 ? best.of : null;
}
