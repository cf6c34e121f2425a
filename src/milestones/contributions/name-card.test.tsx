/*
 * Tests the name switch against a test service, once with answers that arrive and once with a
 * request that fails after the card is gone.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { fetchMe } from '@/api/session';
import { getCapsuleState } from '@/capsule';

import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { NameCard } from './name-card';
import { nameShown } from './name-shown';

test('a name is shown to others as long as its switch is on', async () => {
  const service = await serviceForTest();
  await signIn(service);
  render(<NameCard nickname="Mia" />);
  for (const on of [true, false]) {
    fireEvent(screen.getByRole('switch'), 'valueChange', on);
    await waitFor(async () => expect((await fetchMe()).name_public).toBe(on));
  }
  await service.close();
});

test('whoever has left the page still hears that the name could not be hidden', async () => {
  const service = await serviceForTest();
  await signIn(service);
  let fail = () => {};
  // Holds the request back until the test calls fail, which leaves time to unmount the card in
  // between.
  service.between = () => new Promise((_, reject) => (fail = () => reject(new Error('offline'))));
  // The switch has to start as on, otherwise turning it off would be no change.
  nameShown.ask()({ name_public: true });
  const page = render(<NameCard nickname="Mia" />);
  fireEvent(screen.getByRole('switch'), 'valueChange', false);
  await waitFor(() => expect(service.heard.at(-1)).toBe('POST /me/name-public'));
  page.unmount();
  // Lifted before the failure, because the card then asks the service again and that request has
  // to get through.
  service.between = null;
  fail();
  await waitFor(() => expect(getCapsuleState().notice).toMatchObject({ tone: 'error' }));
  // The service may have made the change or not, so the app asks it whether the name is shown.
  await waitFor(() => expect(nameShown.get()).toMatchObject({ name_public: false }));
  await service.close();
});
