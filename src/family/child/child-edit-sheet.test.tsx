/*
 * These tests drive ChildEditSheet through its visible fields and buttons, with the dialog's
 * answer mocked, and then read the children store to see what was written. Both start from
 * openMia, which empties the local data and opens the sheet on one saved child.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { listChildren, upsertChild } from '@/store/children';
import { resetLocalData } from '@/store/db';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { ChildEditSheet } from './child-edit-sheet';

// Jest lifts this call above the line that sets mockAsk, so the arrow function looks mockAsk up
// only when ask is called.
jest.mock('@/platform/dialog', () => ({ ask: () => mockAsk() }));
const mockAsk = jest.fn();

const { settingsPage: t, common } = strings('zh');

async function openMia() {
  await resetLocalData();
  await upsertChild({ name: 'Mia', birthday: null });
  const [mia] = await listChildren();
  const onSaved = jest.fn();
  render(<ChildEditSheet editing={mia!} canDelete onClose={() => {}} onSaved={onSaved} />, {
    wrapper: OnPhone,
  });
  return { mia: mia!, onSaved };
}

test('a birthday that the other parent corrects while the profile is open here stays', async () => {
  const { mia, onSaved } = await openMia();
  // The open form still holds a null birthday, so this passes only if saving writes just the name
  // that was changed.
  await upsertChild({ id: mia.id, birthday: '2021-05-05' });
  fireEvent.changeText(await screen.findByDisplayValue('Mia'), 'Mimi');
  fireEvent.press(await screen.findByRole('button', { name: common.save }));
  await waitFor(() => expect(onSaved).toHaveBeenCalled());
  expect(await listChildren()).toMatchObject([{ name: 'Mimi', birthday: '2021-05-05' }]);
});

test('a child’s profile is deleted after a yes, and not before', async () => {
  const { mia, onSaved } = await openMia();
  let answer!: (answer: string) => void;
  // The promise stays open, so the store can be looked at between the question and the answer.
  mockAsk.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  fireEvent.press(await screen.findByRole('button', { name: t.deleteProfile }));
  await waitFor(() => expect(mockAsk).toHaveBeenCalled());
  expect(await listChildren()).toEqual([mia]);
  answer('yes');
  await waitFor(() => expect(onSaved).toHaveBeenCalled());
  expect(await listChildren()).toEqual([]);
});
