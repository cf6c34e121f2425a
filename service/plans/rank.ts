import { type PlanWhy } from '@/store/plans';

import { focusServed, type HomeBook, isBlocked, type Reader, type Reading } from './reader';

/** A book with how well it suits this child now, and why. */
export interface Ranked extends HomeBook {
  why: PlanWhy;
  points: number;
}

export const NEW_DAYS = 21;
const RECENT_DAYS = 10;
const YOUNG = 6;

/** Years that the child is away from the ages that a book is read to. */
export function ageGap(range: { min: number; max: number } | null | undefined, age: number | null) {
  if (age === null) return 0;
  // Of unknown books some would be far off.
  if (!range) return 1;
  return Math.max(0, range.min - age, age - range.max - 1);
}

/** The family's own books, those that suit the child best first; what it must not meet is left out. */
export function rankBooks(home: HomeBook[], reader: Reader): Ranked[] {
  const volumes = new Set(
    home.flatMap(({ book }) => (reader.readings.has(book.id) ? volumeKey(book, 0) : [])),
  );
  return home
    .filter((book) => !isBlocked(book, reader))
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

/** Takes the best book, but rather another kind than those chosen already. */
export function takeBest(from: Ranked[], chosen: Ranked[]): Ranked | null {
  const alike = (a: Ranked, b: Ranked) =>
    (a.book.parent_id && a.book.parent_id === b.book.parent_id ? 4 : 0) +
    (a.insight.genres?.some((genre) => b.insight.genres?.includes(genre)) ? 1 : 0);
  let best: { of: Ranked; points: number } | null = null;
  for (const of of from) {
    if (chosen.some(({ book }) => book.id === of.book.id)) continue;
    const points = of.points - chosen.reduce((sum, other) => sum + alike(of, other), 0);
    if (!best || points > best.points) best = { of, points };
  }
  return best?.of ?? null;
}
