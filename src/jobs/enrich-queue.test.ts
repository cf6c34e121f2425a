/*
 * Runs the enrich queue against a test service and compares the queue's state with the requests
 * that the service heard. `subscribeJobs` keeps `state` current, `drained` polls it, and
 * `service.between` stands between request and answer to lose or delay replies. The queue lives in
 * its module, so its state carries over from one test to the next.
 */
import { addToShelf } from '@/api/scanning';
import { wipeLocalScope } from '@/api/scope';
import { waitForSyncIdle } from '@/sync';

import { idOf } from '../../service/catalogue/books';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { clearFailures, enqueueEnrich, type EnrichQueueState, subscribeJobs } from './enrich-queue';
import { isWatchingIdentify } from './identify-watch';

const [duck, garden] = [idOf('ducks'), idOf('garden')];
let service: TestService;
let state: EnrichQueueState;
subscribeJobs((next) => (state = next));

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
});
afterEach(async () => {
  await waitForSyncIdle();
  await service.close();
});

/**
 * A running job stays in `pending` until it has ended, so an empty list means that the last one is
 * done too.
 */
async function drained(): Promise<void> {
  while (state.pending.length > 0) await new Promise((resolve) => setTimeout(resolve, 5));
}
const asked = () => service.heard.filter((request) => request.endsWith('/enrich'));

test('each book is asked for once, one after another, and a failure stops nobody', async () => {
  enqueueEnrich('gone', 'Gone');
  enqueueEnrich(duck, 'Ducks');
  enqueueEnrich(duck, 'Ducks');
  // `drain` gets as far as its first request before `enqueueEnrich` returns, so `current` is set
  // already. Three calls leave two jobs, because the second one for `duck` was dropped.
  expect(state).toMatchObject({ current: { label: 'Gone' }, pending: { length: 2 } });
  await drained();
  expect(asked()).toEqual(['gone', duck].map((id) => `POST /books/${id}/enrich`));
  expect(state).toMatchObject({
    completed: 1,
    failures: [{ label: 'Gone', message: expect.stringMatching(/./) }],
  });
  clearFailures();
  expect(state.failures).toEqual([]);
});

test('a lost answer is no failure', async () => {
  await addToShelf(garden);
  service.service.db.run(`UPDATE books SET ai_status = 'none' WHERE id = ?`, garden);
  let losses = 0;
  service.between = async ({ path }, answer) => {
    // The service handles the request before its reply is lost, and only the first reply is.
    const reply = await answer();
    if (path.endsWith('/enrich') && losses++ === 0) throw new Error('connection reset');
    return reply;
  };
  enqueueEnrich(garden, 'Garden', true);
  await drained();
  expect(state.failures).toEqual([]);
  expect(await isWatchingIdentify(garden)).toBe(true);
});

test('what one family asked for is neither counted nor continued for the next', async () => {
  let arrives = () => {};
  const isAsked = new Promise<void>((resolve) => {
    service.between = async ({ path }, answer) => {
      if (!path.endsWith('/enrich')) return answer();
      resolve();
      // `arrives` is replaced before the test goes on: whoever awaits `isAsked` resumes in a later
      // microtask.
      await new Promise<void>((go) => (arrives = go));
      throw new Error('connection reset');
    };
  });
  enqueueEnrich(duck, 'Ducks', true);
  enqueueEnrich(garden, 'Garden', true);
  await isAsked;
  await wipeLocalScope();
  arrives();
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(state).toEqual({ pending: [], current: null, failures: [], completed: 0 });
  // A second request would be a retry for `duck` or the job for `garden`.
  expect(asked()).toHaveLength(1);
});
