/*
 * Loads the whole plan from rows in the local store and checks what is derived on the way: goals
 * turned into followed lists, sets that count as planned, and whether content is known.
 */
import { SCHOOL_GOAL_LEGACY_LIST } from '@/constants/goals';
import { setCachedPerms } from '@/api/access';
import { resetLocalData } from '@/store/db';
import { savePlanLocal } from '@/store/plans';
import { waitForSyncIdle } from '@/sync';

import { insert, insertBooks, rowsOf } from '../../../tests/support/rows';
import { loadPlan } from './load-plan';

// The order matters: a load can start a sync that it doesn't wait for, and that sync must end
// before the data is cleared.
afterEach(async () => {
  await waitForSyncIdle();
  await resetLocalData();
});

const perms = (plan: boolean) => setCachedPerms({ log: true, inventory: true, plan, invite: true });

test('old goals move into followed lists once, and only by who may plan', async () => {
  await insert('children', { id: 'mia', name: 'Mia' });
  await insert('book_lists', { id: 'moe', title: 'Year one', kind: 'official' });
  const focuses = ['科学探索兴趣', SCHOOL_GOAL_LEGACY_LIST];
  await insert('goals', { id: 'g', child_id: 'mia', focuses, list_id: 'moe' });

  await perms(false);
  expect(await loadPlan()).toMatchObject({ followed: [], merged: false });
  // The service would undo a change by a member who may not plan, so the phone must not make it.
  expect(await rowsOf('goals', 'dirty = 1')).toEqual([]);

  await perms(true);
  const moved = { followed: ['moe'], merged: true, goals: { focuses: ['科学探索兴趣'] } };
  expect(await loadPlan()).toMatchObject(moved);
  // A follow of another child must not show up among Mia's lists.
  await insert('list_follows', { id: 'f', child_id: 'leo', list_id: 'moe' });
  const before = await rowsOf('goals');
  // The old focus is gone by now, so this load changes no goals; `merged` stays true because it is
  // read from its own stored key.
  expect(await loadPlan()).toMatchObject(moved);
  expect(await rowsOf('goals')).toEqual(before);
});

test('a set is planned once the week has all its volumes that are at home', async () => {
  const volume = { kind: 'volume', parent_id: 'set' };
  await insert('children', { id: 'mia', name: 'Mia' });
  await insertBooks(
    { id: 'set', kind: 'set', shelved: true },
    { id: 'one', ...volume, shelved: true },
    { id: 'two', ...volume, shelved: true },
    { id: 'lost', ...volume },
  );
  const plannedBy = async (...ids: string[]) => {
    await savePlanLocal('mia', { days: [{ books: ids.map((book_id) => ({ book_id })) }] });
    return [...(await loadPlan()).planned];
  };
  // Two volumes are at home, so one of them isn't enough. `lost` isn't shelved and therefore
  // doesn't hold the set back below.
  expect(await plannedBy('one')).toEqual(['one']);
  expect(await plannedBy('one', 'two')).toEqual(['one', 'two', 'set']);
});

test('content can be skipped once it is known of a book at home', async () => {
  const isKnown = async () => (await loadPlan()).contentKnown;
  // Neither book counts: `wished` has notes but isn't at home, and `new` is at home without any.
  await insertBooks({ id: 'wished', insight: { content_notes: [] } }, { id: 'new', shelved: true });
  expect(await isKnown()).toBe(false);
  // An empty list of notes is enough, as it means known content.
  await insertBooks({ id: 'told', insight: { content_notes: [] }, shelved: true });
  expect(await isKnown()).toBe(true);
});
