/*
 * Renders a small camera page with the notice relay and the real banner, and checks that a screen
 * reader is told each text once.
 */
import { act, render, screen } from '@testing-library/react-native';

import { notify } from '@/capsule';
import { useSignal } from '@/lib/signal';
import { announce } from '@/platform/announce';

import { openAwayVisit } from '../away/away-visit';
import { ScanBanner } from './scan-banner';
import { hideBanner, relayNotice, showBanner } from './tell';
import { useRelayCapsuleNotices } from './use-relay-notices';

jest.mock('@/platform/announce', () => ({ announce: jest.fn() }));

test('whoever listens hears each banner over the camera once, also one that tells a notice', () => {
  const page = openAwayVisit('returned');
  function Camera() {
    // `true` marks the notice as heard, so its banner is drawn without the alert role.
    useRelayCapsuleNotices((title) => relayNotice(page, title, true));
    const { banner } = useSignal(page.state);
    return banner && <ScanBanner banner={banner} />;
  }
  render(<Camera />);
  act(() => showBanner(page, 'Taken off the shelf'));
  act(() => notify('A new badge'));
  // The notice has been waiting behind the first banner; hiding that one brings it up.
  act(() => hideBanner(page));
  expect(screen.getByText('A new badge')).toBeTruthy();
  expect(jest.mocked(announce).mock.calls.flat()).toEqual(['Taken off the shelf', 'A new badge']);
});
