import { AppState } from 'react-native';

import './app-state';

const DAY_MS = 86_400_000;

test('whoever hears that the app is back after a journey finds the time zone of the place', () => {
  const [[, hear]] = jest.mocked(AppState.addEventListener).mock.calls;
  let here = 0;
  // Phones' engine: it remembers some days with the month around them, and forgets all once a new one tells of a journey.
  let zone = here;
  let known: number[] = [];
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockImplementation(function (this: Date) {
    const at = this.getTime();
    if (known.some((one) => Math.abs(one - at) < 30 * DAY_MS)) return zone;
    known = here === zone ? [at, ...known].slice(0, 32) : [at];
    return (zone = here);
  });
  const offsets = Array.from({ length: 200 }, (_, at) => {
    here = at;
    hear('active');
    return new Date().getTimezoneOffset();
  });
  expect(offsets).toEqual(offsets.map((_, at) => at));
});
