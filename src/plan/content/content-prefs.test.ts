/*
 * Checks how the settings for content are moved, combined and written, using rows in the local
 * table, and how a book's notes and these settings lead to a verdict.
 */
import { kvGet, kvSet } from '@/store/kv';
import { waitForSyncIdle } from '@/sync';

import { insert, rowsOf } from '../../../tests/support/rows';
import { blockedTags, getContentPrefs, setContentPref } from './content-prefs';
import { verdictFor } from './verdict';

// `setContentPref` starts a sync without waiting for it, so it has to end before the next test
// begins.
afterEach(waitForSyncIdle);

const blocked = async (childId?: string) => [...blockedTags(await getContentPrefs(childId))];

// Must stay the first test: the move runs once per loaded module, and any earlier read would use
// it up before the old value is there.
test('the setting of an older version moves over once', async () => {
  await kvSet('content_prefs', '{"values":"block","scary":"block","violence":"notify"}');
  expect(await blocked()).toEqual(['scary', 'values']);
  // Three old values give two rows, since only `block` is carried over; `notify` is the default
  // anyway.
  expect(await rowsOf('content_prefs')).toHaveLength(2);
  expect(await kvGet('content_prefs')).toBeNull();
  await setContentPref('values', 'notify');
  await setContentPref('scary', 'notify');
});

test('a child’s own word goes before the family’s, in both directions', async () => {
  await setContentPref('scary', 'block');
  await setContentPref('scary', 'notify', 'mia');
  await setContentPref('language', 'block', 'mia');
  expect([await blocked(), await blocked('mia'), await blocked('leo')]).toEqual([
    ['scary'],
    ['language'],
    ['scary'],
  ]);
});

test('of two phones’ words the newest counts, and the next change leaves one', async () => {
  await insert('content_prefs', { id: 'a', tag: 'violence', level: 'block', rev: 5 });
  await insert('content_prefs', { id: 'b', tag: 'violence', level: 'notify', rev: 3 });
  // Rows are applied by rising `rev`, so 5 overrides 3.
  expect(await blocked('leo')).toContain('violence');
  await setContentPref('violence', 'notify');
  expect(await rowsOf('content_prefs', `tag = 'violence' AND deleted = 0`)).toMatchObject([
    { id: 'a', level: 'notify', dirty: 1 },
  ]);
});

test.each([
  ['unknown', null, undefined],
  ['clear', [], { scary: 'block' }],
  ['notify', [{ tag: 'scary' }], undefined],
  ['block', [{ tag: 'values' }, { tag: 'scary' }], { scary: 'block' }],
] as const)('content notes: %s', (verdict, notes, prefs) =>
  expect(verdictFor(notes && [...notes], prefs)).toBe(verdict),
);
