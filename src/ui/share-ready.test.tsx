/*
 * Runs the gate and the image hook together on fake timers, with the gate handed over through the
 * context as a card does it.
 */
import { act, renderHook } from '@testing-library/react-native';
import { type ReactNode } from 'react';

import { ShareReadyContext, useShareImageReady, useShareReadyGate } from './share-ready';

beforeEach(() => jest.useFakeTimers());

test('a card is shared once its pictures are there, and not later than 8 seconds after the last', () => {
  const { result: gate } = renderHook(useShareReadyGate);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <ShareReadyContext value={gate.current.gate}>{children}</ShareReadyContext>
  );
  const image = (key: string | null) =>
    renderHook(useShareImageReady, { wrapper, initialProps: key });
  expect(gate.current.ready).toBe(true);

  const cover = image('a');
  const lost = image('b');
  // An image without a key never joins the count.
  image(null);
  expect(gate.current.ready).toBe(false);
  // One image reports that it is done, the other leaves the screen; both ways lower the count.
  act(() => cover.result.current());
  act(() => lost.unmount());
  expect(gate.current.ready).toBe(true);

  // This key has loaded already, so only the new key 'c' starts another wait.
  cover.rerender('a');
  expect(gate.current.ready).toBe(true);
  cover.rerender('c');
  expect(gate.current.ready).toBe(false);
  act(() => jest.advanceTimersByTime(7900));
  expect(gate.current.ready).toBe(false);
  act(() => jest.advanceTimersByTime(200));
  expect(gate.current.ready).toBe(true);
});
