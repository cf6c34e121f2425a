/*
 * Uses the sheet as a reader would, by ticking, showing more and confirming. One test takes a long
 * series through a change of its books and a second opening; the other has a single book left to
 * add.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { setCurrentUiLang, strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { SeriesShelfSheet } from './series-shelf-sheet';

const { seriesShelf: t, setShelf } = strings('en');
const onConfirm = jest.fn();

/**
 * Ids run from b0 to one below the count; those in shelved are on the shelf already.
 */
const series = (count: number, shelved: string[] = []) =>
  Array.from({ length: count }, (_, at) => ({
    id: `b${at}`,
    title: `Book ${at}`,
    cover_url: null,
    onShelf: shelved.includes(`b${at}`),
  }));
const sheet = (items: ReturnType<typeof series>, visible = true) => (
  <SeriesShelfSheet
    visible={visible}
    items={items}
    loading={false}
    onClose={() => {}}
    onConfirm={onConfirm}
  />
);
const tap = (label: string) => fireEvent.press(screen.getAllByText(label).at(-1)!);
const tiles = () => screen.getAllByRole('checkbox').length;

beforeEach(() => setCurrentUiLang('en'));

test('a long series shows bit by bit, and is chosen as a whole', () => {
  const { rerender } = render(sheet(series(200)), { wrapper: OnPhone });
  // One page of tiles; the link then offers the other 200 - 90 = 110.
  expect(tiles()).toBe(90);
  tap(t.more(110));
  expect(tiles()).toBe(180);
  // Ticks all 200, though only 180 are drawn.
  tap(setShelf.selectAll);
  // One of the ticked books reaches the shelf in another way meanwhile.
  rerender(sheet(series(200, ['b3'])));
  // b3 no longer counts, which leaves 199, among them b199, which was never drawn.
  fireEvent.press(screen.getByLabelText(t.add(199)));
  const [[ids]] = onConfirm.mock.calls;
  expect([ids.length, ids.includes('b3'), ids.at(-1)]).toEqual([199, false, 'b199']);
  // Closing and opening again drops the ticks and goes back to the first page.
  rerender(sheet(series(200), false));
  rerender(sheet(series(200)));
  expect(tiles()).toBe(90);
  expect(screen.getByLabelText(t.pickFirst)).toBeDisabled();
});

test('one book that is left needs no button for all of them', () => {
  render(sheet(series(2, ['b0'])), { wrapper: OnPhone });
  expect(screen.queryByText(setShelf.selectAll)).toBeNull();
  fireEvent.press(screen.getByLabelText('Book 1'));
  expect(screen.getByLabelText(t.add(1))).toBeEnabled();
});
