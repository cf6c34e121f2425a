/*
 * Checks how `openingOf` picks the mode from the address, the remembered mode and the user's
 * rights, and how it reads the day for readings.
 */
import { resetLocalData } from '@/store/db';
import { kvSet } from '@/store/kv';

import { setClock } from '../../../tests/support/clock';
import { openingOf } from './params';

beforeEach(resetLocalData);
afterEach(() => jest.useRealTimers());

test('the page opens as it was left just now, but only where the user may scan', async () => {
  const modeAt = async (time: string, mode?: string) => {
    setClock(`2026-03-02T${time}`);
    return (await openingOf({ mode })).mode;
  };
  expect(await modeAt('10:00', 'inventory')).toBe('inventory');
  // Exactly 30 minutes still count, and this opening renews the time, so 11:01 is 31 minutes after
  // 10:30.
  expect(await modeAt('10:30')).toBe('inventory');
  expect(await modeAt('11:01')).toBe('read');

  await kvSet('my_child_id', 'mia');
  expect(await modeAt('11:02', 'checkin')).toBe('read');
  await kvSet('my_perms', '{"inventory":false}');
  expect(await modeAt('11:03', 'inventory')).toBe('read');
});

// `Date` counts months from 0, so 1 is February; null means today.
test.each([
  ['2026-02-28', new Date(2026, 1, 28)],
  ['2026-02-30', null],
  ['yesterday', null],
])('readings are logged for %s', async (date, day) => {
  expect((await openingOf({ mode: 'checkin', date })).backfill).toEqual(day);
});
