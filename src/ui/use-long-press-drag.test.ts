/*
 * Drives `longPressDrag` without React or a real touch: the test calls the responder callbacks by
 * hand, and fake timers replace the wait after `pressOut`. `told` collects what both handlers
 * report, in order.
 */
import { type GestureResponderEvent, type PanResponderGestureState } from 'react-native';

import { longPressDrag } from './use-long-press-drag';

test('a drag begins with a long press, and ends once', () => {
  jest.useFakeTimers();
  const told: unknown[] = [];
  const drag = longPressDrag(
    () => ({
      onMove: (id, dx, dy) => told.push([id, dx, dy]),
      onEnd: (...end) => told.push(end) > 0,
    }),
    { begin: () => {}, move: () => {}, settle: () => {} },
  );
  const { callbacks: pan } = drag;
  const at = (pageX: number, pageY: number) =>
    [
      { nativeEvent: { pageX, pageY } } as GestureResponderEvent,
      {} as PanResponderGestureState,
    ] as const;
  expect(pan.onMoveShouldSetPanResponder!(...at(0, 0))).toBe(false);

  drag.start('a');
  drag.pressOut();
  // Nothing was granted within the whole claim time, so the drag ends as cancelled.
  jest.advanceTimersByTime(60);
  expect(told.splice(0)).toEqual([['a', true]]);

  drag.start('a');
  drag.pressOut();
  expect(pan.onMoveShouldSetPanResponderCapture!(...at(0, 0))).toBe(true);
  pan.onPanResponderGrant!(...at(10, 10));
  // The grant came first, so this wait must not cancel the second drag.
  jest.advanceTimersByTime(60);
  pan.onPanResponderMove!(...at(30, 15));
  pan.onPanResponderRelease!(...at(30, 15));
  // The release has already cleared the drag, so this adds no third entry.
  pan.onPanResponderTerminate!(...at(30, 15));
  expect(told).toEqual([
    ['a', 20, 5],
    ['a', false],
  ]);
});
