import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';

import { addPendingPickDraft, listScanDrafts } from '@/jobs/scan-drafts';
import { setCurrentUiLang, strings } from '@/strings';

import { openBook } from '../../../tests/support/book-page';
import { opened } from '../../../tests/support/router';
import { insertBooks } from '../../../tests/support/rows';

jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

const { reportModal: t } = strings('en');

test('a book that a scan was taken for keeps what is its own when the right one is photographed', async () => {
  setCurrentUiLang('en');
  await insertBooks({ id: 'owl', isbn: '979', shelved: true });
  const scan = { holderId: 'owl', isbn: '979', logIds: [], shelfWasNew: false };
  const pickDraft = await addPendingPickDraft(scan);
  const { sheets } = await openBook('owl');
  act(() => void sheets.open('report'));
  const tap = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));
  await tap(t.reasons.mismatch);
  await tap(t.notThisShoot);
  await waitFor(() => expect(opened).toMatchObject([{ params: { notThis: 'owl', pickDraft } }]));
  expect(await listScanDrafts()).toMatchObject([{ id: pickDraft, pick: { shelfWasNew: false } }]);
});
