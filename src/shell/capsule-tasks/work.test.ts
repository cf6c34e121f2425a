/*
 * Drives two feeds and reads what they leave in the capsule. For the analyses, the test plays the
 * queue itself and sends reports by hand; for the lookups, it goes through the scan and watch
 * modules.
 */
import { getTasks, notify } from '@/capsule';
import { type EnrichQueueState, subscribeJobs } from '@/jobs/enrich-queue';
import { watchIdentify } from '@/jobs/identify-watch';
import { endScan, noteScan } from '@/jobs/waiting-scans';
import { strings } from '@/strings';

import { feedAnalyses, feedLookups } from './work';

// With `subscribeJobs` mocked, the test can catch the feed's listener in `tell`.
jest.mock('@/jobs/enrich-queue', () => ({ subscribeJobs: jest.fn(), clearFailures: jest.fn() }));
// The task list stays real, so `getTasks` works; only `notify` is replaced, to record its calls.
jest.mock('@/capsule', () => ({ ...jest.requireActual('@/capsule'), notify: jest.fn() }));

test('each failed analysis is told once; one alone leads to its book', () => {
  let tell = (_: EnrichQueueState) => {};
  jest.mocked(subscribeJobs).mockImplementation((listener) => {
    tell = listener;
    return () => {};
  });
  feedAnalyses();
  const fail = (...books: string[]) =>
    tell({
      pending: [],
      current: null,
      completed: 0,
      failures: books.map((bookId, id) => ({ id, bookId, label: bookId, message: 'no' })),
    });
  const routes = () => jest.mocked(notify).mock.calls.map(([, options]) => options?.route);

  fail('fox', 'bear');
  fail('fox', 'bear');
  expect(routes()).toEqual([null]);
  // Two failures are known and one is new, so the route is that of the owl.
  fail('fox', 'bear', 'owl');
  expect(routes()).toEqual([null, '/book/owl']);
  // The notice leads to the book that it names first.
  expect(jest.mocked(notify).mock.lastCall![1]!.detail).toMatch(/^owl/);
  expect(getTasks()).toMatchObject([{ id: 'job-failures', quiet: true }]);

  // An empty report sets the count of known failures back to 0, so the fox counts as new when it
  // fails again.
  fail();
  expect(getTasks()).toEqual([]);
  fail('fox');
  expect(routes()).toEqual([null, '/book/owl', '/book/fox']);
});

test('scanned books count from their turn to their name, each of them once', async () => {
  const { identifyTask } = strings('zh').capsule;
  const told = () => getTasks().find(({ id }) => id === 'identify')?.title;
  const stop = feedLookups();
  const first = await noteScan('9799900000018', []);
  await noteScan('9799900000025', []);
  // The first scan now stands in both lists under one ISBN, and the count is still 2.
  await watchIdentify('first', { isbn: first.isbn });
  expect(told()).toBe(identifyTask(2));
  await endScan(first);
  expect(told()).toBe(identifyTask(2));
  stop();
});
