import { getTasks, notify } from '@/capsule';
import { type EnrichQueueState, subscribeJobs } from '@/jobs/enrich-queue';

import { feedAnalyses } from './work';

jest.mock('@/jobs/enrich-queue', () => ({ subscribeJobs: jest.fn(), clearFailures: jest.fn() }));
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
  fail('fox', 'bear', 'owl');
  expect(routes()).toEqual([null, '/book/owl']);
  // It leads to the one that it names first.
  expect(jest.mocked(notify).mock.lastCall![1]!.detail).toMatch(/^owl/);
  expect(getTasks()).toMatchObject([{ id: 'job-failures', quiet: true }]);

  fail();
  expect(getTasks()).toEqual([]);
  fail('fox');
  expect(routes()).toEqual([null, '/book/owl', '/book/fox']);
});
