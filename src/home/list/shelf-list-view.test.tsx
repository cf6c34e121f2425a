/*
 * Renders the list with made-up rows as tall as the cell is wide, then changes width and order to
 * see which changes make it scroll.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { FlatList } from 'react-native';

import { OnPhone } from '../../../tests/support/on-phone';

import { ShelfListView } from './shelf-list-view';

jest.mock('expo-router', () => ({ useNavigation: () => ({ isFocused: () => true }) }));

type Props = Parameters<typeof ShelfListView>[0];

const rows = ['A', 'B', 'C'].map((letter) => ({ type: 'head', key: letter, letter }));
/**
 * Three rows need four offsets, the last being the end of the list.
 */
const view = (order: string, width: number) => {
  const offsets = [0, 1, 2, 3].map((row) => row * width);
  const list = { rows, offsets, view: { layout: 'grid', order }, cell: { width } };
  return <ShelfListView {...({ list, top: 0 } as unknown as Props)} />;
};

it('stays at the same books in another width, and at the top of a list in a new order', () => {
  const scrollTo = jest.spyOn(FlatList.prototype, 'scrollToOffset').mockReturnValue();
  const { rerender } = render(view('title', 100), { wrapper: OnPhone });
  const size = { width: 100, height: 300 };
  const nativeEvent = {
    contentOffset: { x: 0, y: 150 },
    contentSize: size,
    layoutMeasurement: size,
  };
  // At 150 the list is halfway through the second row, which spans 100 to 200. In the doubled
  // width that row spans 200 to 400, and its middle is 300.
  fireEvent.scroll(screen.getByText('A'), { nativeEvent });
  rerender(view('title', 200));
  expect(scrollTo).toHaveBeenCalledWith({ offset: 300, animated: false });
  scrollTo.mockClear();
  // A new order resets the noted position to 0, so the next change of width has nothing to
  // restore.
  rerender(view('added', 200));
  rerender(view('added', 100));
  expect(scrollTo).not.toHaveBeenCalled();
});
