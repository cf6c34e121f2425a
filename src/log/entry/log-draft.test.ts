/*
 * Checks how an entry becomes a draft, and how the draft's day names the action button. Each case
 * starts from a new entry for today and overrides a few fields.
 */
import { localDateTime } from '@/lib/day';
import { strings } from '@/strings';

import { setClock } from '../../../tests/support/clock';
import { draftOf, EMPTY_DRAFT, logActionLabel, type LogEntry, newEntry } from './log-draft';

// The dates expected below depend on this clock: yesterday is March 6, and the latest earlier day
// is March 5.
beforeEach(() => setClock('2026-03-07T00:10:00'));

const draft = (change: Partial<LogEntry>, minutes: number | null = null) =>
  draftOf({ ...newEntry('today', minutes), ...change });

test('minutes come from a preset or from the field, pages within bounds', () => {
  expect(draft({})).toEqual(EMPTY_DRAFT);
  // 15 is a preset, while 25 isn't and goes through the text field; both must come out the same
  // way.
  expect([draft({}, 15).minutes, draft({}, 25).minutes]).toEqual([15, 25]);
  // The preset of 15 must not step in for an unusable "0".
  expect(draft({ custom: true, customText: '0' }, 15).minutes).toBeNull();
  expect(draft({ custom: false, customText: '45', preset: 10 }).minutes).toBe(10);
  expect(['0', '0012', '9999', 'x'].map((pageText) => draft({ pageText }).page_no)).toEqual([
    null,
    12,
    9999,
    null,
  ]);
});

test.each<[Partial<LogEntry>, string | null, string]>([
  [{ day: 'today' }, null, 'OK'],
  [{ day: 'yesterday' }, '2026-03-06 20:30:00', 'Log for yesterday'],
  [{ day: 'yesterday', time: { h: 7, m: 5 } }, '2026-03-06 07:05:00', 'Log for yesterday'],
  [{ day: 'earlier' }, '2026-03-05 20:30:00', 'Log for Mar 5'],
])('%j is logged for %s', (change, at, label) => {
  const made = draft(change);
  expect(made.at && localDateTime(made.at)).toBe(at);
  expect(logActionLabel(made, strings('en'))).toBe(label);
});
