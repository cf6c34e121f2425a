/*
 * Sets goals and preferences, picks books for a plan, and has plans made or changed. Making and
 * swapping work in two steps: `planning` returns a plan, then `plans` stores it on the phone, with
 * one guard around the calls of both.
 */
import { type Doings, type Hand } from '../hand';

async function makePlan({ app, child }: Hand): Promise<void> {
  const guard = app.scopeGuard();
  const id = await child();
  await guard(app.syncFresh());
  const { plan, plan_id, created_at } = await guard(app.planning.generatePlan(id));
  await guard(app.plans.savePlanLocal(id, plan, plan_id, created_at));
}

export const plans = {
  'sets goals': async ({ app, chance, child }) => {
    // So few that people come back to what was chosen before.
    const minutes = chance.pick([10, 15, 20]);
    // The defaults come first, so the chosen minutes replace theirs.
    await app.saveGoalsForChild(await child(), {
      ...app.DEFAULT_GOALS,
      minutes_per_session: minutes,
    });
  },
  'picks for the plan': async ({ app, book, child }) => app.addPlanPick(book(), await child()),
  unpicks: async ({ app, one, child }) =>
    app.removePlanPick(one('plan_picks', 'book_id'), await child()),
  'blocks a topic or allows it': async ({ app, chance, child }) =>
    app.setContentPref(
      'scary',
      chance.pick(['block', 'notify'] as const),
      chance.pick([null, await child()]),
    ),

  'has a plan made': makePlan,
  'swaps a planned book': async (hand) => {
    const { app, chance, child } = hand;
    const guard = app.scopeGuard();
    const latest = await guard(app.plans.getLatestPlan(await child()));
    // A plan without days, or a day without books, counts as empty: days with two, none and one
    // give three.
    const books = latest?.plan.days?.flatMap(({ books = [] }) => books) ?? [];
    // Has to come before the pick, which needs at least one book.
    if (!latest || books.length === 0) return makePlan(hand);
    const { book_id: book } = chance.pick(books);
    const { plan } = await guard(app.planning.swapPlanBook(latest.id, book, null));
    // Passes the `rev` read before the swap.
    await guard(app.plans.updatePlanContentLocal(latest.id, plan, latest.rev));
  },
} satisfies Doings;
