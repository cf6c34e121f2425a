/*
 * Runs the hook on a fake clock to check that addresses count down separately.
 */
import { act, renderHook } from '@testing-library/react-native';

import { useResendTimes } from './use-resend-times';

test('another code can be sent after a minute, and at once where the clock was set back', () => {
  jest.useFakeTimers();
  const { result } = renderHook(useResendTimes);
  const left = () => [result.current.secondsFor('mum'), result.current.secondsFor('dad')];
  act(() => result.current.sentTo('mum'));
  act(() => jest.advanceTimersByTime(20_000));
  // Starts 20 seconds after the first, so 40 of the usual 60 are left there.
  act(() => result.current.sentTo('dad', 50));
  expect(left()).toEqual([40, 50]);
  act(() => jest.advanceTimersByTime(40_000));
  expect(left()).toEqual([0, 10]);
  // Both sending times now lie in the future, which ends the wait, though 10 seconds were left for
  // one.
  jest.setSystemTime(Date.now() - 3_600_000);
  // The hook notices the new time at its next tick.
  act(() => jest.advanceTimersByTime(1000));
  expect(left()).toEqual([0, 0]);
  jest.useRealTimers();
});
