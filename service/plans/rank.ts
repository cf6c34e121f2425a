import { type PlanWhy } from '@/store/plans';

import { inLanguages } from './languages';
import { focusServed, type HomeBook, isLeftOut, type Reader, type Reading } from './reader';

/** A book with how well it suits this child now, and why. */
export interface Ranked extends HomeBook {
  why: PlanWhy;
  points: number;
}

export const NEW_DAYS = 21;
const RECENT_DAYS = 10;
const YOUNG = 6;
/** So many books are enough to read from for a week. */
const ENOUGH = 3;

/** Years that the child is away from the ages that a book is read to. */
export function ageGap(range: { min: number; max: number } | null | undefined, age: number | null) {
  if (age === null) return 0;
  // Of unknown books some would be far off.
  if (!range) return 1;
  return Math.max(0, range.min - age, age - range.max - 1);
}

/** Without the books of older and younger children, where there are others. */
function ofAge(books: HomeBook[], age: number | null): HomeBook[] {
  const near = books.filter(({ insight }) => ageGap(insight.listen_age, age) <= 1);
  return near.length >= ENOUGH ? near : books;
}

/** The books of the shelf that a plan may choose for the child, the best first. */
export function rankBooks(home: HomeBook[], reader: Reader): Ranked[] {
  const volumes = new Set(
    home.flatMap(({ book }) => (reader.readings.has(book.id) ? volumeKey(book, 0) : [])),
  );
  const allowed = home.filter((book) => !isLeftOut(book, reader));
  return ofAge(inLanguages(allowed, reader.goals.lang), reader.age)
    .map((book) => judge(book, reader, volumes))
    .sort((a, b) => b.points - a.points);
}

const volumeKey = ({ parent_id, volume_no }: HomeBook['book'], step: number): string[] =>
  parent_id && volume_no ? [`${parent_id} ${volume_no + step}`] : [];

function judge(home: HomeBook, reader: Reader, read: ReadonlySet<string>): Ranked {
  const { book, insight, shelved } = home;
  const { age, goals, readings } = reader;
  const reading = readings.get(book.id);
  const goal = focusServed(home, goals.focuses);
  const [before] = volumeKey(book, -1);
  const isNext = !reading && !!before && read.has(before);
  const skipsVolumes = !reading && (book.volume_no ?? 1) > 1 && !isNext;
  const points =
    10 -
    12 * ageGap(insight.listen_age, age) +
    (goal ? 7 : 0) +
    (isNext ? 5 : 0) -
    (skipsVolumes ? 4 : 0) +
    (reading ? rereadPoints(reading, age) : shelved <= NEW_DAYS ? 8 : 5) +
    Math.min(2, insight.acclaim ?? 0);
  return { ...home, points, why: whyOf({ home, reading, goal, isNext, age }) };
}

/** Small children want the same book again; older ones after a while. */
function rereadPoints({ days, loved, disliked }: Reading, age: number | null): number {
  // What was read today is done in a plan that starts today.
  if (disliked || days === 0) return -30;
  const again = loved ? 4 : 0;
  if (days > RECENT_DAYS) return again;
  return loved && (age ?? YOUNG) < YOUNG ? 1 : -10 + again;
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

type Chosen = Pick<HomeBook, 'book' | 'insight'>;

/** Takes the best of those that the week has least often, but rather another kind than it has already. */
export function takeBest(from: Ranked[], week: Chosen[]): Ranked | null {
  const alike = (a: Chosen, b: Chosen) =>
    (a.book.parent_id && a.book.parent_id === b.book.parent_id ? 4 : 0) +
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
