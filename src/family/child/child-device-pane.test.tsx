/*
 * Pairs a second phone as a child's tablet, then works the pane's switch and its revoke button.
 * The outcome is read from the service, not from the screen, so it shows that the changes really
 * arrived there.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { agreeChildDeviceConsent, createChildPairCode, listChildDevices } from '@/api/family';
import { upsertChild } from '@/store/children';
import { strings } from '@/strings';
import { syncFresh } from '@/sync';

import { openPhone } from '../../../tests/support/phone';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { ChildDevicePane } from './child-device-pane';

// Jest moves this call above the imports and lets the factory refer only to outer variables whose
// names begin with `mock`. The answer is read at each question, so the test can change it on the
// way.
jest.mock('@/platform/dialog', () => ({ ask: async () => mockAnswer }));
let mockAnswer = '';
const { settingsPage: t } = strings('zh');

test('a child’s tablet may do what its switches say, and is taken away after a yes alone', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const mia = await upsertChild({ name: 'Mia', birthday: null });
  await syncFresh();
  await agreeChildDeviceConsent(mia, (await listChildDevices(mia)).consent!.version);
  const tablet = await openPhone(service);
  await tablet.session.pairChildDevice((await createChildPairCode(mia)).code);
  render(<ChildDevicePane childId={mia} childName="Mia" />);

  const adding = await screen.findByRole('switch', { name: t.childPermRows.inventory.title });
  // Read from the switch, so the test holds whichever way the permission is set at first.
  const before = adding.props.value;
  fireEvent(adding, 'valueChange', !before);
  await waitFor(async () =>
    expect((await listChildDevices(mia)).perms).toMatchObject({ inventory: !before }),
  );

  const takeAway = () => fireEvent.press(screen.getByText(t.childDevicesRevoke));
  mockAnswer = 'no';
  takeAway();
  // After a no there is no change to wait for, so a wrong removal gets 50 ms to show itself.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect((await listChildDevices(mia)).devices).toHaveLength(1);
  mockAnswer = 'yes';
  takeAway();
  await waitFor(async () => expect((await listChildDevices(mia)).devices).toEqual([]));
  tablet.close();
  await service.close();
});
