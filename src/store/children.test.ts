/*
 * Checks how children, their goals and the lists they follow are stored and read back. Rows that
 * are old, deleted or damaged are put in directly with `insert`, and `rowsOf` shows columns that
 * the readers leave out, such as `dirty` and `deleted`. Each test begins with a wipe, so ids like
 * 'mia' can be used again. Goals and follows take such an id without a row in `children`.
 */
import { deleteChild, listChildren, reorderChildren, upsertChild } from './children';
import { resetLocalData } from './db';
import { DEFAULT_GOALS, getGoalsForChild, saveGoalsForChild } from './goals';
import { kvSet } from './kv';
import {
  followList,
  listFollowedListIds,
  listFollowsByChild,
  migrateLegacyFollows,
  unfollowList,
} from './list-follows';
import { insert, rowsOf } from '../../tests/support/rows';

beforeEach(() => resetLocalData());

const names = async () => (await listChildren()).map((child) => child.name).join(' ');

test('the first child takes over what was read before there was any', async () => {
  await insert(
    'reading_logs',
    { id: 'a', book_id: 'bear', read_at: '2024-05-01 20:00:00' },
    { id: 'b', book_id: 'bear', read_at: '2024-05-01 20:00:00', deleted: 1 },
  );
  // Only 'a' goes to Mia, marked as unsent. The deleted 'b' stays without a child, as the update
  // asks for `deleted = 0`.
  const mia = await upsertChild({ name: 'Mia', birthday: null });
  expect(await rowsOf('reading_logs', 'child_id IS NOT NULL')).toMatchObject([
    { id: 'a', child_id: mia, dirty: 1 },
  ]);
  await insert('reading_logs', { id: 'c', book_id: 'bear', read_at: '2024-05-01 20:00:00' });
  const tom = await upsertChild({ name: 'Tom', birthday: null });
  expect(await rowsOf('reading_logs', `id = 'c'`)).toMatchObject([{ child_id: null }]);

  // With both children deleted, Ben counts as the first child again. He may take readings without
  // a child, such as 'c', but not 'a', which still names Mia.
  for (const id of [mia, tom]) await deleteChild(id);
  await upsertChild({ name: 'Ben', birthday: null });
  expect(await rowsOf('reading_logs', `id = 'a'`)).toMatchObject([{ child_id: mia }]);
});

test('children are read once, until one has changed or the family has', async () => {
  const mia = await upsertChild({ name: 'Mia', birthday: null });
  // `toBe` compares identity: two calls at the same time must get the very same array, not two
  // equal ones.
  const [once, again] = await Promise.all([listChildren(), listChildren()]);
  expect(again).toBe(once);
  await upsertChild({ id: mia, name: 'Mila' });
  expect(await names()).toBe('Mila');
  await resetLocalData();
  expect(await names()).toBe('');
});

test('children keep the order that the family gave them', async () => {
  // Neither row has a `sort_order`, so both come before numbered children and `created_at` decides
  // between them. The maximum of no numbers is null, which gives the new child 0.
  await insert(
    'children',
    { id: 'late', name: 'Late', created_at: '2024-02-01 10:00:00' },
    { id: 'early', name: 'Early', created_at: '2024-01-01 10:00:00', gender: 'girl' },
  );
  const made = await upsertChild({ name: 'New', birthday: null, gender: 'boy' });
  expect(await names()).toBe('Early Late New');
  expect((await listChildren())[2]).toMatchObject({ id: made, gender: 'boy', sort_order: 0 });
  // The position in the array becomes the `sort_order`: New 0, Late 1, Early 2.
  await reorderChildren([made, 'late', 'early']);
  expect(await names()).toBe('New Late Early');

  // `gender` is left out here and stays 'girl'. The null in the next call clears it, because an
  // existing child is patched with nulls too.
  await upsertChild({ id: 'early', name: 'Elly', birthday: '2020-01-01' });
  expect((await listChildren())[2]).toMatchObject({ name: 'Elly', gender: 'girl', sort_order: 2 });
  await upsertChild({ id: 'early', name: 'Elly', birthday: null, gender: null });
  expect((await listChildren())[2]).toMatchObject({ birthday: null, gender: null });
});

test('goals survive damaged values and come back after a deletion', async () => {
  // The JSON of `focuses` breaks off and `lang_mix` allows no language, yet the read neither
  // throws nor gives null.
  await insert('goals', {
    id: 'g',
    child_id: 'mia',
    focuses: '["broken',
    en_share: 150,
    lang_mix: '{"only":[]}',
    list_per_week: 15,
    list_id: '',
    plan_style: 'daily',
  });
  expect(await getGoalsForChild('mia')).toMatchObject(DEFAULT_GOALS);

  const goals = { ...DEFAULT_GOALS, focuses: ['睡前安抚'], lang_mix: { only: ['ja' as const] } };
  // Saving has to bring row 'h' back under its old id, marked as unsent. A child without any row,
  // like 'ann', gets null and not the defaults.
  await insert('goals', { id: 'h', child_id: 'tom', deleted: 1, times_per_week: 3 });
  await saveGoalsForChild('tom', goals);
  expect(await getGoalsForChild('tom')).toMatchObject({ ...goals, id: 'h', dirty: 1, deleted: 0 });
  expect(await getGoalsForChild('ann')).toBeNull();
});

describe('followed lists', () => {
  beforeEach(() =>
    insert(
      'book_lists',
      { id: 'own', title: 'Own' },
      { id: 'official', title: 'Official', kind: 'official' },
      { id: 'gone', title: 'Gone', deleted: 1 },
    ),
  );

  test('a list followed again goes to the end, and each counts once', async () => {
    await followList('mia', 'own');
    await followList('mia', 'official');
    await followList('mia', 'gone');
    await followList('leo', 'own');
    await unfollowList('mia', 'own');
    await followList('mia', 'own');
    // A second row for the same child and list. The readers must still name 'own' once.
    await insert('list_follows', { id: 'twice', child_id: 'mia', list_id: 'own', position: 9999 });
    expect(await listFollowedListIds('mia')).toEqual(['official', 'own']);
    expect(Object.fromEntries(await listFollowsByChild())).toEqual({
      mia: ['official', 'own'],
      leo: ['own'],
    });
    // Five calls of `followList` and the row put in by hand leave five rows, not six, so one call
    // added none.
    expect(await rowsOf('list_follows')).toHaveLength(5);
    expect(await rowsOf('list_stars')).toMatchObject([{ list_id: 'official', deleted: 0 }]);
  });

  test('a child does not star lists for the family', async () => {
    // With this key set, the same call that starred the official list in the test before leaves
    // `list_stars` empty.
    await kvSet('my_child_id', 'mia');
    await followList('mia', 'official');
    expect(await rowsOf('list_stars')).toEqual([]);
  });

  test('the one list of older goals becomes a follow unless the child has any', async () => {
    await insert(
      'goals',
      { id: 'g1', child_id: 'mia', list_id: 'own' },
      { id: 'g2', child_id: 'tom', list_id: 'own' },
    );
    // Tom's only follow is deleted but still counts, so the list in his goals doesn't become a
    // follow. It is cleared from his goals all the same, and a second migration changes nothing.
    await insert('list_follows', { id: 'f', child_id: 'tom', list_id: 'official', deleted: 1 });
    await migrateLegacyFollows();
    await migrateLegacyFollows();
    expect([...(await listFollowsByChild())]).toEqual([['mia', ['own']]]);
    expect(await rowsOf('goals', 'list_id IS NOT NULL')).toEqual([]);
  });
});
