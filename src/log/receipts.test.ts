/*
 * Checks how the time of a reading and the one-line receipt are worded, against a fixed clock.
 */
import { strings } from '@/strings';

import { setClock } from '../../tests/support/clock';
import { formatLogTime, logReceiptDetail } from './receipts';

const [en, zh] = [strings('en'), strings('zh')];
// The expected texts count from this evening: March 5 is yesterday, and only another year is
// written out.
beforeEach(() => setClock('2026-03-06T21:00:00'));

// Text that isn't a date is cut to its first 16 characters.
test.each([
  ['2026-03-06 07:05:00', 'Today 07:05'],
  ['2026-03-05 20:30:00', 'Yesterday 20:30'],
  ['2026-02-05 20:30:00', 'Feb 5, 20:30'],
  ['2025-03-06 20:30:00', 'Mar 6 2025, 20:30'],
  ['last summer, in the tent', 'last summer, in '],
])('%s is told as %s', (readAt, told) => expect(formatLogTime(readAt, en)).toBe(told));

test('a receipt leaves out what is not known', () => {
  const log = { title: 'Moon Walk', read_at: '2026-03-05 20:30:00', duration_min: 15 };
  expect(logReceiptDetail(en, { ...log, mode: null, child_name: 'Mia' })).toBe(
    '“Moon Walk” · Yesterday 20:30 · 15 min · to Mia',
  );
  // A duration of 0 counts as unknown, and without a child's name the mode isn't mentioned either.
  expect(logReceiptDetail(zh, { ...log, duration_min: 0, mode: 'solo', child_name: null })).toBe(
    '《Moon Walk》 · 昨天 20:30',
  );
});
