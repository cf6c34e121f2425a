/*
 * Checks the pick draft behind a report that a scan has led to the wrong book. Each test prepares
 * its rows or draft and calls photographRightBook, which walks through the report sheet and
 * returns the stored drafts. The book joins the shelf on May 3, and the tests date their rows
 * around that.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';

import { addPendingPickDraft, clearScanDrafts, listScanDrafts } from '@/jobs/scan-drafts';
import { resetLocalData } from '@/store/db';
import { setCurrentUiLang, strings } from '@/strings';

import { openBook } from '../../../tests/support/book-page';
import { opened } from '../../../tests/support/router';
import { insert, insertBooks } from '../../../tests/support/rows';

// Jest hoists this call above the imports, so the factory loads the replacement itself.
jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

const { reportModal: t } = strings('en');

beforeEach(async () => {
  setCurrentUiLang('en');
  await resetLocalData();
  await clearScanDrafts();
  // Emptied in place, because an imported binding can't be reassigned.
  opened.length = 0;
  await insertBooks({ id: 'owl', isbn: '979' });
  await insert('family_books', { id: 'row', book_id: 'owl', created_at: '2024-05-03 20:00:00' });
});

/** Says that it is the wrong book, and goes to photograph the right one. */
async function photographRightBook() {
  const { sheets } = await openBook('owl');
  act(() => void sheets.open('report'));
  const tap = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));
  await tap(t.reasons.mismatch);
  await tap(t.notThisShoot);
  // The route is pushed only after asynchronous reads of the drafts and logs.
  await waitFor(() => expect(opened).toHaveLength(1));
  const drafts = await listScanDrafts();
  expect(opened).toMatchObject([{ params: { notThis: 'owl', pickDraft: drafts[0]!.id } }]);
  return drafts;
}

test('a scan that has asked by itself knows what the family had before', async () => {
  // A fresh draft for a book on the shelf would say true here, so false shows that this one was
  // reused.
  const scan = { holderId: 'owl', isbn: '979', logIds: [], shelfWasNew: false };
  const id = await addPendingPickDraft(scan);
  expect(await photographRightBook()).toMatchObject([{ id, pick: { shelfWasNew: false } }]);
});

test('what was read and noted before the wrong book came onto the shelf is its own', async () => {
  const [before, since] = ['2024-05-01 20:00:00', '2024-05-04 20:00:00'];
  const note = { book_id: 'owl', body: 'Again!' };
  await insert(
    'family_notes',
    { ...note, id: 'former', created_at: before },
    { ...note, id: 'note', created_at: since },
  );
  // Both were read on May 1, but 'log' was written down on May 4, after the book came. The time of
  // writing decides.
  await insert(
    'reading_logs',
    { id: 'elsewhere', book_id: 'owl', read_at: before },
    { id: 'log', book_id: 'owl', read_at: before, logged_at: since },
  );
  expect(await photographRightBook()).toMatchObject([{ pick: { logIds: ['log', 'note'] } }]);
});
