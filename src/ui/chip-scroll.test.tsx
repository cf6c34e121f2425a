/*
 * Plays the layout events of a chip row by hand, since nothing is measured in the test, and checks
 * where the row scrolls.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ScrollView } from 'react-native';

import { ChipScroll } from './chip-scroll';
import { FilterChip } from './filter-chip';

test('the chosen chip stays in view when one before it grows, whose row tells its size later', () => {
  render(
    <ChipScroll>
      <FilterChip label="Not logged" active onPress={() => {}} />
    </ChipScroll>,
  );
  const row = screen.UNSAFE_getByType(ScrollView);
  const scrollTo = jest.spyOn(row.instance, 'scrollTo').mockImplementation(() => {});
  const chip = screen.getByRole('button');
  const lay = (element: typeof chip, x: number, width: number) =>
    fireEvent(element, 'layout', { nativeEvent: { layout: { x, width, y: 0, height: 40 } } });
  act(() => lay(row, 0, 390));
  fireEvent(row, 'contentSizeChange', 500, 40);
  lay(chip, 370, 100);
  // The row ends at 500 and shows 390, so 110 is as far as it can scroll.
  expect(scrollTo).toHaveBeenLastCalledWith({ x: 110, animated: true });
  fireEvent.scroll(row, { nativeEvent: { contentOffset: { x: 110, y: 0 } } });

  // The chip now ends at 510, past the visible edge at 500. The row can reach 150 only after its
  // new size of 540 is known.
  lay(chip, 410, 100);
  fireEvent(row, 'contentSizeChange', 540, 40);
  expect(scrollTo).toHaveBeenLastCalledWith({ x: 150, animated: true });
});
