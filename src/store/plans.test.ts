/*
 * Checks how stored plans replace each other and how picks stay apart by child, on local data that
 * is reset before each test. Rows inserted directly set up states such as a plan brought by a
 * sync, which has a `rev` above 0. The store functions then run on them, and the getters or the
 * raw rows show the result.
 */
import { resetLocalData } from './db';
import {
  addPlanPick,
  isPlanPicked,
  listPlanPicks,
  picksReadWith,
  removePlanPick,
} from './plan-picks';
import { getLatestPlan, listPlanHistory, savePlanLocal } from './plans';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

beforeEach(() => resetLocalData());

test('a new plan takes the place of the child’s own plans only', async () => {
  const plan = (tips: string) => ({ tips, days: [] });
  await savePlanLocal('mia', plan('first'), 'p1');
  await savePlanLocal('tom', plan('tom'), 'p2');
  await savePlanLocal(null, plan('nobody'), 'p3');
  await savePlanLocal('mia', plan('second'), 'p4');
  // The row of 'p4' still has `rev` 0, so this save overwrites 'second' instead of adding to the
  // history. 'first' is only marked as deleted, which the history ignores.
  await savePlanLocal('mia', plan('third'), 'p4');

  expect((await rowsOf('plans', 'deleted = 0')).map((row) => row.id)).toEqual(['p2', 'p3', 'p4']);
  expect(await getLatestPlan('mia')).toMatchObject({ id: 'p4', plan: { tips: 'third' }, dirty: 0 });
  expect((await listPlanHistory('mia')).map((entry) => entry.plan.tips)).toEqual([
    'first',
    'third',
  ]);
});

test.each([
  ['has ended it', 1],
  ['has not heard of it', 0],
])('a plan’s late answer doesn’t end a newer one, whose phone %s', async (_, deleted) => {
  // Revision 9 is above 8, so 'late' is overtaken in both cases and its save returns before the
  // UPDATE that would end 'newer' and leave dirty rows.
  await insert(
    'plans',
    { id: 'before', child_id: 'mia', content: { days: [] }, rev: 7 },
    { id: 'late', child_id: 'mia', content: { days: [] }, rev: 8, deleted },
    { id: 'newer', child_id: 'mia', content: { days: [] }, rev: 9 },
  );
  await savePlanLocal('mia', { days: [] }, 'late');
  expect(await getLatestPlan('mia')).toMatchObject({ id: 'newer' });
  expect(await rowsOf('plans', 'dirty = 1')).toEqual([]);

  await savePlanLocal('mia', { days: [] }, 'newer');
  expect((await rowsOf('plans', 'deleted = 0')).map(({ id }) => id)).toEqual(['newer']);
});

test('a plan’s late answer takes back no book that was swapped since a sync has brought the plan', async () => {
  const swapped = { tips: 'swapped', days: [] };
  await insert('plans', { id: 'ours', child_id: 'mia', content: swapped, rev: 7 });
  // Nothing has overtaken 'ours', but with `rev` 7 it fails the upsert's `rev = 0`, so its content
  // stays.
  await savePlanLocal('mia', { tips: 'as made', days: [] }, 'ours');
  expect(await getLatestPlan('mia')).toMatchObject({ plan: swapped, rev: 7 });
});

test('a plan that cannot be stored leaves the old one in place', async () => {
  await savePlanLocal('mia', { days: [] }, 'p1');
  const endless: { days: []; self?: unknown } = { days: [] };
  endless.self = endless;
  // `JSON.stringify` throws on the cycle after the UPDATE has already ended 'p1'; only the
  // rollback brings it back.
  await expect(savePlanLocal('mia', endless, 'p2')).rejects.toThrow();
  expect(await getLatestPlan('mia')).toMatchObject({ id: 'p1' });
});

test('damaged plans are passed over', async () => {
  const old = { child_id: 'mia', created_at: '2024-01-01 10:00:00' };
  // With equal times the later rows would come first. 'null' is valid JSON, so it takes the type
  // check to pass over it.
  await insert(
    'plans',
    { ...old, id: 'good', content: '{"days":[]}' },
    { ...old, id: 'bad', content: '{"days":' },
    { ...old, id: 'empty', content: 'null' },
  );
  expect(await getLatestPlan('mia')).toMatchObject({ id: 'good' });
  expect(await listPlanHistory('mia')).toMatchObject([{ id: 'good' }]);
});

test('picks are each child’s own and wait for books that are away', async () => {
  await insertBooks(
    { id: 'bear', shelved: true },
    { id: 'moon', shelved: true },
    { id: 'away' },
    { id: 'set', kind: 'set' },
    { id: 'one', kind: 'volume', parent_id: 'set', shelved: true },
  );
  // Picks of Mia's brother.
  for (const id of ['moon', 'one']) await addPlanPick(id, 'leo');
  await addPlanPick('moon', 'mia');
  await addPlanPick('bear', 'mia');
  // Inserted directly, because `addPlanPick` would revive the existing row. The list must still
  // show 'moon' once, in its first place.
  await insert('plan_picks', { id: 'twice', child_id: 'mia', book_id: 'moon' });
  await addPlanPick('away', 'mia');
  await addPlanPick('set', 'mia');
  expect((await listPlanPicks('mia')).map((pick) => pick.book_id)).toEqual(['moon', 'bear', 'set']);
  expect([await isPlanPicked('away', 'mia'), await isPlanPicked('moon', null)]).toEqual([
    true,
    false,
  ]);

  // Mia picked only the set of 'one'; the pick of 'one' itself is Leo's.
  expect(await picksReadWith('one', 'mia')).toEqual(['set']);

  await removePlanPick('moon', 'mia');
  expect(await isPlanPicked('moon', 'mia')).toBe(false);
  expect((await listPlanPicks('leo')).map((pick) => pick.book_id)).toEqual(['moon', 'one']);
  await addPlanPick('moon', 'mia');
  // Two rows of Leo and five of Mia: picking 'moon' again revived a deleted row.
  expect(await rowsOf('plan_picks')).toHaveLength(7);
});
