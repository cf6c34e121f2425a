import { act, renderHook } from '@testing-library/react-native';

import { type LivePage } from '../page/book-page';
import { createSheets } from '../page/sheets';
import { useEntryRequests } from './use-entry';

jest.mock('expo-router', () => ({}));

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
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(page.sheets.opened.get()?.name).toBe(opened);
});
