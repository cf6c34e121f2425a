/*
 * Tests how volumes are searched, named and ordered by their last reading, on a made-up set of 30.
 */
import { type Book } from '@/store/books';
import { strings } from '@/strings';

import { findVolumes, lastRead, recentlyRead, volumeName } from './volume-names';

/**
 * Numbers run from 1 to 30 and the titles repeat a, b, c, so each title belongs to ten volumes.
 * Volume 5 is “Tale b”.
 */
const volumes = Array.from(
  { length: 30 },
  (_, at) =>
    ({
      id: `v${at + 1}`,
      title: `Tale ${'abc'[at % 3]}`,
      kind: 'volume',
      volume_no: at + 1,
    }) as Book,
);
const en = strings('en').scan;
const found = (query: string) => findVolumes(volumes, query, en).map(({ volume_no: no }) => no);

test('volumes are found by number, however it is written, and by title', () => {
  expect(found('3')).toEqual([3, 13, 23, 30]);
  // With the word in front, the digit must follow it directly: 30 still matches, 13 and 23 no
  // longer do.
  expect(found('VOL. 3')).toEqual([3, 30]);
  expect(found('vol.12')).toEqual([12]);
  expect(found('   ')).toHaveLength(30);
  expect(found('tale b')).toHaveLength(10);
  expect(found('dragon')).toEqual([]);
});

test('a volume without a title of its own goes by its number', () => {
  const pending = { ...volumes[4]!, meta_source: 'volume_pending' } as Book;
  expect(volumeName(pending, strings('zh').scan)).toBe('第 5 册');
  expect(volumeName({ ...pending, volume_no: null }, en)).toBe('Tale b');
});

test('what was read last stands first', () => {
  // The month follows the place in the array: volume 3 in January, 20 in April. Volume 3 is the
  // oldest and falls out of the three.
  const reads = new Map(
    [3, 9, 1, 20].map((no, at) => [`v${no}`, { count: 1, last: `2026-0${at + 1}-01 10:00:00` }]),
  );
  expect(lastRead(reads)).toBe('v20');
  expect(lastRead(new Map())).toBeNull();
  expect(recentlyRead(volumes, reads).map(({ id }) => id)).toEqual(['v20', 'v1', 'v9']);
});
