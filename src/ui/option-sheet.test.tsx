/*
 * Opens an option sheet on a small page and checks what runs after it closes, and when. Each
 * callback notes its name with the number of open overlays, so 'lent 0' means that it ran with no
 * sheet left. Time is moved by hand.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { notify } from '@/capsule';
import { moveScopeEpoch } from '@/lib/scope';

import { OnPhone } from '../../tests/support/on-phone';
import { overlayCount } from './overlay';
import { type OptionSheetSpec, useOptionSheet } from './option-sheet';

beforeEach(() => jest.useFakeTimers());

function Page() {
  const { show, close, element } = useOptionSheet();
  return (
    <>
      <Text onPress={() => show(SPEC)}>open</Text>
      <Text onPress={close}>leave</Text>
      {element}
    </>
  );
}
const said: string[] = [];
/**
 * The count is read when the callback runs, not when `SPEC` is built.
 */
const say = (text: string) => () => void said.push(`${text} ${overlayCount()}`);
const SPEC: OptionSheetSpec = {
  title: 'Where is it?',
  options: [{ label: 'Lent', onPress: say('lent') }, { label: 'Lost' }],
  onCancel: say('cancelled'),
};

const tap = (text: string) => fireEvent.press(screen.getByText(text));

// The late tap on "Lost" must not replace the first choice. If the page itself closes the sheet,
// not even `onCancel` runs.
test.each<[string, () => void, string[]]>([
  ['a choice, and a late tap', () => ['Lent', 'Lost'].forEach(tap), ['lent 0']],
  ['no choice', () => fireEvent.press(screen.getAllByLabelText('取消').at(-1)!), ['cancelled 0']],
  ['closed by the page', () => tap('leave'), []],
])('what follows waits until the sheet is gone: %s', (_, leave, heard) => {
  said.length = 0;
  render(<Page />, { wrapper: OnPhone });
  tap('open');
  expect(overlayCount()).toBe(1);
  leave();
  expect(said).toEqual([]);
  // Two steps, each in its own `act`, let React render what the first 900 ms brought about before
  // the rest pass.
  for (const ms of [900, 100]) act(() => jest.advanceTimersByTime(ms));
  expect(said).toEqual(heard);
  expect(screen.queryByText('Lent')).toBeNull();
});

// `said` is not emptied between the rounds: the first adds 'lent 0', and the second, after the
// scope has moved, must add nothing.
test('a choice counts although the page leaves at once, but not in the next family', () => {
  said.length = 0;
  for (const leaveFamily of [() => undefined, moveScopeEpoch]) {
    render(<Page />, { wrapper: OnPhone });
    tap('open');
    tap('Lent');
    leaveFamily();
    screen.unmount();
    act(() => jest.advanceTimersByTime(1000));
    expect(said).toEqual(['lent 0']);
  }
});

test('a failure is told also where a sheet can only be left', () => {
  render(<Page />, { wrapper: OnPhone });
  tap('open');
  act(() => notify('Not sent', { tone: 'error', inbox: false }));
  // Until then, the button in its place can still be tapped.
  act(() => jest.advanceTimersByTime(500));
  expect(screen.getByLabelText('Not sent')).toBeTruthy();
});
