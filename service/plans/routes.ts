import { type PlanContent } from '@/store/plans';

import { type Callers, type Member } from '../core/callers';
import { missing, Refusal } from '../core/refusal';
import { newId, type Service } from '../core/service';
import { mustBeAllowed } from '../family/rights';
import { getRow, patchRow, valuesOf, writeRow } from '../sync/rows';
import { makePlan, plannedBook, rankShelf } from './plan';

type PlanMade = { plan: PlanContent; plan_id: string };
type BookSwapped = { plan: PlanContent; book_id: string; title: string };

export function planRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  const mustPlan = (who: Member, childId: string) => {
    if (who.childId && who.childId !== childId) throw new Refusal(403, 'child_forbidden');
    mustBeAllowed(service, who, 'plan');
  };

  member.post<PlanMade>('/plan', ({ who, body, lang }) => {
    const childId = body.required('child_id', 64);
    mustPlan(who, childId);
    if (getRow(db, who.familyId, 'children', childId)?.deleted !== 0) {
      throw missing('child_not_found');
    }
    const plan = makePlan(service, who.familyId, childId, lang);
    if (!plan) throw new Refusal(409, 'plan_no_books');
    const plan_id = newId(service);
    writeRow(service, who.familyId, 'plans', plan_id, { child_id: childId, content: plan });
    return { plan, plan_id };
  });

  /** Puts the next best book, one that the week doesn't have yet, in the place of another. */
  member.post<BookSwapped>('/plan/:id/swap', ({ who, param, body }) => {
    const row = getRow(db, who.familyId, 'plans', param('id'));
    if (!row || row.deleted || !row.child_id) throw missing('plan_not_found');
    mustPlan(who, row.child_id);
    const plan = valuesOf(row).content as PlanContent;
    const week = (plan.days ?? []).map(({ books = [], ...day }) => ({ ...day, books }));
    const planned = new Set(week.flatMap(({ books }) => books.map(({ book_id }) => book_id)));
    const fromList = body.text('to') === 'list';
    const others = rankShelf(service, who.familyId, row.child_id).filter(
      ({ book }) => !planned.has(book.id),
    );
    const next = (fromList && others.find(({ why }) => why.code === 'list')) || others[0];
    if (!next) throw new Refusal(409, 'plan_no_books');
    const leaves = body.required('book_id', 64);
    const days = week.map((day) => ({
      ...day,
      books: day.books.map((book) => (book.book_id === leaves ? plannedBook(next) : book)),
    }));
    const changed = { ...plan, days };
    patchRow(service, who.familyId, 'plans', row.id, { content: changed });
    return { plan: changed, book_id: next.book.id, title: next.book.title };
  });
}
