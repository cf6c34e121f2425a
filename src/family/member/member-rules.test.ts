import { joinedMonth } from './member-rules';

test('a member’s page says in which month somebody joined, also in Safari 15', () => {
  // It refuses times with a space in them, such as those that the service sends.
  const { Date } = globalThis;
  jest
    .spyOn(globalThis, 'Date')
    .mockImplementation((...at: unknown[]) =>
      Reflect.construct(Date, String(at).includes(' ') ? [NaN] : at),
    );
  expect(joinedMonth('2026-03-01 08:15:00', 'en')).toBe('Mar 2026');
});
