/*
 * Presses and types in a row whose value is held by a small owner, and compares what `onChange`
 * was given, in order. Fake timers set the time between two taps.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';

import { StepperRow } from './stepper-row';

// The clock must not start near 0: the row's last tap is 0 at first, so a single tap would pass
// for the second of two.
beforeEach(() => jest.useFakeTimers({ now: 10_000 }));

const heard: number[] = [];
function Row({ first, min = 0, max = 20, step = 1 }: Record<string, number>) {
  const [value, setValue] = useState(first);
  const onChange = (next: number) => {
    heard.push(next);
    setValue(next);
  };
  return (
    <StepperRow
      label="Books"
      format={(n) => `${n} books`}
      typeable
      value={value}
      onChange={onChange}
      min={min}
      max={max}
      step={step}
    />
  );
}
const press = (name: string) => fireEvent.press(screen.getByLabelText(`Books ${name}`));
const type = (text: string) => {
  fireEvent.press(screen.getByText(/books/));
  // Less than the 300 ms within which two taps belong together.
  jest.advanceTimersByTime(250);
  fireEvent.press(screen.getByText(/books/));
  fireEvent.changeText(screen.getByLabelText('Books'), text);
};

beforeEach(() => void (heard.length = 0));

test('steps stay between the bounds', () => {
  render(<Row first={6} min={1} max={7} step={2} />);
  // 6 + 2 stops at 7, the second plus changes nothing and isn't reported, and 7 - 2 gives 5.
  ['＋', '＋', '−'].forEach(press);
  expect(heard).toEqual([7, 5]);
});

test.each<[string, string, () => void, number[]]>([
  ['too much', '25', () => fireEvent(screen.getByLabelText('Books'), 'submitEditing'), [20]],
  ['nothing', '', () => fireEvent(screen.getByLabelText('Books'), 'blur'), []],
  ['and a step on top', '9', () => press('＋'), [9, 10]],
  ['and the page is left', '1x2', () => screen.unmount(), [12]],
])('two quick taps let a number be typed: %s', (_, text, leave, changes) => {
  render(<Row first={4} />);
  type(text);
  act(leave);
  expect(heard).toEqual(changes);
});
