import { act, renderHook } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { useNextDay } from './use-today';

const DAY_MS = 86_400_000;

test('a page that lies open over midnight loads the new day', () => {
  jest.useFakeTimers({ now: new Date(2026, 5, 1, 23, 57) });
  const reload = jest.fn();
  renderHook(() => useNextDay(reload));
  act(() => jest.advanceTimersByTime(120_000));
  expect(reload).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(120_000));
  expect(reload).toHaveBeenCalledTimes(1);
});

test('after each journey the time zone is that of the place, also where the app has stayed open', () => {
  const [[, firstToHear]] = jest.mocked(AppState.addEventListener).mock.calls;
  jest.useFakeTimers();
  renderHook(() => useNextDay(() => {}));
  let here = 0;
  // Like a phone's JavaScript engine, this remembers the zone for some dates and the weeks around
  // them. Only when asked about a new date does it notice that the zone has changed.
  let zone = here;
  let known: number[] = [];
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockImplementation(function (this: Date) {
    const at = this.getTime();
    if (known.some((one) => Math.abs(one - at) < 30 * DAY_MS)) return zone;
    known = here === zone ? [at, ...known].slice(0, 32) : [at];
    return (zone = here);
  });
  for (here = 1; here < 200; here += 1) {
    if (here % 2) firstToHear('active');
    else act(() => jest.advanceTimersByTime(60_000));
    expect(new Date().getTimezoneOffset()).toBe(here);
  }
});
