/*
 * Tests the week's progress against rows in the store, with the clock set to a fixed evening, and
 * the hint for today as a plain calculation.
 */
import { kvSet } from '@/store/kv';

import { setClock } from '../../tests/support/clock';
import { insert } from '../../tests/support/rows';
import { todayMinutesHint, weekProgress } from './week-progress';

/**
 * The id joins time and child, so two children can read at the same moment.
 */
const read = (child_id: string, read_at: string, duration_min: number) =>
  insert('reading_logs', { id: read_at + child_id, book_id: 'a', child_id, read_at, duration_min });

const goals = (child_id: string, plan_style: string, times_per_week: number) =>
  insert('goals', {
    id: child_id,
    child_id,
    plan_style,
    times_per_week,
    minutes_per_session: 15,
  });

test('a week counts from Monday to tomorrow, in readings together or in minutes alone', async () => {
  setClock('2026-12-02 20:00');
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
  await goals('ben', 'school', 4);
  // The clock stands on a Wednesday. Sunday's 50 minutes and Friday's 99 fall outside the week,
  // which leaves two readings with 10 + 25 = 35 minutes, 25 of them today.
  for (const child of ['mia', 'ben']) {
    await read(child, '2026-11-29 21:00:00', 50);
    await read(child, '2026-11-30 07:00:00', 10);
    await read(child, '2026-12-02 19:00:00', 25);
    await read(child, '2026-12-04 01:00:00', 99);
  }
  expect(await weekProgress('mia')).toEqual({ unit: 'times', done: 2, today: 1, target: 7 });
  // Without a child, the readings of both are added up.
  expect(await weekProgress(null)).toEqual({ unit: 'times', done: 4, today: 2, target: 7 });
  const alone = { unit: 'minutes', done: 35, today: 25 };
  // The 'school' plan makes Ben read alone: 7 days of 15 minutes are 105.
  expect(await weekProgress('ben')).toEqual({ ...alone, target: 105 });

  // On its own device a child always reads alone.
  await kvSet('my_child_id', 'mia');
  expect(await weekProgress('mia')).toEqual({ ...alone, target: 140 });
});

// Monday: 300 over 7 days rounds up to 45 and is cut to 30. Sunday: 12 on one day rounds up to 15.
// Thursday: 40 over 4 days is 10.
test.each([
  ['nothing left on Wednesday', 0, '2026-12-02', 5],
  ['more than a day can take', 300, '2026-11-30', 30],
  ['all of it on Sunday', 12, '2026-12-06', 15],
  ['spread from Thursday on', 40, '2026-12-03', 10],
])('minutes for today: %s', (_, remaining, day, minutes) =>
  expect(todayMinutesHint(remaining, new Date(`${day}T20:00`))).toBe(minutes),
);
