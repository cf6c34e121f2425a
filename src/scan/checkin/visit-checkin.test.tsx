import { fireEvent, render, screen } from '@testing-library/react-native';

import { useSignal } from '@/lib/signal';
import { getBook } from '@/store/books';

import { OnPhone } from '../../../tests/support/on-phone';
import { insert, insertBooks } from '../../../tests/support/rows';
import { scanningFamily } from '../../../tests/support/scan-visit';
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
  const { childId } = visit.get();
  await insert('reading_logs', { id: 'l', book_id: 'moon', child_id: childId, read_at: '2024' });
  await openCheckin(visit, (await getBook('box'))!, { readCount: 1, isNew: false });
  const Sheet = () => <VisitCheckin visit={visit} state={useSignal(visit.state)} active />;
  render(<Sheet />, { wrapper: OnPhone });
  await screen.findByRole('checkbox', { name: /^moon, / });
  fireEvent.press(screen.getByText('Ben'));
  await screen.findByRole('checkbox', { name: 'moon' });
});
