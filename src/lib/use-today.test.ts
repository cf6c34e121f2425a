import { act, renderHook } from '@testing-library/react-native';

import { useHour, useNextDay } from './use-today';

test('a page that lies open over midnight loads the new day', () => {
  jest.useFakeTimers({ now: new Date(2026, 5, 1, 23, 57) });
  const reload = jest.fn();
  renderHook(() => useNextDay(reload));
  act(() => jest.advanceTimersByTime(120_000));
  expect(reload).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(120_000));
  expect(reload).toHaveBeenCalledTimes(1);
});

test('a page that lies open over midnight greets by the new day and hour', () => {
  jest.useFakeTimers({ now: new Date(2026, 5, 1, 23, 57) });
  const { result } = renderHook(useHour);
  act(() => jest.advanceTimersByTime(240_000));
  expect(result.current).toEqual(new Date(2026, 5, 2, 0));
});
