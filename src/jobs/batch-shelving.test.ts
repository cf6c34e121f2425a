/*
 * Runs batch shelving against the test service and records what its two subscriptions report. The
 * listeners are registered once for all tests, while `ended` and `progress` are replaced before
 * each. A test stores the resolver of its own promise in `next` before it starts a batch, and so
 * can wait for the end.
 */
import { wipeLocalScope } from '@/api/scope';
import { isOnShelf } from '@/store/shelf';
import { waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf } from '../../service/catalogue/books';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import {
  type BatchShelved,
  onBatchShelveDone,
  startBatchShelve,
  subscribeBatchShelve,
} from './batch-shelving';

const ids = ENTRIES.slice(0, 10).map(({ key }) => idOf(key));
const isShelving = (path: string) => path.endsWith('/shelf');
let service: TestService;
let ended: BatchShelved[];
let progress: string[];
let next: () => void;
onBatchShelveDone((result) => {
  ended.push(result);
  next();
});
// The listener is called at once on subscribing, before `beforeEach` has created `progress`, hence
// the `?.`.
subscribeBatchShelve(({ done, total }) => progress?.push(`${done}/${total}`));

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  [ended, progress] = [[], []];
});
afterEach(async () => {
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

test('books are put on the shelf four at a time, and those that come later join them', async () => {
  const end = new Promise<void>((resolve) => (next = resolve));
  let most = 0;
  let open = 0;
  service.between = async ({ path }, answer) => {
    if (!isShelving(path)) return answer();
    most = Math.max(most, ++open);
    const reply = await answer();
    // Keeps the request open for another turn of the event loop, so that `most` can count those
    // that overlap.
    await new Promise(setImmediate);
    open -= 1;
    // The book is on the shelf, though the answer is lost.
    if (path.includes(ids[0]!)) throw new Error('connection reset');
    return reply;
  };
  // The repeated id counts once, which makes 8. The second call adds nothing, as its three books
  // are pending, and the third brings the total to 9 and replaces the page.
  startBatchShelve([...ids.slice(0, 8), ids[0]!], '/book/a');
  startBatchShelve(ids.slice(0, 3));
  startBatchShelve([ids[8]!], '/book/b');
  await end;
  expect(most).toBe(4);
  expect(ended).toEqual([{ ok: 9, failed: 0, from: '/book/b' }]);
  expect(progress.slice(-2)).toEqual(['9/9', '0/0']);
  expect(await isOnShelf(ids[0]!)).toBe(true);
});

test('a refused book is reported, and a batch of another family is not', async () => {
  service.between = async ({ path }, answer) => (isShelving(path) ? answerOf(403) : answer());
  const end = new Promise<void>((resolve) => (next = resolve));
  startBatchShelve(ids.slice(0, 2), '/book/a');
  await end;
  expect(ended).toEqual([{ ok: 0, failed: 2, from: '/book/a' }]);

  service.between = null;
  startBatchShelve(ids);
  // The change of family sets `batch` to null. Workers that are still waiting for an answer then
  // stop, and `run` returns without reporting an end.
  await signIn(service, '13800000002');
  await service.idle();
  await waitForSyncIdle();
  expect(ended).toHaveLength(1);
  expect(progress.at(-1)).toBe('0/0');
  expect(await isOnShelf(ids[0]!)).toBe(false);
});
