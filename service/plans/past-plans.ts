import { diffDays } from '@/lib/day';
import { type PlanBook, type PlanContent } from '@/store/plans';

import { type Db } from '../core/database';
import { isPlan } from './wording';

interface MadePlan {
  id: string;
  /** The plan's first day. */
  made: string;
  content: Partial<PlanContent> | null;
}

/**
 * All plans that the child has had, the oldest first. Former ones are deleted, and still tell. A phone
 * may have sent anything as a plan's date.
 */
export const plansOf = (db: Db, familyId: string, childId: string): MadePlan[] =>
  db
    .all<{ id: string; made: string; content: string }>(
      `SELECT id, date(substr(data ->> 'created_at', 1, 10)) AS made, data -> '$.content' AS content
       FROM rows WHERE family_id = ? AND tab = 'plans' AND child_id = ? AND made IS NOT NULL
       ORDER BY data ->> 'created_at'`,
      familyId,
      childId,
    )
    .map((plan) => ({ ...plan, content: JSON.parse(plan.content) }));

/** The books of each day. A phone may have sent anything as a plan. */
const weekIn = (content: MadePlan['content']): PlanBook[][] =>
  isPlan(content) ? content.days!.map(({ books }) => books ?? []) : [];

/** On which day of the week a book came, and the goal that it was chosen for. */
export type Seen = { day: number; goal: string | undefined };

/**
 * The books that the user has seen in today's plans, up to the one on the screen (`shown`), by their
 * ids. Once the plans repeat themselves, only the last one counts, or all others would repeat it. Plans
 * after the shown one don't count: if both parents ask for other books at once, or an answer got lost,
 * the second plan is like the first.
 */
export function seenToday(plans: MadePlan[], shown: string, today: string): Map<string, Seen> {
  const upToShown = plans.slice(0, plans.findIndex(({ id }) => id === shown) + 1);
  const ofToday = upToShown.filter(
    ({ made, content }) => diffDays(made, today) === 0 && isPlan(content),
  );
  return ofToday.reduce((seen, { content }) => {
    const books = weekIn(content).flatMap((ofDay, day) =>
      ofDay.map(({ book_id, why }) => [book_id, { day, goal: why?.goal }] as const),
    );
    const isRepeated = books.every(([id]) => seen.has(id));
    // Of a book that comes several times, the first day counts.
    return new Map([...(isRepeated ? [] : seen), ...books.reverse()]);
  }, new Map<string, Seen>());
}

export const swappedOutOf = (content: Partial<PlanContent> | null): string[] =>
  [content?.swapped_out ?? []].flat();

/**
 * By the id of a book that the family has swapped away: how many days ago the latest plan began in
 * which it did so. On which of the plan's days that was, nobody knows.
 */
export const lastSwappedAway = (plans: MadePlan[], today: string): Map<string, number> =>
  new Map(
    plans.flatMap(({ made, content }) =>
      swappedOutOf(content).map((id) => [id, Math.max(0, diffDays(made, today))] as const),
    ),
  );

/** On how many evenings before today a book or a followed list had a place in a plan. */
export interface PlannedBefore {
  evenings: number;
  /** How many days ago it last had one. */
  days: number;
}

/** By the id of a book or of a followed list. */
export function plannedBefore(plans: MadePlan[], today: string): Map<string, PlannedBefore> {
  // By how many days ago a day was. From its first day on, a plan takes the place of the one before it.
  const booksOn = new Map(
    plans.flatMap(({ made, content }) => {
      const ago = diffDays(made, today);
      return weekIn(content).map((books, at) => [ago - at, books] as const);
    }),
  );
  const planned = new Map<string, PlannedBefore>();
  for (const [days, books] of booksOn) {
    const ids = books.flatMap(({ book_id, why }) => [book_id, why?.list_id ?? []].flat());
    for (const id of days > 0 ? ids : [])
      planned.set(id, { evenings: (planned.get(id)?.evenings ?? 0) + 1, days });
  }
  return planned;
}
