/*
 * Seeds marks in `kv`, renames their books in one transaction and reads back the old keys and the
 * new one.
 */
import { getDb, resetLocalData } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';

import { remapMarks } from './remap-marks';

test('of two books that become one, the later mark holds, and a file keeps its name', async () => {
  await resetLocalData();
  const marks = {
    reaction_skipped_a_mia: '1700000000002',
    reaction_skipped_b_mia: '1700000000001',
    wish_not_same_a_c: '1',
    'cover_edit:a': '{"coverUrl":"a"}',
  };
  for (const [key, value] of Object.entries(marks)) await kvSet(key, value);
  const remaps = [
    { from: 'a', to: 'b' },
    { from: 'c', to: 'd' },
  ];
  await (await getDb()).withTransaction((tx) => remapMarks(tx, remaps));
  // The expected values follow this order. Both skip marks end up under `reaction_skipped_b_mia`,
  // where the larger text, ending in 2, replaces the one ending in 1.
  const keys = [...Object.keys(marks), 'wish_not_same_b_d'];
  expect(await Promise.all(keys.map((key) => kvGet(key)))).toEqual([
    null,
    '1700000000002',
    null,
    '{"coverUrl":"a"}',
    '1',
  ]);
});
