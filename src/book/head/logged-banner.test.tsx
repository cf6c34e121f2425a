/*
 * Checks when the banner shows and hides, with a set clock and hand-made app state events instead
 * of real waiting.
 */
import { act, render, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { currentStrings } from '@/strings';

import { setClock } from '../../../tests/support/clock';
import { type BookPage, BookPageContext } from '../page/book-page';
import { LoggedBanner } from './logged-banner';

test('a page that is left open calls a reading logged for an hour, and the next one again', () => {
  // The spy must be in place before `render`, or the banner's listener wouldn't be among its
  // recorded calls.
  const listen = jest.spyOn(AppState, 'addEventListener');
  const t = currentStrings();
  // A function, so that each call stamps the reading with the clock's current time: 20:00 at
  // first, 19:30 the next day for the rerender.
  const page = () => (
    <BookPageContext value={{ params: { justLogged: `${Date.now()}` }, t } as BookPage}>
      <LoggedBanner />
    </BookPageContext>
  );
  const comeBack = (at: string) => {
    setClock(at);
    act(() => listen.mock.calls.forEach(([, hear]) => hear('active')));
    return screen.queryByText(t.justLoggedBanner) !== null;
  };
  setClock('2026-03-01T20:00');
  render(page());
  expect([comeBack('2026-03-01T20:50'), comeBack('2026-03-02T19:30')]).toEqual([true, false]);
  screen.rerender(page());
  expect(comeBack('2026-03-02T19:40')).toBe(true);
});
