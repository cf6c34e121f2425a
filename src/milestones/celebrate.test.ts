/*
 * Runs the celebration checks against the local store and collects the posters they announce. Each
 * test starts from an emptied store with a token, two children and two books, then saves goals,
 * plans and readings and looks at what arrived in `shown`. Announcing a poster doesn't mark it as
 * celebrated; `commitCelebration` does, so tests about repeats call it themselves.
 */
import { setToken } from '@/api/token';
import { addDays, localDate, parseDay } from '@/lib/day';
import * as children from '@/store/children';
import { resetLocalData } from '@/store/db';
import { saveGoalsForChild, DEFAULT_GOALS } from '@/store/goals';
import * as kv from '@/store/kv';
import { savePlanLocal } from '@/store/plans';
import { addReadingLog } from '@/store/reading-logs';

import { insert, insertBooks } from '../../tests/support/rows';
import { celebrateFinishedBook, checkCelebration } from './celebrate';
import { type Celebration, commitCelebration, subscribeCelebration } from './celebration';

let shown: Celebration[] = [];
/**
 * One subscription serves all tests, so `shown` has to be emptied between them.
 */
const leave = subscribeCelebration((celebration) => void shown.push(celebration));
afterAll(leave);

beforeEach(async () => {
  await resetLocalData();
  // Without a token the check for plans and weeks returns early, and tests that expect no poster
  // would prove nothing.
  await setToken('secret');
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
  await insertBooks({ id: 'moon', shelved: true, pages: 32 }, { id: 'bear', shelved: true });
  shown = [];
});
afterEach(() => jest.restoreAllMocks());

const goals = (child: string, change: object) =>
  saveGoalsForChild(child, { ...DEFAULT_GOALS, ...change });
/**
 * A plan of two days with one book each: reading both moon and bear completes it.
 */
const plan = (child: string) =>
  savePlanLocal(child, {
    days: [{ books: [{ book_id: 'moon' }] }, { books: [{ book_id: 'bear' }] }],
  });
const read = async (child: string, book: string, minutes = 10) => {
  await addReadingLog(book, child, minutes);
  await checkCelebration(child);
  // `splice(0)` also empties the list, so each call reports only the posters of its own reading.
  return shown.splice(0).map(({ kind, weekDone }) => [kind, weekDone]);
};

test('a plan and a week that one reading completes get one poster, also on a full phone', async () => {
  await goals('mia', { times_per_week: 2 });
  await plan('mia');
  // Her brother's reading doesn't count for her.
  await addReadingLog('owl', 'ben', 30);
  // The weekly goal is 2, so this would already bring a poster if the brother's reading were
  // counted.
  expect(await read('mia', 'moon')).toEqual([]);
  await addReadingLog('bear', 'mia');
  await checkCelebration('mia');
  await checkCelebration('mia');
  // The poster isn't noted as shown yet, so the second check offers it again.
  const week = { weekDone: 2, weekMinutes: 10, weekBookIds: ['moon', 'bear'], planTotal: 2 };
  expect(shown).toMatchObject(Array(2).fill({ kind: 'both', ...week }));

  // Even when nothing can be written any more, a poster that was committed must not come back with
  // the next reading.
  jest.spyOn(kv, 'kvSet').mockRejectedValue(new Error('disk full'));
  await commitCelebration(shown.pop()!).catch(() => undefined);
  shown = [];
  expect(await read('mia', 'bear')).toEqual([]);
});

test('who reads alone has a goal in minutes and no plan to finish, not even later', async () => {
  await goals('ben', { plan_style: 'school', minutes_per_session: 5 });
  await plan('ben');
  expect(await read('ben', 'moon', 20)).toEqual([]);
  // Both planned books are read now, yet only the week is celebrated, because the plan of a child
  // who reads alone is left out.
  expect(await read('ben', 'bear', 20)).toEqual([['week', 40]]);
  // Nine times a week keeps the weekly goal out of reach, so a poster after the switch could only
  // come from the old plan. That one was noted as celebrated while the child still read alone.
  await goals('ben', { plan_style: 'weekly', times_per_week: 9 });
  expect(await read('ben', 'bear')).toEqual([]);
});

test('what several children have read together is nobody’s goal, not even while it arrives', async () => {
  const readings = async () => {
    for (let at = 0; at < 8; at += 1) await addReadingLog('moon', at % 2 ? 'mia' : 'ben');
  };
  await readings();
  await checkCelebration(null);
  expect(shown).toEqual([]);

  await resetLocalData();
  // Kept before the spy replaces it, so that the mock can still do the real count.
  const { countChildren } = children;
  // Imitates a sync that lands right after the count: the result is still 0 although a child and
  // eight readings are now there. The check must collect its sums before it counts, or it would
  // credit those readings to nobody's goal.
  jest.spyOn(children, 'countChildren').mockImplementation(async () => {
    const count = await countChildren();
    await insert('children', { id: 'mia', name: 'Mia' });
    await readings();
    return count;
  });
  await checkCelebration(null);
  expect(shown).toEqual([]);
});

test('the finished plan of a child whose profile is gone is not celebrated again', async () => {
  await plan('mia');
  await addReadingLog('moon', 'mia');
  await addReadingLog('bear', 'mia');
  for (const child of await children.listChildren()) await children.deleteChild(child.id);
  // The plan still carries the deleted child's id, which doesn't match null, so it is ignored.
  await checkCelebration(null);
  expect(shown).toEqual([]);
});

// With its two days, a plan made 8 days ago ended 7 days ago and still counts; one day more is too
// long.
test.each([
  ['a week ago', 8, ['plan']],
  ['longer ago', 9, []],
])('a plan that ended %s, as a new phone finds it', async (_, daysAgo, kinds) => {
  await goals('mia', { times_per_week: 9 });
  const created_at = `${addDays(localDate(), -daysAgo)} 08:00:00`;
  const days = ['moon', 'bear'].map((book_id) => ({ books: [{ book_id }] }));
  // Inserted directly, so that `created_at` can lie in the past.
  await insert('plans', { id: 'old', child_id: 'mia', content: { days }, created_at });
  const at = parseDay(created_at);
  for (const book of ['moon', 'bear']) await addReadingLog(book, 'mia', 10, null, at);
  await checkCelebration('mia');
  expect(shown.map(({ kind }) => kind)).toEqual(kinds);
});

test('a finished book is celebrated once, unless somebody asks for it', async () => {
  const ago = (days: number) => new Date(Date.now() - days * 86_400_000);
  for (const book of ['moon', 'fox']) await addReadingLog(book, 'mia', 10, null, ago(3));
  const finish = (book: string, child: string) =>
    addReadingLog(book, child, 10, null, null, { finished: true });
  for (const book of ['bear', 'bear', 'moon']) await finish(book, 'mia');
  await finish('owl', 'ben');
  expect(await celebrateFinishedBook('moon', 'mia')).toBe(true);
  // Read first three days ago and finished today makes 4 days, both ends included. Bear, finished
  // twice, counts once beside moon; fox was never finished, and owl is the brother's.
  expect(shown[0].book).toMatchObject({ days: 4, pages: 32, finished_this_year: 2 });
  await commitCelebration(shown[0]);
  expect(await celebrateFinishedBook('moon', 'mia')).toBe(false);
  expect(await celebrateFinishedBook('moon', 'mia', { force: true })).toBe(true);
  // No such book is stored, so there is nothing to show.
  expect(await celebrateFinishedBook('gone', 'mia')).toBe(false);
});
