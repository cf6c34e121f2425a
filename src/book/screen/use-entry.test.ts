/*
 * Tests how the requests in a page's address are kept, replaced and carried out, with a router
 * whose parameters the test sets itself.
 */
import { act, renderHook } from '@testing-library/react-native';

import { type LivePage } from '../page/book-page';
import { createSheets } from '../page/sheets';
import { useBookParams, useEntryRequests } from './use-entry';

/**
 * Jest moves `jest.mock` to the top and lets its factory use outer variables only if their names
 * begin with `mock`.
 */
let mockParams: object;
jest.mock('expo-router', () => ({
  useLocalSearchParams: () => mockParams,
  useNavigation: () => ({ setParams: () => {} }),
}));

test('a second reading comes without the note and the poster of the first', () => {
  const first = { justLogged: '1', noted: '1', poster: 'mia' };
  mockParams = first;
  const { result, rerender } = renderHook(useBookParams);
  // This is the address after its requests have been taken out. The hook must still remember them.
  mockParams = {};
  rerender({});
  expect(result.current).toEqual(first);
  mockParams = { justLogged: '2' };
  rerender({});
  // `toEqual` ignores keys that are `undefined`, which is how the hook drops `noted` and `poster`.
  expect(result.current).toEqual({ justLogged: '2' });
});

test.each([
  ['has none yet', true, 'name'],
  ['has got one meanwhile', false, undefined],
])('a notice asks for the title of a book that %s', async (_, unidentified, opened) => {
  jest.useFakeTimers();
  const page = {
    params: { nameIt: '1' },
    book: {},
    sheets: createSheets(),
    unidentified,
    isFree: async () => true,
    run: (action, ...args) => void action(page, ...args),
  } as LivePage;
  renderHook(() => useEntryRequests(page));
  // Must last longer than `PAGE_COMES_MS`, or the second case would pass without having tested
  // anything.
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(page.sheets.opened.get()?.name).toBe(opened);
});
