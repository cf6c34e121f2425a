/*
 * Checks the borders between the day groups at the minute before and after midnight.
 */
import { type InboxEntry } from '@/capsule';

import { groupByDay } from './days';

test('messages lie under the day on which they came', () => {
  // Months count from 0, so this is 30 March at 0:30. The entry of 23:59 is only 31 minutes old
  // and still belongs to yesterday.
  const now = new Date(2026, 2, 30, 0, 30);
  const at = (...moment: [number, number, number, number, number]) =>
    ({ id: moment.join('.'), at: new Date(...moment).getTime() }) as InboxEntry;
  const [now1, midnight, before, first, older] = [
    at(2026, 2, 30, 0, 29),
    at(2026, 2, 30, 0, 0),
    at(2026, 2, 29, 23, 59),
    at(2026, 2, 29, 0, 0),
    at(2026, 2, 28, 23, 59),
  ];
  expect(groupByDay([now1, midnight, before, first, older], now)).toEqual([
    { day: 'today', entries: [now1, midnight] },
    { day: 'yesterday', entries: [before, first] },
    { day: 'earlier', entries: [older] },
  ]);
  expect(groupByDay([older], now).map(({ day }) => day)).toEqual(['earlier']);
});
