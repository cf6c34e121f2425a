import { addDays, diffDays } from '@/lib/day';
import { type PlanContent } from '@/store/plans';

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

/**
 * The books of today's plans, up to the one that the user sees (`shown`). Later plans don't count: if
 * both parents ask for other books at once, or an answer got lost, the second plan is like the first.
 */
export function seenToday(plans: MadePlan[], shown: string, today: string): Set<string> {
  const upToShown = plans.slice(0, plans.findIndex(({ id }) => id === shown) + 1);
  const ofToday = upToShown.filter(({ made }) => diffDays(made, today) === 0);
  const days = ofToday.flatMap(({ content }) => (isPlan(content) ? content.days! : []));
  return new Set(days.flatMap(({ books = [] }) => books.map(({ book_id }) => book_id)));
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

/**
 * By the id of a book or of a followed list: how many days ago it last had a place in a plan, not
 * counting today.
 */
export function lastPlanned(plans: MadePlan[], today: string): Map<string, number> {
  // From its first day on, a plan takes the place of the one before it.
  const booksOn = new Map(
    plans.flatMap(({ made, content }) =>
      isPlan(content)
        ? content.days!.map(({ books = [] }, at) => [addDays(made, at), books] as const)
        : [],
    ),
  );
  const places = [...booksOn].flatMap(([day, books]) =>
    books.flatMap(({ book_id, why }) =>
      [book_id, why?.list_id ?? []].flat().map((id) => [id, diffDays(day, today)] as const),
    ),
  );
  return new Map(places.filter(([, days]) => days > 0));
}
