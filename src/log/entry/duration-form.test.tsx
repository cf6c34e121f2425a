import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { currentStrings } from '@/strings';

import { DurationForm } from './duration-form';
import { type LogDraft } from './log-draft';

test('the minutes are told with each key, in digits of any script, and a barcode isn’t minutes', () => {
  let told: LogDraft | undefined;
  const tell = (draft: LogDraft) => void (told = draft);
  render(<DurationForm initialMinutes={7} onChange={tell} onSubmit={() => {}} />);
  const field = screen.getByLabelText(currentStrings().minutesPh);
  const minutesAfter = (text: string) => {
    let minutes: number | null | undefined;
    // Looks before React has finished, as Enter does when it is pressed at once.
    act(() => {
      fireEvent.changeText(field, text);
      minutes = told?.minutes;
    });
    return minutes;
  };
  expect(minutesAfter('45')).toBe(45);
  expect(minutesAfter('9799910100163')).toBeNull();
  expect(minutesAfter('４')).toBe(4);
  // If the field changed these, a Japanese keyboard would write them twice.
  expect(field.props.value).toBe('４');
  expect(minutesAfter('१५ min')).toBe(15);
  expect(field.props.value).toBe('15');
});
