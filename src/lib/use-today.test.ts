import { act, renderHook } from '@testing-library/react-native';

import { useNextDay } from './use-today';

test('a page that lies open over midnight loads the new day', () => {
  jest.useFakeTimers({ now: new Date(2026, 5, 1, 23, 57) });
  const reload = jest.fn();
  renderHook(() => useNextDay(reload));
  act(() => jest.advanceTimersByTime(120_000));
  expect(reload).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(120_000));
  expect(reload).toHaveBeenCalledTimes(1);
});
