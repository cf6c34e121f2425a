/*
 * Feeds taps with made-up time stamps to `tapMain` and `tapAside` and records which callbacks run.
 * The clock only moves forward, and both parts share the last tap that the module remembers, so
 * their order matters.
 */
import { getCapsuleState, notify, type PageAction } from '@/capsule';

import { SECOND_TAP_MS } from '../second-tap';
import { tapAside, tapMain } from './taps';

test('a quick tap does not press what the one before has brought; a later or repeated one counts', () => {
  const pressed: string[] = [];
  let timeStamp = 0;
  const tap = (label: string, afterMs: number) => {
    timeStamp += afterMs;
    const action: PageAction = { key: 'reading', label, onPress: () => pressed.push(label) };
    const ways = { openInbox: jest.fn(), openRoute: jest.fn() };
    tapMain({ ...getCapsuleState(), action }, '/', ways, { timeStamp });
  };
  tap('Start', 1000);
  // Each dropped tap renews the time but keeps the label Start, so even the third one still counts
  // as quick.
  for (const label of ['Finish', 'Finish', 'Log']) tap(label, SECOND_TAP_MS - 50);
  expect(pressed).toEqual(['Start']);
  tap('Log', SECOND_TAP_MS + 50);
  tap('Log', 100);
  expect(pressed).toEqual(['Start', 'Log', 'Log']);

  // After a tap on a notice's ×, the page's action may be pressed at once. But a second quick tap
  // in the place of the × presses nothing.
  notify('Saved', { inbox: false });
  const dismiss = { label: 'Shelve', onPress: () => pressed.push('Shelve') };
  const action: PageAction = { key: 'reading', label: 'Finish', dismiss, onPress: () => {} };
  timeStamp += 1000;
  // The first tap removes the notice and leaves Finish as the remembered label. The second finds
  // Shelve there and is dropped.
  for (const afterMs of [0, 100]) {
    tapAside({ ...getCapsuleState(), action }, { timeStamp: timeStamp + afterMs });
  }
  tap('Finish', 200);
  expect(pressed.slice(3)).toEqual(['Finish']);
});
