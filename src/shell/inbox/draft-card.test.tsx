/*
 * Renders the card on drafts from the real draft store, presses its buttons and reads the store
 * again to see what became of the draft.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { addPendingPickDraft, addScanDraft, findScanDraft } from '@/jobs/scan-drafts';
import { strings } from '@/strings';

import { DraftCard } from './draft-card';

const { capsule } = strings('zh');
const leave = () => {};

test('a scanned book that turns out to be another one is refused', async () => {
  const found = { title: 'Owl', author: null, publisher: null, coverUrl: null, photoUri: null };
  const id = await addScanDraft({ kind: 'shelf', bookId: 'owl', isbn: null, ...found });
  const draft = (await findScanDraft(id))!;
  render(<DraftCard draft={draft} scanShot={undefined} follow={leave} leaveTo={leave} />);
  fireEvent.press(screen.getByText(capsule.confirmNo));
  // The press doesn't wait for the job, so the store is asked until the change is there. A refused
  // draft stays in the store and gains `rejected`.
  await waitFor(async () => expect(await findScanDraft(id)).toHaveProperty('rejected'));
});

test('a barcode of several books needs no answer, unless one of them has its readings', async () => {
  const scan = { holderId: 'owl', isbn: '979', logIds: [], shelfWasNew: false };
  const ask = async (written: boolean) => {
    // `written` is the one field that differs between the two drafts, so it alone decides whether
    // the discard button shows.
    const id = (await addPendingPickDraft({ ...scan, written }))!;
    const draft = (await findScanDraft(id))!;
    render(<DraftCard draft={draft} scanShot={undefined} follow={leave} leaveTo={leave} />);
    return id;
  };
  await ask(true);
  // `queryBy` returns null for a missing button, where `getBy` would throw.
  expect(screen.queryByLabelText(capsule.draftDiscard)).toBeNull();
  const id = await ask(false);
  fireEvent.press(screen.getByLabelText(capsule.draftDiscard));
  // Discarding removes the draft, unlike a refusal, so the lookup ends in null.
  await waitFor(async () => expect(await findScanDraft(id)).toBeNull());
});
