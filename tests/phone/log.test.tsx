/*
 * Shows the log tab over freshly reset local data, lets the first load finish, and makes the next
 * one fail when a first child is chosen. The tab has to offer a retry.
 */
import { act, render, screen, waitFor } from '@testing-library/react-native';

import { setCurrentChildId } from '@/api/current-child';
import * as loading from '@/log/tab/load-log';
import { ReadScreen } from '@/log/tab/log-screen';
import { upsertChild } from '@/store/children';
import { resetLocalData } from '@/store/db';
import { strings } from '@/strings';

import { OnPhone } from '../support/on-phone';

jest.mock('expo-router', () => ({ useFocusEffect: () => {}, useIsFocused: () => true }));

test('if the log of the first child cannot be loaded, the tab offers to try again', async () => {
  await resetLocalData();
  const load = jest.spyOn(loading, 'loadLog');
  render(<ReadScreen />, { wrapper: OnPhone });
  await waitFor(() => expect(load).toHaveBeenCalled());
  // Waits for the promise the tab itself received, so the rejection set next can't touch the first
  // load.
  await act(async () => void (await load.mock.results[0]!.value));
  load.mockRejectedValue(new Error('database is locked'));
  await act(async () => setCurrentChildId(await upsertChild({ name: 'Mia', birthday: null })));
  await screen.findByText(strings('zh').errors.crashRetry);
});
