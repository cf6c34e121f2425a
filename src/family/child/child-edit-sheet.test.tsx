import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { listChildren, upsertChild } from '@/store/children';
import { resetLocalData } from '@/store/db';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { ChildEditSheet } from './child-edit-sheet';

jest.mock('@/platform/dialog', () => ({ ask: () => mockAsk() }));
const mockAsk = jest.fn();

test('a child’s profile is deleted after a yes, and not before', async () => {
  await resetLocalData();
  await upsertChild({ name: 'Mia', birthday: null });
  const [mia] = await listChildren();
  const onSaved = jest.fn();
  render(<ChildEditSheet editing={mia!} canDelete onClose={() => {}} onSaved={onSaved} />, {
    wrapper: OnPhone,
  });
  const remove = strings('zh').settingsPage.deleteProfile;
  let answer!: (answer: string) => void;
  mockAsk.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  fireEvent.press(await screen.findByRole('button', { name: remove }));
  await waitFor(() => expect(mockAsk).toHaveBeenCalled());
  expect(await listChildren()).toEqual([mia]);
  answer('yes');
  await waitFor(() => expect(onSaved).toHaveBeenCalled());
  expect(await listChildren()).toEqual([]);
});
