/*
 * Checks which presses reach the action while the capsule's button changes under the finger. The
 * presses carry time stamps that add up, so the gaps between them don't depend on how fast the
 * test runs.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { type Notice } from '@/capsule';

import { OnPhone } from '../../../tests/support/on-phone';
import { SheetCapsule } from './sheet-capsule';

test('a quick tap presses what the one before has brought only where that put a notice away', async () => {
  const pressed: string[] = [];
  const says = (label: string, notice: Notice | null = null) => (
    <SheetCapsule
      visible
      tone="dark"
      action={{ label, onPress: () => pressed.push(label) }}
      segment={null}
      notice={notice}
      ring="white"
      ends={false}
      onEnded={() => {}}
    />
  );
  let timeStamp = 0;
  const tap = (afterMs: number) =>
    fireEvent.press(screen.getByRole('button'), { timeStamp: (timeStamp += afterMs) });

  render(says('Log a read'), { wrapper: OnPhone });
  tap(1000);
  screen.rerender(says('OK'));
  // Only 300 ms after the last press, and the button has become another one: "OK" must not be
  // pressed.
  tap(300);
  expect(pressed).toEqual(['Log a read']);

  // A notice that has only just come doesn't take the tap that was meant for the button.
  const saved = { id: 1, title: 'Saved umbrella', tone: 'success' } as Notice;
  screen.rerender(says('Save', saved));
  tap(1000);
  expect(pressed).toEqual(['Log a read', 'Save']);

  await screen.findByLabelText(saved.title);
  // The button now bears the notice's title, so this press only puts the notice away. Both quick
  // ones after it count.
  tap(1000);
  screen.rerender(says('Save'));
  tap(300);
  tap(300);
  expect(pressed).toEqual(['Log a read', 'Save', 'Save', 'Save']);
});
