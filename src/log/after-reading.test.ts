/*
 * Checks which celebrations and questions follow a logged reading, for each kind of `Following`.
 * Every case stores a child, a book, a goal and one reading, listens to the three channels, calls
 * afterReading and compares what was heard.
 */
import { waitFor } from '@testing-library/react-native';

import { setToken } from '@/api/token';
import { subscribeCelebration } from '@/milestones/celebration';
import { subscribeBadgeCelebration } from '@/milestones/settling';
import { resetLocalData } from '@/store/db';
import { DEFAULT_GOALS, saveGoalsForChild } from '@/store/goals';
import { kvSet } from '@/store/kv';
import { addReadingLog } from '@/store/reading-logs';

import { insert, insertBooks } from '../../tests/support/rows';
import { afterReading, type Following } from './after-reading';
import { subscribeReaction } from './reaction/ask';

test.each<[string, Following, string[]]>([
  ['logged', {}, ['week', 'badges']],
  ['of a book with its own poster', { hasPoster: true }, ['badges']],
  ['whose badges the next page shows', { withBadges: false }, ['week']],
  [
    'that the child is asked about',
    { asksAbout: { logId: 'log', bookId: 'moon', minutes: 10 } },
    ['question', 'week', 'badges'],
  ],
])('a reading %s', async (_, following, follows) => {
  await resetLocalData();
  await setToken('secret');
  await kvSet('last_synced_at', 'now');
  await insert('children', { id: 'mia', name: 'Mia' });
  await insertBooks({ id: 'moon', shelved: true });
  // With a goal of one reading a week, the single reading below is enough for 'week'.
  await saveGoalsForChild('mia', { ...DEFAULT_GOALS, times_per_week: 1 });
  await addReadingLog('moon', 'mia', 10);
  const seen: string[] = [];
  // Listening has to begin before afterReading, which returns nothing to wait for: what follows
  // runs in the background.
  const leave = [
    subscribeCelebration(({ kind }) => void seen.push(kind)),
    subscribeBadgeCelebration(() => void seen.push('badges')),
    subscribeReaction(() => void seen.push('question')),
  ];
  afterReading('mia', following);
  await waitFor(() => expect(seen.length).toBeGreaterThanOrEqual(follows.length));
  // Anything that must not follow would come within this time.
  await new Promise((resolve) => setTimeout(resolve, 50));
  leave.forEach((stop) => stop());
  await setToken(null);
  // Both lists are sorted because the question, the week and the badges may arrive in any order.
  expect(seen.sort()).toEqual(follows.sort());
});
