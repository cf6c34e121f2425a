/*
 * Renders `VisitCheckin` for a visit of the test family and checks what the sheet says as its data
 * changes. Each test puts rows into the local store, opens the sheet with `openCheckin`, and only
 * then renders. From there on, one press or one write to the store has to reach the screen by
 * itself, since nothing is rendered by hand a second time.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { PENDING_TITLE } from '@/lib/book-title';
import { useSignal } from '@/lib/signal';
import { getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { currentStrings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { insert, insertBooks } from '../../../tests/support/rows';
import { scanningFamily } from '../../../tests/support/scan-visit';
import { ResultLine } from '../screen/result-line';
import { openCheckin } from './open-checkin';
import { VisitCheckin } from './visit-checkin';

const family = scanningFamily();

test('the volumes of a set are counted for the child who is chosen on the sheet', async () => {
  await insert('children', { id: 'ben', name: 'Ben', sort_order: 1 });
  await insertBooks(
    { id: 'box', kind: 'set', shelved: true },
    { id: 'moon', kind: 'volume', parent_id: 'box', shelved: true },
  );
  const { visit } = await family.open({ mode: 'checkin' });
  // One reading of `moon` belongs to the child the visit starts with and two belong to Ben, so the
  // number in the label tells whose readings are counted: 1 before the press, 2 after it.
  const log = { book_id: 'moon', child_id: 'ben', read_at: '2024-05-01 20:00:00' };
  await insert(
    'reading_logs',
    { ...log, id: 'a', child_id: visit.get().childId },
    { ...log, id: 'b' },
    { ...log, id: 'c' },
  );
  await openCheckin(visit, (await getBook('box'))!, { readCount: 1, isNew: false });
  // `useSignal` is a hook and needs a component around it. Through it, each change of the visit's
  // state gives the sheet new props.
  const Sheet = () => <VisitCheckin visit={visit} state={useSignal(visit.state)} active />;
  render(<Sheet />, { wrapper: OnPhone });
  await screen.findByRole('checkbox', { name: /^moon, .*1/ });
  fireEvent.press(screen.getByText('Ben'));
  await screen.findByRole('checkbox', { name: /^moon, .*2/ });
});

test('a book is said to be in no catalogue only once nobody looks for it any more', async () => {
  const { unidentifiedHint, soughtHint } = currentStrings().scan;
  const { visit } = await family.open({ mode: 'checkin' });
  const waiting = { id: 'new', isbn: '9799900000018', title: PENDING_TITLE };
  await saveSharedBook({ ...waiting, ai_status: 'pending' });
  await openCheckin(visit, (await getBook('new'))!, { readCount: 0, isNew: true });
  const Sheet = () => <VisitCheckin visit={visit} state={useSignal(visit.state)} active />;
  render(<Sheet />, { wrapper: OnPhone });
  await screen.findByText(soughtHint);
  // Id, ISBN and title stay the same. Only `ai_status` differs, so the other hint can come from
  // nothing else.
  await saveSharedBook({ ...waiting, ai_status: 'none' });
  await screen.findByText(unidentifiedHint);
});

test('a book that gets its name only now shows it on the sheet and below the camera, and may be another', async () => {
  await insertBooks({ id: 'new', title: PENDING_TITLE, shelved: true });
  const { visit } = await family.open({ mode: 'checkin' });
  const scanIsbn = '9799900000018';
  await openCheckin(visit, (await getBook('new'))!, { readCount: 0, isNew: true, scanIsbn });
  // The result line starts with a title that is out of date. `bookId` is its link to the stored
  // book, whose name has to replace the "…" later.
  const last = { title: '…', sub: 'Added', bookId: 'new', isbn: scanIsbn };
  visit.put({ mode: 'inventory', last });
  const Page = () => {
    const state = useSignal(visit.state);
    return (
      <>
        <ResultLine visit={visit} state={state} />
        <VisitCheckin visit={visit} state={state} active />
      </>
    );
  };
  render(<Page />, { wrapper: OnPhone });
  // The page waits behind the sheet.
  const behind = { includeHiddenElements: true };
  await screen.findByText(/· Added$/, behind);
  const { notThis } = currentStrings().scan;
  // `VisitCheckin` takes `scanIsbn` away from a book without a name, so the link must be missing
  // here although the sheet was opened with an ISBN.
  expect(screen.queryAllByText(notThis, behind)).toEqual([]);
  await saveSharedBook({ id: 'new', title: 'A Bear Called Tuesday' });
  await screen.findByText('A Bear Called Tuesday · Added', behind);
  await screen.findByRole('header', { name: 'A Bear Called Tuesday' });
  // One link is on the sheet and one on the result line.
  expect(screen.getAllByText(notThis, behind)).toHaveLength(2);
});
