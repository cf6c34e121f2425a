/*
 * Counts how often a followed screen reloads when a sync ends, with and without new local data.
 */
import { addReadingLog } from '@/store/reading-logs';
import { syncFresh } from '@/sync';

import { serviceForTest } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { syncedLoads } from './on-synced';

test('a screen loads again after a pass only when there is something new', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const loads = syncedLoads();
  const load = () => loads.load(async () => {});
  // The reload really loads, so it also records the data revision that the next pass is compared
  // with.
  const reload = jest.fn(load);
  const stop = loads.follow(reload);
  const passes = async () => {
    reload.mockClear();
    await syncFresh();
    return reload.mock.calls.length;
  };
  expect(await passes()).toBe(1);
  expect(await passes()).toBe(0);
  await addReadingLog('a-book', null, 10);
  expect(await passes()).toBe(1);
  expect(await passes()).toBe(0);
  await addReadingLog('a-book', null, 10);
  // The screen has loaded the new log itself, so the sync after it has nothing to add.
  await load();
  expect(await passes()).toBe(0);
  stop();
  await service.close();
});
