/*
 * Checks when a long volume, read over many evenings, counts as read once more, and when a set is
 * complete. `read` writes one log per evening into a freshly reset database, and `badges` asks
 * `loadMilestones` again after each step.
 */
import { resetLocalData } from '@/store/db';

import { insert, insertBooks } from '../../tests/support/rows';
import { loadMilestones } from './milestones';

let evenings = 0;

// The volumes go in as 3, 1, 2, so the order of insertion can't stand in for `volume_no`.
beforeEach(async () => {
  evenings = 0;
  await resetLocalData();
  await insert('children', { id: 'mia', name: 'Mia' });
  const volume = { kind: 'volume', parent_id: 'saga', pages: 144 };
  await insertBooks(
    { id: 'saga', kind: 'set' },
    { id: 'c', ...volume, volume_no: 3 },
    { id: 'a', ...volume, volume_no: 1 },
    { id: 'b', ...volume, volume_no: 2 },
  );
});

/** Reads on, each evening up to one of these pages; null notes none. */
const read = (book_id: string, ...pages: (number | null)[]) =>
  insert(
    'reading_logs',
    ...pages.map((page_no) => {
      // The count runs on across calls, so later readings get later days and unique ids.
      evenings += 1;
      const day = `2026-03-${String(evenings).padStart(2, '0')}`;
      return { id: day, book_id, child_id: 'mia', read_at: `${day} 19:00:00`, page_no };
    }),
  );

async function badges() {
  const { earned } = await loadMilestones('mia');
  return earned.filter(({ key }) => key === 'reread' || key === 'set').map(({ id }) => id);
}

// Page 134 is exactly ten short of 144 and still earns the badge; a single evening at 133 loses
// it.
test.each<[string, (number | null)[], string[]]>([
  ['first reading of a novel', [20, 40, 60, 80, 101], []],
  ['end of the story, ten pages before the last one', [134, 134, 134, 134, 134], ['reread-5:a']],
  ['end, which is noted by nobody', [null, null, null, null, null], ['reread-5:a']],
  ['end, six pages at a time', [126, 132, 138, 144, 6, 132, 138, 144], []],
  ['middle, where a page is noted now and then', [20, null, null, 70, null, null, null, null], []],
  ['end, but for one evening', [null, null, 133, null, null], []],
])('evenings up to the %s', async (_, pages, earned) => {
  await read('a', ...pages);
  expect(await badges()).toEqual(earned);
});

// `a` stops at page 120, but going on to `b` completes it. `c` counts from page 140, within ten of
// its 144.
test('a set is read once its last volume is, and who reads on has read the volume before', async () => {
  await read('a', 50, 120);
  await read('b', 60, 144);
  await read('c', 10);
  expect(await badges()).toEqual([]);
  await read('c', 140);
  expect(await badges()).toEqual(['set:saga']);
  // Looked into once more, the first volume is still one that was read.
  await read('a', 5);
  expect(await badges()).toEqual(['set:saga']);
});
