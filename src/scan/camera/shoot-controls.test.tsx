/*
 * Holds a capture open to see the shutter's busy state before and after it ends.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { strings } from '@/strings';

import { NoSideButton, ShootControls } from './shoot-controls';

test('the shutter is busy until the photo is there', async () => {
  let end = () => {};
  // Hands the promise's resolver to `end`, so the capture lasts until the test calls it.
  const shoot = () => new Promise<void>((resolve) => (end = resolve));
  const none = () => {};
  render(<ShootControls caption="" onLibrary={none} onShoot={shoot} end={<NoSideButton />} />);
  const shutter = () => screen.getByLabelText(strings('zh').scan.shutter);
  fireEvent.press(shutter());
  expect(shutter()).toBeBusy();
  end();
  await waitFor(() => expect(shutter()).not.toBeBusy());
});
