/*
 * Switches the app between front and background and checks which of two places a message reaches:
 * the capsule's notice or the list of system notifications.
 */
import { waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { setUiLang } from '@/api/languages';
import { getCapsuleState } from '@/capsule';

import { shown } from '../../tests/support/notifications';
import { deliverReceipt, pushOutsideApp } from './receipts';

test('a receipt is a notice in the app or a notification outside, never both', async () => {
  AppState.currentState = 'active';
  await deliverReceipt({ title: 'Found', detail: 'It', route: '/book/1' });
  // In front, pushOutsideApp does nothing, so "Here" must turn up nowhere.
  await pushOutsideApp({ title: 'Here' });
  expect(getCapsuleState().notice).toMatchObject({ title: 'Found', detail: 'It' });
  expect(shown).toEqual([]);

  AppState.currentState = 'background';
  await deliverReceipt({ title: 'Ready', detail: 'It', route: '/book/2' });
  // The channel's name follows the language at the time of posting, hence two names below.
  await setUiLang('en');
  await pushOutsideApp({ title: 'Away' });
  expect(getCapsuleState().notice).toMatchObject({ title: 'Found' });
  expect(shown).toEqual([
    { title: 'Ready', body: 'It', data: { route: '/book/2' }, channel: '后台任务结果' },
    { title: 'Away', body: null, data: {}, channel: 'Background results' },
  ]);
  // Newest first. "Away" is missing because pushOutsideApp leaves nothing in the inbox.
  const inbox = [{ title: 'Ready' }, { title: 'Found' }];
  await waitFor(() => expect(getCapsuleState()).toMatchObject({ inbox, unseen: 2 }));
});
