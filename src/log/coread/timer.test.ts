/*
 * Checks how the timer is stored, found and cleared through the key-value store, and how minutes
 * and elapsed time are worked out from its start. The clock is set to 20:00 before each test, so a
 * start is given as a distance from `NOW`.
 */
import { kvGet, kvSet } from '@/store/kv';
import { tellRenamedBooks } from '@/sync/former-ids';

import { setClock } from '../../../tests/support/clock';
import { clearTimer, elapsedText, keepTimer, minutesSince, readTimer } from './timer';

const MINUTE = 60_000;
const NOW = new Date('2026-03-02T20:00:00').getTime();
beforeEach(() => setClock('2026-03-02T20:00:00'));

test('a reading goes on for three hours, and for its own book', async () => {
  for (const [ago, found] of [
    [179 * MINUTE, true],
    [180 * MINUTE, false],
    [-MINUTE, false],
  ] as const) {
    keepTimer({ bookId: 'b', startedAt: NOW - ago });
    expect((await readTimer('b')) !== null).toBe(found);
  }
  keepTimer({ bookId: 'b', startedAt: NOW });
  expect(await readTimer('other')).toBeNull();
  await clearTimer('other');
  expect(await readTimer('b')).toEqual({ bookId: 'b', startedAt: NOW });
  await clearTimer('b');
  expect(await kvGet('coread_timer')).toBeNull();
  await kvSet('coread_timer', 'damaged');
  expect(await readTimer('b')).toBeNull();
});

test('a book that gets another id is still being read', async () => {
  keepTimer({ bookId: 'here', startedAt: NOW });
  // The stored timer still says `here`. Both ids are translated to the present one before they are
  // compared, so either finds it.
  tellRenamedBooks([{ from: 'here', to: 'everywhere' }]);
  expect(await readTimer('everywhere')).toMatchObject({ startedAt: NOW });
  await clearTimer('everywhere');
  expect(await readTimer('here')).toBeNull();
});

// 89 seconds are 1.48 minutes and round down to 1, 90 are 1.5 and round up to 2. Fourteen hours
// are cut to three, and a start in the future to zero.
test.each([
  [0, 1, '00:00'],
  [29, 1, '00:29'],
  [89, 1, '01:29'],
  [90, 2, '01:30'],
  [6000, 100, '100:00'],
  [14 * 3600, 180, '180:00'],
  [-3600, 1, '00:00'],
])('%d seconds count as %d minutes', (seconds, minutes, text) => {
  const startedAt = NOW - 1000 * seconds;
  expect([minutesSince(startedAt), elapsedText(startedAt)]).toEqual([minutes, text]);
  expect(minutesSince(null)).toBe(1);
});
