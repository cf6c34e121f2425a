/*
 * Runs the note sheets inside a session on the local store and checks the rows that result. The
 * tests open a sheet by its text, change the form, save, and then wait for the table to hold what
 * is expected.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';

import { setCachedChildId } from '@/api/access';
import { resetLocalData } from '@/store/db';
import { addFamilyNote, updateFamilyNote } from '@/store/family-notes';
import { strings } from '@/strings';

import { OnPhone } from '../../../../tests/support/on-phone';
import { insert, insertBooks, rowsOf } from '../../../../tests/support/rows';
import { SessionProvider, useSession } from '../session';
import { useNoteSheets } from './use-note-sheets';

// Stands in for the route; the id is that of the book inserted before each test.
jest.mock('expo-router', () => ({ useLocalSearchParams: () => ({ id: 'moon' }) }));

const { coread } = strings('zh');

/**
 * Without notes the default makes `note` null, so the text reads `write` and a press opens an
 * empty form. Once there is one, the text names its body and a press edits it.
 */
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

beforeEach(async () => {
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
});

const openBook = () =>
  render(
    <SessionProvider>
      <Notes />
    </SessionProvider>,
    { wrapper: OnPhone },
  );

test('what a child writes while it reads stays its own', async () => {
  await setCachedChildId('mia');
  openBook();
  for (const [open, body] of [
    ['write', 'Scary'],
    ['change Scary', 'Not scary'],
  ] as const) {
    // The second round edits what the first one added. As the expected array has one element, a
    // second row would fail the test, so this also shows that editing doesn't add a note.
    fireEvent.press(await screen.findByText(open));
    fireEvent.changeText(await screen.findByLabelText(coread.noteSheetPh), body);
    fireEvent.press(await screen.findByLabelText(coread.noteSave));
    await waitFor(async () =>
      expect(await rowsOf('family_notes')).toMatchObject([{ body, private: null, child_id: null }]),
    );
  }
});

test('a note that the other parent rewrites while it is open here keeps their words', async () => {
  await setCachedChildId(null);
  const id = await addFamilyNote('moon', 'Scary', false);
  openBook();
  fireEvent.press(await screen.findByText('change Scary'));
  // The row changes while the form is open with the older note. Afterwards only the switch is
  // touched, so saving has to write that field alone; writing the form as a whole would bring
  // `Scary` back.
  await updateFamilyNote(id, { body: 'Not scary' });
  fireEvent(await screen.findByRole('switch'), 'valueChange', true);
  fireEvent.press(await screen.findByLabelText(coread.noteSave));
  const both = { body: 'Not scary', show_in_coread: 1 };
  await waitFor(async () => expect(await rowsOf('family_notes')).toMatchObject([both]));
});
