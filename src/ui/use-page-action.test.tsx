/*
 * Runs `usePageAction` for two screens at once and reads the capsule's state after changes of
 * props or focus. Both pass the key `book`, so only the hook's suffix tells them apart.
 */
import { renderHook } from '@testing-library/react-native';

import { getCapsuleState } from '@/capsule';

import { type PageActionSpec, usePageAction } from './use-page-action';

let mockFocused = true;
jest.mock('expo-router', () => ({ useIsFocused: () => mockFocused }));

const screen = (spec: Partial<PageActionSpec>) =>
  renderHook(
    (props: Partial<PageActionSpec>) =>
      usePageAction({ key: 'book', label: 'Read', onPress: () => undefined, ...props }),
    { initialProps: spec },
  );
const action = () => getCapsuleState().action;

test('the capsule offers what the screen in front says, and a tap runs its newest function', () => {
  const lower = screen({});
  const taps: string[] = [];
  const upper = screen({ label: 'Log', dismiss: { label: '', onPress: () => undefined } });
  // The mock is read on render, so only `lower` loses the focus here.
  mockFocused = false;
  lower.rerender({});
  expect(action()).toMatchObject({ label: 'Log', icon: 'scan', dismiss: null });

  mockFocused = true;
  const before = action();
  upper.rerender({ label: 'Log', onPress: () => void taps.push('new') });
  // `onPress` is no dependency of the effect, so the action stays the same object, and the tap
  // finds the new function through `latest`.
  expect(action()).toBe(before);
  action()?.onPress();
  expect(taps).toEqual(['new']);

  upper.rerender({ label: '' });
  expect(action()).toBeNull();
  lower.rerender({});
  expect(action()?.label).toBe('Read');
  lower.unmount();
  expect(action()).toBeNull();
});
