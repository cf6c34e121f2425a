/*
 * Tests what happens to unsent changes before the phone moves to another family: when the user is
 * asked, which answer lets the move go on, and that slow sending can't hold up the question. The
 * dialog, the report outbox and the sync module are mocked, so a test sets the unsent count and
 * the answer through them.
 */
import { setGuestFlag } from '@/api/guest';
import { resumeReportOutbox } from '@/jobs/report-outbox';
import { moveScopeEpoch } from '@/lib/scope';
import { ask } from '@/platform/dialog';
import { kvSet } from '@/store/kv';
import { pendingCount, syncFresh } from '@/sync';

import { confirmLoss, confirmScopeChange } from './confirm-scope-change';

jest.mock('@/platform/dialog', () => ({ ask: jest.fn() }));
jest.mock('@/jobs/report-outbox', () => ({ resumeReportOutbox: jest.fn(async () => {}) }));
jest.mock('@/sync', () => ({ pendingCount: jest.fn(), syncFresh: jest.fn() }));

const asked = jest.mocked(ask);
const unsent = jest.mocked(pendingCount);

beforeEach(() => {
  // Clears recorded calls but keeps implementations, so the outbox mock goes on resolving by
  // default.
  jest.clearAllMocks();
  jest.mocked(syncFresh).mockRejectedValue(new Error('offline'));
});

// The columns after the name are the unsent count or the error thrown instead, the answer, the
// expected result and the number of questions.
test.each([
  ['everything has arrived', 0, null, true, 0],
  ['the user goes on', 3, 'go', true, 1],
  ['the user waits', 3, 'wait', false, 1],
  ['the question is put away', 1, null, false, 1],
  ['nobody can tell what is lost', new Error('malformed'), 'wait', false, 1],
])('another family: %s', async (_, count, answer, goesOn, questions) => {
  unsent.mockImplementation(async () => {
    if (typeof count === 'number') return count;
    throw count;
  });
  asked.mockResolvedValue(answer);
  expect(await confirmScopeChange()).toBe(goesOn);
  expect(asked).toHaveBeenCalledTimes(questions);
});

test('nobody waits for minutes until the question comes', async () => {
  const never = () => new Promise<never>(() => {});
  unsent.mockResolvedValue(3);
  asked.mockResolvedValue('wait');
  jest.useFakeTimers();
  for (const slow of [syncFresh, resumeReportOutbox]) {
    // Hangs for one round only. In the second round sync fails at once again, so the outbox is
    // reached.
    jest.mocked(slow as () => Promise<unknown>).mockImplementationOnce(never);
    const confirmed = confirmScopeChange();
    // Passes the 20 seconds allowed for sending and then the alert's exit.
    await jest.advanceTimersByTimeAsync(30_000);
    expect(await confirmed).toBe(false);
  }
  jest.useRealTimers();
});

test('a report that can be sent now is no loss', async () => {
  unsent.mockResolvedValue(1);
  jest
    .mocked(resumeReportOutbox)
    .mockImplementationOnce(async () => void unsent.mockResolvedValue(0));
  expect(await confirmScopeChange()).toBe(true);
  expect(asked).not.toHaveBeenCalled();
});

test('a yes that comes in another family was meant for the former one', async () => {
  unsent.mockResolvedValue(3);
  asked.mockImplementation(async () => {
    moveScopeEpoch();
    return 'go';
  });
  expect(await confirmScopeChange()).toBe(false);
});

test('a guest has nothing to lose, then or on a later day', async () => {
  unsent.mockResolvedValue(3);
  setGuestFlag(true);
  expect(await confirmScopeChange()).toBe(true);
  // Without the flag, the stored sample family alone has to lead to 'none'.
  setGuestFlag(false);
  await kvSet('active_family_id', 'demo');
  expect(await confirmLoss()).toBe('none');
  expect(asked).not.toHaveBeenCalled();
});
