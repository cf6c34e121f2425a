import { type PlanSwapReason } from '@/lib/plan-lang';
import { addDays, localDate } from '@/lib/day';
import { type PlanContent } from '@/store/plans';

import { type Service } from '../core/service';
import { nextOfList, type Planned } from './plan';
import { type Ranked, rankBooks, takeBest } from './rank';
import { homeBooks, readerOf } from './reader';

interface SwapRequest {
  familyId: string;
  childId: string;
  plan: PlanContent;
  leaves: string;
  reason: string;
  fromList: boolean;
}

/** Another book for the place of one, by what was wrong with it. */
export function bookInstead(service: Service, request: SwapRequest): Planned | null {
  const { familyId, childId, plan, leaves, reason, fromList } = request;
  const reader = readerOf(service, familyId, childId);
  const home = homeBooks(service, familyId);
  const at = new Map(home.map((book) => [book.book.id, book]));
  const days = (plan.days ?? []).map(({ books = [] }) => books);
  const week = days.flat();
  const old = at.get(leaves);

  const listId = week.find(({ book_id }) => book_id === leaves)?.why?.list_id;
  const list = reader.lists.find(({ id }) => id === listId) ?? reader.lists[0];
  if (fromList && list) {
    const planned = new Set(week.map(({ book_id }) => book_id));
    const next = nextOfList(list, { at, reader, planned });
    if (next) return next;
  }

  const besides = (apart: number) => {
    const isBeside = (_: unknown, day: number) =>
      days
        .slice(Math.max(0, day - apart), day + apart + 1)
        .some((books) => books.some(({ book_id }) => book_id === leaves));
    return new Set(days.filter(isBeside).flatMap((books) => books.map(({ book_id }) => book_id)));
  };
  // A planned book may come again, but rather not on the next day, and never twice on one.
  const ranked = rankBooks(home, reader);
  const free =
    [besides(1), besides(0)]
      .map((taken) => ranked.filter(({ book }) => !taken.has(book.id)))
      .find((books) => books.length > 0) ?? [];
  // The week keeps its mix of languages.
  const alike = free.filter(({ lang }) => old?.lang && lang === old.lang);
  const pool = alike.length > 0 && reader.goals.lang.mode === 'mix' ? alike : free;
  const wanted = pool.map((book) => ({ ...book, points: book.points + bonus(book, old, reason) }));
  return takeBest(
    wanted,
    week.flatMap(({ book_id }) => at.get(book_id) ?? []),
  );
}

function bonus(book: Ranked, old: Pick<Ranked, 'insight'> | undefined, reason: string): number {
  const difference = (book.insight.listen_age?.min ?? 0) - (old?.insight.listen_age?.min ?? 0);
  const sameKind = book.insight.genres?.some((genre) => old?.insight.genres?.includes(genre));
  const points: Partial<Record<string, number>> = {
    too_hard: -5 * difference,
    too_easy: 5 * difference,
    not_interested: sameKind ? -8 : 0,
    read_recently: book.why.code === 'unread' || book.why.code === 'new_arrival' ? 6 : 0,
  } satisfies Partial<Record<PlanSwapReason, number>>;
  return (Object.hasOwn(points, reason) && points[reason]) || 0;
}

/** Days that are over everywhere on earth keep what stood there. */
export function withSwapped(
  plan: PlanContent,
  {
    leaves,
    comes,
    madeOn,
    today,
  }: {
    leaves: string;
    comes: NonNullable<NonNullable<PlanContent['days']>[number]['books']>[number];
    madeOn: string;
    today: number;
  },
): PlanContent {
  const now = localDate(new Date(today));
  const days = (plan.days ?? []).map((day, at) => {
    if (addDays(madeOn, at + 1) < now) return day;
    const books = (day.books ?? []).map((book) => (book.book_id === leaves ? comes : book));
    return { ...day, books };
  });
  return { ...plan, days };
}
