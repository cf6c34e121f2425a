/*
 * Drives the sheet through its switch and time wheel, and checks the outcome in the stored
 * preference.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { loadReminderPref, saveReminderPref } from '@/log/reminder/reading-reminder';

import { OnPhone } from '../../../tests/support/on-phone';
import { ReminderSheet } from './reminder-sheet';

test('the reminder is switched off and on again, and keeps the time that was chosen', async () => {
  await saveReminderPref({ on: true, h: 7, m: 30 });
  const nothing = () => undefined;
  render(<ReminderSheet visible onClose={nothing} onChanged={nothing} />, { wrapper: OnPhone });
  const toggle = screen.getByRole('switch');
  await waitFor(() => expect(toggle.props.value).toBe(true));
  // Several radios may be named `06`; the first one is taken, and the next line expects it to
  // change the hour.
  fireEvent.press(screen.getAllByRole('radio', { name: '06' })[0]!);
  await waitFor(async () => expect(await loadReminderPref()).toMatchObject({ h: 6 }));
  // Each pass compares the whole preference, so losing 6:30 while switching would fail the test.
  for (const on of [false, true]) {
    fireEvent(toggle, 'valueChange', on);
    await waitFor(async () => expect(await loadReminderPref()).toEqual({ on, h: 6, m: 30 }));
  }
});
