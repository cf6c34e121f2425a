import { addDays, diffDays, localDate, parseDay } from '@/lib/day';

import { getOffShelfBookIds } from './away';
import { getBookTitles } from './books';
import { type PlanBook, type PlanWhy, type StoredPlan } from './plans';
import { getLogDatesByBook } from './reading-stats';

/** A day of a plan, with its date and with what has been read of it so far. */
export interface PlanDay {
  date: string;
  /** 0 is Sunday. */
  jsDay: number;
  dayOfMonth: number;
  isToday: boolean;
  isPast: boolean;
  books: PlanBook[];
  duration_min: number;
  /**
   * The day's books that have been read, on whichever day of the plan. If the week lists a book twice,
   * the reading that its first day asks for doesn't count for the second one.
   */
  readBookIds: Set<string>;
  /** Books that have left the shelf unread. The day counts as done without them. */
  offShelfIds: Set<string>;
  done: boolean;
}

/** In a plan, a book's id may have a "#" in front, which isn't part of it. */
export const cleanBookId = (id: string): string => id.replace(/^#+/, '');

/** A book that was read on an earlier day of the plan is no longer new on the next one. */
const whyAgain = (why: PlanWhy, days: number): PlanWhy => ({
  ...why,
  code: ['new_arrival', 'unread'].includes(why.code) ? 'reread' : why.code,
  days,
});

/** Dates a plan's days from the day it was made, and marks what has been read of it. */
export async function datePlanDays(
  { created_at, plan }: Pick<StoredPlan, 'created_at' | 'plan'>,
  childId: string | null,
): Promise<PlanDay[]> {
  const planned = (plan.days ?? []).map(({ books, duration_min = 0 }) => ({
    duration_min,
    books: (Array.isArray(books) ? books : [])
      .filter(({ book_id }) => book_id)
      .map((book) => ({ ...book, book_id: cleanBookId(book.book_id) })),
  }));
  if (planned.length === 0) return [];

  const firstDay = created_at.slice(0, 10);
  const ids = [...new Set(planned.flatMap(({ books }) => books.map(({ book_id }) => book_id)))];
  const [logged, titles, gone] = await Promise.all([
    getLogDatesByBook(firstDay, childId),
    getBookTitles(ids),
    getOffShelfBookIds(ids),
  ]);
  const isListed = (id: string, date: string) =>
    planned[diffDays(firstDay, date)]?.books.some(({ book_id }) => book_id === id);
  const readings = (id: string) =>
    logged
      .filter(({ book_id }) => book_id === id)
      .map(({ read_at, logged_at }) => ({ day: read_at.slice(0, 10), logged_at }));
  const made = created_at.replace('T', ' ');
  const isRead = (id: string, date: string) =>
    readings(id).some(({ day, logged_at }, no, all) => {
      if (day >= date) return true;
      // A small shelf has too few books for a week. So the plan also brings those read earlier today.
      if (logged_at && logged_at < made) return false;
      // If a book is read twice on one of its days, the second time was ahead of the plan.
      return !isListed(id, day) || all[no - 1]?.day === day;
    });
  const today = localDate();

  return planned.map(({ books, duration_min }, at) => {
    const date = addDays(firstDay, at);
    const midnight = parseDay(date);
    const dayIds = books.map(({ book_id }) => book_id);
    const readBookIds = new Set(dayIds.filter((id) => isRead(id, date)));
    const offShelfIds = new Set(dayIds.filter((id) => gone.has(id) && !readBookIds.has(id)));
    const counted = dayIds.filter((id) => !offShelfIds.has(id)).length;
    return {
      date,
      duration_min,
      readBookIds,
      offShelfIds,
      jsDay: midnight.getDay(),
      dayOfMonth: midnight.getDate(),
      isToday: date === today,
      isPast: date < today,
      books: books.map((book) => {
        const { book_id: id, why } = book;
        const last = readBookIds.has(id) ? undefined : readings(id).at(-1)?.day;
        return {
          ...book,
          title: titles.get(id) ?? book.title,
          ...(why && last && { why: whyAgain(why, diffDays(last, date)) }),
        };
      }),
      done: readBookIds.size > 0 && readBookIds.size >= counted,
    };
  });
}

/** Whether a plan ended more than a week ago, which is too long to call it this week's. */
export function isLongOver(days: Pick<PlanDay, 'date'>[]): boolean {
  const last = days.at(-1);
  return !!last && last.date < addDays(localDate(), -7);
}

export const dayHasBooks = ({ books, offShelfIds }: PlanDay): boolean =>
  books.some(({ book_id }) => !offShelfIds.has(book_id));

/** Today, or else the day that is shown already, or the first one with something left to read. */
export function defaultSelectedDate(days: PlanDay[], shown: string | null = null): string | null {
  const open = (day: PlanDay) => dayHasBooks(day) && !day.done;
  const day =
    days.find(({ isToday }) => isToday) ??
    days.find(({ date }) => date === shown) ??
    days.find(open) ??
    days[0];
  return day?.date ?? null;
}

/** The books of a plan, each once, without those that have left the shelf unread. */
export const planBookIds = (days: PlanDay[]): string[] => [
  ...new Set(
    days.flatMap(({ books, offShelfIds }) =>
      books.map(({ book_id }) => book_id).filter((id) => !offShelfIds.has(id)),
    ),
  ),
];

export const plannedBookCount = (days: PlanDay[]): number => planBookIds(days).length;

/**
 * Whether nothing is left to read. A book that the week lists twice is counted once, so the numbers of
 * books may be equal some days before.
 */
export const isPlanRead = (days: PlanDay[]): boolean =>
  plannedBookCount(days) > 0 &&
  days.every(({ books, readBookIds, offShelfIds }) =>
    books.every(({ book_id: id }) => readBookIds.has(id) || offShelfIds.has(id)),
  );

export const readBookCount = (days: PlanDay[]): number =>
  new Set(days.flatMap(({ readBookIds }) => [...readBookIds])).size;
