/*
 * Runs the plan tab's decisions in the order the screen uses: data to facts, facts to action, and
 * both to the view. Each row changes a few fields of a family that has one child, five books and
 * no plan, and then compares the view as a line of words. The real `planFacts` and `planAction`
 * take part, so a change in either can fail a row here.
 */
import { type AccessRecord } from '@/api/access';
import { type Child } from '@/store/children';
import { DEFAULT_GOALS } from '@/store/goals';
import { type PlanDay } from '@/store/plan-days';
import { type StoredPlan } from '@/store/plans';
import { strings } from '@/strings';

import { type PlanData } from '../facts/load-plan';
import { planFacts } from '../facts/plan-facts';
import { planAction } from './page-action';
import { planView } from './plan-view';

const perms = { log: true, inventory: true, plan: true, invite: true };
const manager = { perms, isManager: true, hasChild: true } as AccessRecord;
const settled = { noChild: false, awaitsSync: false, generating: false };
/**
 * One object per row changes both the rights and the passing state, since `now` is spread into
 * both below. Its `perms` replaces the whole set, so a row has to repeat the rights it keeps.
 */
type Now = Partial<AccessRecord & typeof settled>;

const mia = { id: 'mia' } as Child;
const start = { children: [mia], child: mia, goals: DEFAULT_GOALS, shelfCount: 5 };
const nothing = { ...start, followed: [] as string[], plan: null, days: [] as PlanDay[] };
const plan = {} as StoredPlan;
const day = { books: [], readBookIds: new Set(), offShelfIds: new Set() } as Partial<PlanDay>;
const week = { plan, days: [day as PlanDay], followed: ['moe'] };
/**
 * Only the birthday differs from `week`, and that is enough to bring the invitation.
 */
const grown = { ...week, child: { ...mia, birthday: '2012-03-01' } };
const solo = { ...grown, goals: { ...DEFAULT_GOALS, plan_style: 'school' as const } };
const nobody = { children: [], child: null };

// The expected text is the main part, the title and then the names of the flags that are on. An
// empty text stands for no view at all.
test.each<[string, Partial<PlanData>, Now, string]>([
  ['no plan yet', {}, {}, 'noPlan weekly canSwitch art arrow'],
  ['one that is being made', {}, { generating: true }, 'noPlan weekly canSwitch art'],
  ['one without days', { plan }, {}, 'noPlan weekly canSwitch'],
  ['uncounted books', { shelfCount: null }, {}, 'noPlan weekly canSwitch'],
  ['four books', { shelfCount: 4 }, {}, 'needBooks plain art arrow'],
  [
    'four books, and no right to add one',
    { shelfCount: 4 },
    { perms: { ...perms, inventory: false } },
    'needBooks plain art',
  ],
  ['books still to come', { shelfCount: 4 }, { awaitsSync: true }, ''],
  ['a week', week, {}, 'week weekly canSwitch lists'],
  ['a week whose books have gone', { ...week, shelfCount: 2 }, {}, 'week plain lists'],
  ['a child that has grown', grown, {}, 'week weekly canSwitch mayInvite lists'],
  ['a child that reads alone', solo, {}, 'solo school canSwitch'],
  ["a child's own phone", grown, { isChild: true }, 'solo school'],
  ['no child', nobody, { hasChild: false, noChild: true }, 'noChild plain art arrow'],
  [
    'no child, for who may add none',
    nobody,
    { hasChild: false, noChild: true, isManager: false },
    'noChild plain art',
  ],
  ['a child still to come', nobody, { hasChild: false, awaitsSync: true }, ''],
  ['a child still to be read', nobody, {}, ''],
  ['a member to be let in', nobody, { pending: true, awaitsSync: true }, 'noChild plain'],
])('the plan tab with %s', (_, change, now, expected) => {
  const data = { ...nothing, ...change } as PlanData;
  const access = { ...manager, ...now };
  // With null for the live count, the `shelfCount` of the row decides: five books are enough for a
  // plan and four are not.
  const facts = planFacts(data, access, null);
  const situation = { ...settled, ...now, data, facts, access };
  const { label } = planAction({
    ...situation,
    t: strings('en'),
    hasPlan: !!data.plan,
    openSettings: () => {},
  });
  // An absent view becomes an empty object, whose missing parts join to blanks that `trim`
  // removes.
  const { main, title, ...parts } = planView({ ...situation, hasAction: !!label }) ?? {};
  // Keeps the order in which `planView` lists its flags, so the words of a row must follow it too.
  const shown = Object.entries(parts).flatMap(([part, shows]) => (shows ? part : []));
  expect([main, title, ...shown].join(' ').trim()).toBe(expected);
});
