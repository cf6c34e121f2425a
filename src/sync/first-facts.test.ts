/*
 * Checks what the app may claim while a new phone's first sync is still open: whether it counts as
 * pending, how many books the shelf may state, and whether a child is asked for. The pure rules
 * `isSyncPending` and `knownShelfCount` are run over tables of facts, while `sync` and the hooks
 * work on the local database, partly with a test service. Hook tests go through `settle`, so that
 * effects and reads have finished before a result is looked at.
 */
import { act, renderHook } from '@testing-library/react-native';

import { tellLocalScopeWiped } from '@/lib/scope';
import { listBookLists } from '@/store/book-lists';
import * as shelf from '@/store/shelf';

import { SAMPLE_PHONE } from '../../service/sample/cast';
import { insertBooks } from '../../tests/support/rows';
import { signIn } from '../../tests/support/sign-in';
import { serviceForTest, strangersAnswer } from '../../tests/support/service';
import { isSyncPending, useNoChild, waitForFirstSync } from './first-sync';
import { sync } from './index';
import { knownShelfCount, refreshShelfCount, useShelfCount } from './shelf-count';

const running = { running: true, lastSyncedAt: null, error: null };
const failed = { running: false, lastSyncedAt: null, error: 'offline' };

// A row overrides the defaults, a user who is no guest on a phone that has never synced. The ended
// sync keeps `running: true`, which shows that `lastSyncedAt` alone settles it.
test.each([
  ['nothing is known of it yet', { state: null }, true],
  ['it runs', { state: running }, true],
  ['it has failed', { state: failed }, false],
  ['it has ended', { state: { ...running, lastSyncedAt: '2026-01-01' } }, false],
  ['this phone has synced on another day', { state: running, syncedBefore: true }, false],
  ['a guest only looks around', { state: running, isGuest: true }, false],
])('the first sync is waited for: %s', (_, facts, pending) =>
  expect(isSyncPending({ isGuest: false, syncedBefore: false, ...facts })).toBe(pending),
);

test('what is loaded once on a new phone is loaded after the first sync', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const pass = sync();
  // `pass` is not awaited before this, since the lists must be there as soon as this wait is over.
  await waitForFirstSync();
  expect(await listBookLists()).not.toEqual([]);
  await pass;
  await service.close();
});

const overview = { children: 1, shelf: 40, logs: 9 };

// The last argument, 5, is how many are enough. With 7 here the count stands although the sync is
// pending; with 2, the service's 40 is taken, or the count stays unknown.
test.each([
  ['enough are here', 7, true, null, { count: 7, unknown: false }],
  ['the service has counted more', 2, true, overview, { count: 40, unknown: false }],
  ['more may come', 2, true, null, { count: 2, unknown: true }],
  ['all are here', 0, false, null, { count: 0, unknown: false }],
])('books on the shelf during the first sync: %s', (_, count, syncPending, overview, known) =>
  expect(knownShelfCount(count, { syncPending, overview }, 5)).toEqual(known),
);

const settle = (change = async () => {}) =>
  act(async () => {
    await change();
    await new Promise((resolve) => setTimeout(resolve, 20));
  });

test.each([
  ['a family that may have one', SAMPLE_PHONE, false],
  ['a new family', '13800000009', true],
])('after a first sync that failed, a child is asked for: %s', async (_, phone, noChild) => {
  const service = await serviceForTest({ sample: true });
  await signIn(service, phone);
  // Set after the sign-in, which still needs real answers. With an error and no finished sync,
  // `noChild` can only become true through the service's count of 0 children.
  service.between = async () => strangersAnswer(500);
  await sync();
  const { result, unmount } = renderHook(useNoChild);
  await settle();
  expect(result.current.noChild).toBe(noChild);
  unmount();
  await service.close();
});

const shelve = (...ids: string[]) =>
  settle(() => insertBooks(...ids.map((id) => ({ id, shelved: true }))));

test('a small shelf is counted with every book, a larger one when asked', async () => {
  const { result } = renderHook(useShelfCount);
  await settle();
  expect(result.current).toBe(0);
  await shelve('a', 'b', 'c', 'd');
  expect(result.current).toBe(4);
  await shelve('e');
  expect(result.current).toBe(5);
  // Once 5 are counted, another book no longer starts a new count by itself, so the sixth shows
  // only after `refreshShelfCount`.
  await shelve('f');
  expect(result.current).toBe(5);

  const counting = jest.spyOn(shelf, 'countShelfBooks');
  for (let asked = 0; asked < 10; asked++) refreshShelfCount();
  await settle();
  expect(result.current).toBe(6);
  expect(counting.mock.calls.length).toBeLessThanOrEqual(2);

  // This only tells the listeners. The rows stay, so the count is unknown for a moment and then 6
  // again.
  act(tellLocalScopeWiped);
  expect(result.current).toBeNull();
  await settle();
  expect(result.current).toBe(6);
});
