/*
 * Runs the badge checks against the local database and compares what reaches a poster with what
 * reaches the inbox. A subscribed listener collects the badge ids of each celebration in
 * `posters`, while `told` reads the inbox. The user's own readings go through `checkMilestones`;
 * those of others go through `tellRemoteLogs` and a running watch. Subscribing has to come before
 * a check, since without a listener the user's own badges are held back.
 */
import { setToken } from '@/api/token';
import { localDate } from '@/lib/day';
import * as analytics from '@/store/analytics-logs';
import { getDb, resetLocalData } from '@/store/db';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { addReadingLog } from '@/store/reading-logs';
import { setCurrentUiLang } from '@/strings';
import { tellRenamedBooks } from '@/sync';
import { tellRemoteLogs } from '@/sync/listeners';
import { remapLocalBooks } from '@/sync/remap-books';

import { insert, insertBooks } from '../../tests/support/rows';
import { told } from '../../tests/support/told';
import { markMilestonesSeen } from './seen-badges';
import { checkMilestones, startMilestoneWatch, subscribeBadgeCelebration } from './settling';

let posters: string[][] = [];
let leave = () => {};

beforeEach(async () => {
  await resetLocalData();
  await kvDel('milestones_seen_mia');
  // A check ends early without a token or a `last_synced_at`, so both are set. The user id decides
  // that readings by 'mum' count as own.
  await setToken('secret');
  await kvSet('user_id', 'mum');
  await kvSet('last_synced_at', '2025-01-01T00:00:00Z');
  setCurrentUiLang('en');
  await insert('children', { id: 'mia', name: 'Mia' });
  await insertBooks({ id: 'moon', title: '月亮猫' });
  await told();
  posters = [];
  leave = subscribeBadgeCelebration(({ badges }) => void posters.push(badges.map(({ id }) => id)));
});
// Leaving as the last listener also clears the badges on their way, which live in module state and
// would otherwise reach the next test.
afterEach(() => leave());

/**
 * Seconds start at 10 to keep two digits, so text order is time order: nine readings run from
 * 19:00:10 to 19:00:18.
 */
const readLongAgo = (count: number) =>
  insert(
    'reading_logs',
    ...Array.from({ length: count }, (_, at) => ({
      id: `old${at}`,
      book_id: 'moon',
      child_id: 'mia',
      user_id: 'mum',
      read_at: `2024-05-01 19:00:${10 + at}`,
    })),
  );

test('years of readings are no news, a badge of today is, once', async () => {
  await readLongAgo(9);
  await checkMilestones('mia');
  expect(posters).toEqual([]);
  await addReadingLog('moon', 'mia');
  // Neither check awaits between looking up the settled ids and adding its own, so whichever comes
  // second finds the badges taken.
  await Promise.all([checkMilestones('mia'), checkMilestones('mia')]);
  expect(posters).toEqual([['count-10', 'reread-10:moon']]);
  // No poster has shown the badge yet, but it is on its way to one, so no second poster comes.
  expect(await kvGet('milestones_seen_mia')).not.toContain('count-10');
  await checkMilestones('mia');
  expect(posters).toHaveLength(1);
});

test('a badge whose book gets another id before its poster is there is shown once', async () => {
  await readLongAgo(9);
  await addReadingLog('moon', 'mia');
  await checkMilestones('mia');
  await insertBooks({ id: 'sun', title: '月亮猫' });
  const remaps = [{ from: 'moon', to: 'sun' }];
  await (await getDb()).withTransaction((tx) => remapLocalBooks(tx, remaps));
  tellRenamedBooks(remaps);
  await checkMilestones('mia');
  // The poster still holds the id with 'moon', although the book is 'sun' by now.
  await markMilestonesSeen('mia', posters[0]!);
  // Without listeners, the app forgets which badges are on their way, as it does when it starts
  // again.
  leave();
  leave = subscribeBadgeCelebration(({ badges }) => void posters.push(badges.map(({ id }) => id)));
  await checkMilestones('mia');
  expect(posters).toEqual([['count-10', 'reread-10:moon']]);
});

test('what others have read is told in the inbox, once the library is there', async () => {
  const stop = startMilestoneWatch();
  const news = async () => {
    // Both calls come before the watch starts its pass, so they are settled together. The pass
    // cannot be awaited from here, hence the pause.
    tellRemoteLogs([{ id: 'dads', child_id: 'mia' }]);
    tellRemoteLogs([{ id: 'mine', child_id: 'mia' }]);
    await new Promise((resolve) => setTimeout(resolve, 50));
    return told();
  };
  const log = { book_id: 'moon', child_id: 'mia', read_at: `${localDate()} 00:00:00` };
  await insert('reading_logs', { ...log, id: 'dads', user_id: 'dad', mode: 'solo' });
  // With no finished sync the check stops before it marks anything as seen, so the same badges can
  // still be told below.
  await kvDel('last_synced_at');
  expect(await news()).toEqual([]);

  await kvSet('last_synced_at', 'now');
  expect(await news()).toEqual([
    ['2 new badges', 'Mia: Page one, All by myself', '/milestones?badge=solo&child=mia'],
  ]);
  expect(await news()).toEqual([]);
  expect(posters).toEqual([]);
  stop();
});

test('all that a sync brings is looked at once', async () => {
  const stop = startMilestoneWatch();
  await readLongAgo(3);
  const read = jest.spyOn(analytics, 'listLogsForAnalytics');
  // Five calls for one child fill one entry of the watch's map, which leads to a single read of
  // the logs.
  for (let page = 0; page < 5; page += 1) {
    tellRemoteLogs([{ id: `old${page}`, child_id: 'mia' }]);
  }
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(read).toHaveBeenCalledTimes(1);
  stop();
});
