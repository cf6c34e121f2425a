import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';

import { setCachedChildId } from '@/api/access';
import { resetLocalData } from '@/store/db';
import { strings } from '@/strings';

import { OnPhone } from '../../../../tests/support/on-phone';
import { insertBooks, rowsOf } from '../../../../tests/support/rows';
import { SessionProvider, useSession } from '../session';
import { useNoteSheets } from './use-note-sheets';

jest.mock('expo-router', () => ({ useLocalSearchParams: () => ({ id: 'moon' }) }));

const { coread } = strings('zh');

function Notes() {
  const { write, sheets } = useNoteSheets();
  const [note = null] = useSession().notes;
  return (
    <>
      <Text onPress={() => write(note)}>{note ? `change ${note.body}` : 'write'}</Text>
      {sheets}
    </>
  );
}

test('what a child writes while it reads stays its own', async () => {
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  await setCachedChildId('mia');
  render(
    <SessionProvider>
      <Notes />
    </SessionProvider>,
    { wrapper: OnPhone },
  );
  for (const [open, body] of [
    ['write', 'Scary'],
    ['change Scary', 'Not scary'],
  ] as const) {
    fireEvent.press(await screen.findByText(open));
    fireEvent.changeText(await screen.findByLabelText(coread.noteSheetPh), body);
    fireEvent.press(await screen.findByLabelText(coread.noteSave));
    await waitFor(async () =>
      expect(await rowsOf('family_notes')).toMatchObject([{ body, private: null }]),
    );
  }
});
