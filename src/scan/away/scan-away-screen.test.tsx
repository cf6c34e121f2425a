/*
 * Checks that the open page reacts when the right to tidy is withdrawn. The router and the camera
 * are stubs: the page is focused, has camera access and gets no reason, so it starts with the
 * question for one.
 */
import { act, render, screen } from '@testing-library/react-native';

import { setCachedPerms } from '@/api/access';
import { resetLocalData } from '@/store/db';
import { currentStrings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { ScanAwayScreen } from './scan-away-screen';

jest.mock('expo-router', () => ({
  router: {},
  useIsFocused: () => true,
  useLocalSearchParams: () => ({}),
}));
jest.mock('expo-camera', () => ({
  CameraView: 'CameraView',
  useCameraPermissions: () => [{ granted: true }, jest.fn(), jest.fn()],
}));

test('who loses the right to tidy the shelf takes no more books off it', async () => {
  await resetLocalData();
  const { awayBatch: t } = currentStrings();
  render(<ScanAwayScreen />, { wrapper: OnPhone });
  await screen.findByText(t.reasonTitle);
  // Changes the right while the page is drawn, without rendering it again from here.
  await act(() => setCachedPerms({ inventory: false }));
  screen.getByText(t.noPerm);
  expect(screen.queryByText(t.reasonTitle)).toBeNull();
});
