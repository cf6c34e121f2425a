/*
 * Registers the POST handlers that make a child's plan, swap one of its books, and list the next
 * books for a child that reads alone. They check that the caller may act for the child before
 * makePlan, swapBook or nextBooks chooses. Making and swapping also need the "plan" right and
 * store their result without the texts, which wordedPlan adds to the answer in the caller's
 * language.
 */
import { type BookSwapped, type PlanMade, type SchoolCandidate } from '@/api/wire/plans';
import { notForKids } from '@/lib/text-form';
import { type PlanContent } from '@/store/plans';

import { isNameless } from '../books/catalogue';
import { type Callers, type Member } from '../core/callers';
import { missing, Refusal } from '../core/refusal';
import { getRow, liveRows, patchRow, valuesOf, writeRow } from '../core/rows';
import { localTime, newId, type Service } from '../core/service';
import { zoneIn } from '../core/zone';
import { mustBeAllowed } from '../family/rights';
import { type HomeBook, homeBooks } from './home-books';
import { makePlan } from './plan';
import { readerOf } from './reader';
import { nextBooks } from './school';
import { swapBook } from './swap';
import { wordedPlan } from './wording';

/** As many as a wide window shows. */
const MOST_NEXT = 12;
const USUAL_NEXT = 5;

export function planRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  /** A child's device may only plan for that child. */
  const mustBeChildOf = (who: Member, childId: string) => {
    // A member without a childId passes for any child of the family.
    if (who.childId && who.childId !== childId) throw new Refusal(403, 'child_forbidden');
    // An unknown id gives undefined, which also differs from 0, so unknown and deleted children
    // get the same answer.
    if (getRow(db, who.familyId, 'children', childId)?.deleted !== 0) {
      throw missing('child_not_found');
    }
  };
  // Returns the refusal for the caller to throw. The shelf is checked first, so a family without
  // any named children's book gets plan_no_titles even if its languages are limited too.
  const nothingToPlan = (who: Member, childId: string) => {
    const isKnown = ({ book }: HomeBook) => !isNameless(book) && !notForKids(book.audience);
    if (!homeBooks(service, who.familyId).some(isKnown)) return new Refusal(409, 'plan_no_titles');
    const { mode, langs } = readerOf(service, who.familyId, childId).goals.lang;
    return mode === 'only'
      ? new Refusal(409, 'plan_no_lang_books', { langs })
      : new Refusal(409, 'plan_no_books');
  };

  member.post<PlanMade>('/plan', ({ who, body, lang }) => {
    const childId = body.required('child_id', 64);
    mustBeChildOf(who, childId);
    mustBeAllowed(service, who, 'plan');
    // The plan begins today by the phone's clock, whose time zone may differ from the service's.
    const today = localTime(service.now(), zoneIn(body));
    const plan = makePlan(service, who.familyId, childId, today, body.textOrNull('shown', 64));
    if (!plan) throw nothingToPlan(who, childId);
    // Read before the new plan is written, or that plan would be among those deleted below.
    const former = liveRows(db, who.familyId, 'plans', childId);
    const plan_id = newId(service);
    const row = { child_id: childId, content: plan, created_at: today };
    writeRow(service, who.familyId, 'plans', plan_id, row);
    // Another phone may still show a former plan, but can't swap any books in it any more.
    for (const { id, ...values } of former) {
      writeRow(service, who.familyId, 'plans', id, values, { deleted: true });
    }
    return { plan: wordedPlan(db, who.familyId, plan, lang), plan_id, created_at: today };
  });

  member.post<BookSwapped>('/plan/:id/swap', ({ who, param, body, lang }) => {
    const { familyId } = who;
    const row = getRow(db, familyId, 'plans', param('id'));
    if (!row || row.deleted || !row.child_id) throw missing('plan_not_found');
    // The child comes from the stored plan, not from the request, so the check covers the plan
    // that is changed.
    const childId = row.child_id;
    mustBeChildOf(who, childId);
    mustBeAllowed(service, who, 'plan');
    const { content, created_at } = valuesOf(row);
    const plan = content as PlanContent;
    const leaves = body.required('book_id', 64);
    const isPlanned = plan.days?.some(({ books }) =>
      books?.some((book) => book.book_id === leaves),
    );
    // Somebody else has swapped the book already.
    if (!isPlanned) return { plan: wordedPlan(db, who.familyId, plan, lang) };
    const swapped = swapBook(service, {
      familyId,
      childId,
      plan,
      madeOn: String(created_at),
      leaves,
      reason: body.text('reason', 40),
      fromList: body.text('to', 10) === 'list',
    });
    // Thrown before anything is stored, so the plan stays whole even if swapBook had already found
    // a book for an earlier day.
    if (!swapped) throw nothingToPlan(who, childId);
    // Leaves out created_at, from which swapBook counts the dates of the plan's days.
    patchRow(service, familyId, 'plans', row.id, { content: swapped.plan });
    return {
      plan: wordedPlan(db, familyId, swapped.plan, lang),
      book_id: swapped.comes?.id,
      title: swapped.comes?.title,
    };
  });

  member.post<{ items: SchoolCandidate[] }>('/plan/school', ({ who, body }) => {
    const childId = body.textOrNull('child_id', 64);
    if (childId) mustBeChildOf(who, childId);
    // Without n the count is 5. Below, 0 becomes 1 and 40 becomes 12.
    const wanted = body.number('n') ?? USUAL_NEXT;
    return {
      items: nextBooks(service, {
        familyId: who.familyId,
        childId: childId ?? who.childId,
        skip: body.texts('skip', 2000),
        count: Math.min(MOST_NEXT, Math.max(1, wanted)),
      }),
    };
  });
}
