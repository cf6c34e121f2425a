import { type PlanSwapReason } from '@/lib/plan-lang';
import { addDays, diffDays, localDate } from '@/lib/day';
import { type PlanBook, type PlanContent } from '@/store/plans';

import { liveRows } from '../core/rows';
import { type Service } from '../core/service';
import { nextOfList, type Planned, plannedBook } from './plan';
import { inReadingOrder, type Ranked, rankBooks, takeBest } from './rank';
import { type HomeBook, homeBooks } from './home-books';
import { swappedOutOf } from './past-plans';
import { type Reader, readerOf } from './reader';

interface SwapRequest {
  familyId: string;
  childId: string;
  plan: PlanContent;
  madeOn: string;
  leaves: string;
  reason: string;
  fromList: boolean;
}

/**
 * Replaces a book of a plan on all its days that aren't over yet, except those on which the child has
 * read it. Returns the plan and the first
 * new book, or null if there is no other book.
 */
export function swapBook(service: Service, request: SwapRequest) {
  const { familyId, childId, plan, madeOn, leaves } = request;
  const reader = readerOf(service, familyId, childId);
  const home = homeBooks(service, familyId);
  const ranked = rankBooks(home, reader);
  const today = localDate(new Date(service.now()));
  const days = [...(plan.days ?? [])];
  const readOn = new Set(
    liveRows(service.db, familyId, 'reading_logs', childId)
      .filter(({ book_id }) => book_id === leaves)
      .map(({ read_at }) => String(read_at).slice(0, 10)),
  );
  const came: Planned[] = [];
  for (const [at, day] of days.entries()) {
    const date = addDays(madeOn, at);
    const isPlanned = day.books?.some(({ book_id }) => book_id === leaves);
    // Days that are over everywhere on earth keep what stood there.
    if (!isPlanned || addDays(date, 1) < today || readOn.has(date)) continue;
    const week = days.map(({ books }) => books ?? []);
    const next = bookInstead({ home, reader, ranked, week, at }, request);
    if (!next) return null;
    came.push(next);
    const comes = plannedBook(next, diffDays(today, date));
    const books = day.books!.map((book) => (book.book_id === leaves ? comes : book));
    days[at] = { ...day, books };
  }
  if (came.length === 0) return { plan, comes: undefined };
  const earlier = swappedOutOf(plan).filter((id) => id !== leaves);
  return { plan: { ...plan, days, swapped_out: [...earlier, leaves] }, comes: came[0]?.book };
}

interface Slot {
  home: HomeBook[];
  reader: Reader;
  ranked: Ranked[];
  week: PlanBook[][];
  /** The day that needs another book. */
  at: number;
}

/** Chooses another book for the day, with regard to what was wrong with the old one. */
function bookInstead(
  { home, reader, ranked, week, at }: Slot,
  { plan, leaves, reason, fromList }: SwapRequest,
): Planned | null {
  const byId = new Map(home.map((book) => [book.book.id, book]));
  const old = byId.get(leaves);
  const idsOn = (from: number, to = week.length) =>
    week.slice(Math.max(0, from), to).flatMap((books) => books.map(({ book_id }) => book_id));
  const booksOn = (from: number, to?: number) =>
    idsOn(from, to).flatMap((id) => byId.get(id) ?? []);

  const listId = week[at]!.find(({ book_id }) => book_id === leaves)?.why?.list_id;
  const list = reader.lists.find(({ id }) => id === listId);
  if (fromList && list) {
    const planned = new Set([...idsOn(0), ...swappedOutOf(plan)]);
    const next = nextOfList(list, { at: byId, reader, planned });
    if (next) return next;
  }

  const sameDay = idsOn(at, at + 1);
  const later = idsOn(at).filter((id) => id !== leaves);
  // No book comes twice on one day.
  const free = inReadingOrder(ranked, booksOn(0, at), reader).filter(
    ({ book }) => !sameDay.includes(book.id),
  );
  // A wish is dropped if no book meets it together with the ones before.
  const wishes: ((one: Ranked) => boolean)[] = [
    // No part of a series comes before an earlier part that is planned for this day or later.
    ({ after }) => !after.flat().some((id) => later.includes(id)),
    ({ book }) => !swappedOutOf(plan).includes(book.id),
    ({ book }) => !reader.readings.get(book.id)?.disliked,
    ({ after }) => after.length === 0,
    ({ book }) => !idsOn(at - 1, at + 2).includes(book.id),
    ({ book }) => !idsOn(0).includes(book.id),
    // The week keeps its mix of languages.
    ({ lang }) => reader.goals.lang.mode !== 'mix' || lang === old?.lang,
  ];
  const pool = wishes.reduce(rather, free);
  const wanted = pool.map((book) => ({ ...book, points: book.points + bonus(book, old, reason) }));
  const others = booksOn(0).filter(({ book }) => book.id !== leaves);
  return takeBest(wanted, others, reader);
}

/** Those that fit, or all if none does. */
function rather<T>(from: T[], fits: (one: T) => boolean): T[] {
  const fitting = from.filter(fits);
  return fitting.length > 0 ? fitting : from;
}

function bonus(book: Ranked, old: Pick<Ranked, 'insight'> | undefined, reason: string): number {
  const from = old?.insight.listen_age?.min;
  const difference = from === undefined ? 0 : (book.insight.listen_age?.min ?? from) - from;
  const sameKind = book.insight.genres?.some((genre) => old?.insight.genres?.includes(genre));
  const points: Partial<Record<string, number>> = {
    too_hard: -5 * difference,
    too_easy: 5 * difference,
    not_interested: sameKind ? -8 : 0,
    read_recently: book.why.code === 'unread' || book.why.code === 'new_arrival' ? 6 : 0,
  } satisfies Partial<Record<PlanSwapReason, number>>;
  return (Object.hasOwn(points, reason) && points[reason]) || 0;
}
