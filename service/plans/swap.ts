import { type PlanSwapReason } from '@/lib/plan-lang';
import { addDays, localDate } from '@/lib/day';
import { type PlanContent } from '@/store/plans';

import { type Service } from '../core/service';
import { languageShares } from './languages';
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
  const week = (plan.days ?? []).flatMap(({ books = [] }) => books);
  const planned = new Set(week.map(({ book_id }) => book_id));
  const old = home.find(({ book }) => book.id === leaves);

  const listId = week.find(({ book_id }) => book_id === leaves)?.why?.list_id;
  const list = reader.lists.find(({ id }) => id === listId) ?? reader.lists[0];
  if (fromList && list) {
    const at = new Map(home.map((book) => [book.book.id, book]));
    const others = { ...list, bookIds: list.bookIds.filter((id) => !planned.has(id)) };
    const next = nextOfList(others, { at, reader, planned: [] });
    if (next) {
      return { ...next, why: { ...next.why, n: list.bookIds.indexOf(next.book.id) + 1 } };
    }
  }

  const free = rankBooks(home, reader).filter(({ book }) => !planned.has(book.id));
  const { lang } = reader.goals;
  // The week keeps its mix of languages.
  const [allowed] = languageShares(free, 1, lang.mode === 'mix' ? { ...lang, mode: 'only' } : lang);
  const alike = allowed!.books.filter((book) => old?.lang && book.lang === old.lang);
  const pool = alike.length > 0 && lang.mode === 'mix' ? alike : allowed!.books;
  const wanted = pool.map((book) => ({ ...book, points: book.points + bonus(book, old, reason) }));
  return takeBest(wanted, []);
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
