/*
 * Runs the rules for asking about a book against the local database with a clock that stands
 * still. The table checks `reactionDue` alone, with one past event per case; the last test goes
 * through `checkReaction` and collects what subscribers receive. Both start from one log of Mia's,
 * 'now', dated an hour before the clock.
 */
import { addDays, localDateTime } from '@/lib/day';
import { resetLocalData } from '@/store/db';
import { kvDel } from '@/store/kv';

import { setClock } from '../../../tests/support/clock';
import { insert, insertBooks } from '../../../tests/support/rows';
import {
  checkReaction,
  type ReactionPrompt,
  reactionDue,
  skipReaction,
  subscribeReaction,
} from './ask';

const TODAY = '2026-06-01';
/**
 * Counts backwards, so a negative number gives a day ahead: -9 is 2026-06-10.
 */
const readAt = (daysAgo: number) => `${addDays(TODAY, -daysAgo)} 20:00:00`;
const log = (id: string, daysAgo: number, more: object = {}) =>
  insert('reading_logs', { id, book_id: 'b', child_id: 'mia', read_at: readAt(daysAgo), ...more });
/**
 * A skip is stored with the time of the clock, so the clock is moved to that day for the call and
 * then back to today.
 */
const skipped = async (daysAgo: number) => {
  setClock(readAt(daysAgo).replace(' ', 'T'));
  await skipReaction('b', 'mia');
  setClock(`${TODAY}T21:00:00`);
};

beforeEach(async () => {
  setClock(`${TODAY}T21:00:00`);
  await resetLocalData();
  await kvDel('reaction_skipped_b_mia');
  await insertBooks({ id: 'b', title: 'Moon Walk' });
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
  await log('now', 0);
});

// The limit is 180 days: a reaction 10 days old or a skip 30 days old silences the question, while
// 200 or 190 days don't. Dates ahead of the clock don't count. Cases with a skip also add an older
// log of Mia's where they need a second reading.
test.each<[string, boolean, () => Promise<unknown>]>([
  ['the first reading', true, async () => {}],
  ['a first reading after a skip', true, () => skipped(3)],
  ['a reading that only a sibling had before', true, () => log('x', 9, { child_id: 'ben' })],
  ['another one soon after a reaction', false, () => log('x', 10, { reaction: 'loved' })],
  ['another one long after a reaction', true, () => log('x', 200, { reaction: 'loved' })],
  ['another one that said nothing before', true, () => log('x', 10)],
  ['another one soon after a skip', false, () => log('x', 40).then(() => skipped(30))],
  ['another one long after a skip', true, () => log('x', 250).then(() => skipped(190))],
  ['another one after a reaction dated ahead', true, () => log('x', -9, { reaction: 'loved' })],
  ['another one after a skip dated ahead', true, () => log('x', 9).then(() => skipped(-9))],
])('%s is asked about: %s', async (_, due, before) => {
  await before();
  expect(await reactionDue('b', 'mia', 'now')).toBe(due);
  // Without a child the answer is no, whatever happened before.
  expect(await reactionDue('b', null, 'now')).toBe(false);
});

// Ben's log raises the count to 2 but leaves 'now' as Mia's first reading, so she is asked and her
// skip is deleted. That is why 'y', a second reading, is asked about too: the skip, 3 days old,
// would have prevented it. The book 'gone' doesn't exist and gives no prompt.
test('the question counts everybody’s readings, and forgets a skip of earlier times', async () => {
  const asked: ReactionPrompt[] = [];
  const leave = subscribeReaction((prompt) => asked.push(prompt));
  await log('x', 9, { child_id: 'ben' });
  await skipped(3);
  await checkReaction('now', 'b', 'mia', 15);
  await log('y', 0, { read_at: localDateTime() });
  await checkReaction('y', 'gone', 'mia');
  await checkReaction('y', 'b', 'mia');
  leave();
  expect(asked).toMatchObject([
    { logId: 'now', bookTitle: 'Moon Walk', childName: 'Mia', readCount: 2, durationMin: 15 },
    { logId: 'y', readCount: 3, durationMin: null },
  ]);
});
