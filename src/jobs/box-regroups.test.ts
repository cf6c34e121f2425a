/*
 * Checks through the real store that the waiting boxes expire, stay unique by book, and come
 * newest first.
 */
import { kvSet } from '@/store/kv';

import {
  addBoxRegroup,
  type BoxRegroup,
  removeBoxRegroup,
  subscribeBoxRegroups,
} from './box-regroups';

const DAY_MS = 86_400_000;

test('boxes wait for a week, each book once and the latest first', async () => {
  // The 8-day-old box is past the seven-day limit and is dropped on reading, as is the entry
  // without a `bookId`.
  const stored = [2, 8].map((days) => ({ bookId: `${days}`, at: Date.now() - days * DAY_MS }));
  await kvSet('box_regroup', JSON.stringify([{ at: Date.now() }, ...stored]));
  let boxes: readonly BoxRegroup[] = [];
  subscribeBoxRegroups((all) => (boxes = all));
  await addBoxRegroup({ bookId: 'a', title: 'A', coverUrl: null });
  await addBoxRegroup({ bookId: '2', title: 'Two', coverUrl: null });
  expect(boxes.map(({ bookId }) => bookId)).toEqual(['2', 'a']);

  const before = boxes;
  await removeBoxRegroup('gone');
  // `toBe` asks for the same array: removing an unknown book gives subscribers no new list.
  expect(boxes).toBe(before);
  await removeBoxRegroup('2');
  expect(boxes.map(({ bookId }) => bookId)).toEqual(['a']);
});
