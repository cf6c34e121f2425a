import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';

import { resetLocalData } from '@/store/db';
import { loadFoldSets } from '@/store/family-sets';
import { listShelfBooks } from '@/store/shelf-books';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { insertBooks, rowsOf } from '../../../tests/support/rows';
import { type ShelfContent } from '../list/fold';
import { useShelfList } from '../list/use-shelf-list';
import { useSelection } from './use-selection';

const t = strings('zh');

function Shelf({ content, filter }: { content: ShelfContent; filter: 'all' | 'borrowed' }) {
  const list = useShelfList({ ...content, readIds: new Set(), currentChild: null }, '', true);
  const [picked, setPicked] = useState<ReadonlySet<string> | null>(new Set(['moon']));
  const { takeOffPicked, optionSheet } = useSelection({
    picked,
    setPicked,
    list: { ...list, filter },
    content,
    canPick: true,
    blurSearch: () => {},
  });
  return (
    <>
      <Text onPress={takeOffPicked}>take off</Text>
      {optionSheet}
    </>
  );
}

test.each([
  ['returned', t.awayReasonReturned, 'all'],
  ['given', t.awayReasonGiven, 'all'],
  ['lost', t.awayReasonLost, 'all'],
  ['returned', null, 'borrowed'],
] as const)('picked books leave the shelf as %s after “%s”', async (reason, answer, filter) => {
  await resetLocalData();
  await insertBooks({ id: 'moon', shelved: true }, { id: 'owl', shelved: true });
  const shelfBooks = await listShelfBooks();
  const sets = { partialSets: [], familySets: [], foldSets: await loadFoldSets() };
  render(<Shelf content={{ shelfBooks, ...sets }} filter={filter} />, { wrapper: OnPhone });
  fireEvent.press(screen.getByText('take off'));
  if (answer) fireEvent.press(await screen.findByRole('button', { name: answer }));
  await waitFor(async () =>
    expect(await rowsOf('family_books', 'deleted = 1')).toMatchObject([
      { book_id: 'moon', away_reason: reason },
    ]),
  );
});
