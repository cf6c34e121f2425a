/*
 * Checks that the highlight moves to the new weekday when the app returns to the front, without
 * rendering the week anew from outside.
 */
import { act, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';

import { setClock } from '../../../../tests/support/clock';
import { WeekBars } from './week-bars';

/**
 * The prefix "mock" lets the hoisted jest.mock factory use this variable.
 */
let mockWake: (active: boolean) => void;
jest.mock('@/platform/app-state', () => ({
  onAppActive(listener: (active: boolean) => void) {
    mockWake = listener;
    return () => undefined;
  },
}));

const bars = Array.from({ length: 7 }, () => ({ count: 0, minutes: 0 }));
/**
 * Hidden elements are included, since days without readings are hidden from accessibility.
 */
const fontOf = (letter: string) =>
  StyleSheet.flatten(screen.getByText(letter, { includeHiddenElements: true }).props.style)
    .fontFamily;

test('a week that stays open over night shows the new day as today', () => {
  setClock('2026-12-25T09:00:00');
  render(<WeekBars bars={bars} />);
  const ofToday = fontOf('五');
  expect(fontOf('六')).not.toBe(ofToday);

  setClock('2026-12-26T09:00:00');
  act(() => mockWake(true));
  expect([fontOf('五'), fontOf('六')]).toEqual([fontOf('日'), ofToday]);
});
