/*
 * Checks the wording at the limits between units, and what becomes of a time that can't be parsed.
 */
import { strings } from '@/strings';

import { timeAgo } from './relative-time';

// Counts below zero are raised to 0, and 90 seconds make one whole minute, which is still under
// the limit of two.
test.each([
  [-5, 'just now'],
  [90, 'just now'],
  [120, '2 min ago'],
  [3599, '59 min ago'],
  [3600, '1 h ago'],
  [86_400, '1 d ago'],
])('a device seen %i seconds ago', (seconds, said) =>
  expect(timeAgo('2026-01-01 10:00:00', seconds, strings('en'))).toBe(said),
);

test('an unreadable time is told as it stands', () =>
  expect(timeAgo('some day in the past', null, strings('en'))).toBe('some day in the '));
