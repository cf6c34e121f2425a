/*
 * Checks the limits at which a sideways move changes the tab or goes back. The handlers are called
 * directly with made-up events, so nothing is rendered. A tab swipe is tested at two separate
 * points, the claim and the release, while a swipe back is played through as one whole touch.
 */
import { type GestureResponderEvent, type PanResponderGestureState } from 'react-native';

import { overlayBusy, overlayCount, pushOverlay } from './overlay';
import { swipeBack, tabSwipe } from './swipes';

const event = {} as GestureResponderEvent;
const gesture = (dx: number, dy = 0, vx = 0) => ({ dx, dy, vx }) as PanResponderGestureState;

// A claim needs more than 12 sideways and more than 1.5 times the vertical distance. For 9 down
// that is 13.5, so 13 fails and 14 passes; exactly 12 is still too short.
test.each([
  ['too steep', gesture(13, 9), false],
  ['flat enough', gesture(14, 9), true],
  ['too short', gesture(-12), false],
])('a move that is %s', (_, move, claimed) => {
  const swipe = tabSwipe(() => ({}));
  expect(swipe.onMoveShouldSetPanResponder!(event, move)).toBe(claimed);
  const close = pushOverlay();
  expect(swipe.onMoveShouldSetPanResponder!(event, move)).toBe(false);
  close();
});

// Past 48 the distance is enough by itself. Below that it takes more than 20 and a speed over 0.3,
// so 19 fails even at a speed of 2.
test.each([
  [gesture(-30, 0, -0.5), 'next'],
  [gesture(-30, 0, -0.2), null],
  [gesture(49), 'prev'],
  [gesture(19, 0, 2), null],
])('a tab swipe let go at %j goes to %s', (at, tab) => {
  const went: string[] = [];
  const go = (name: string) => () => void went.push(name);
  const swipe = tabSwipe(() => ({ onNext: go('next'), onPrev: go('prev') }));
  swipe.onPanResponderRelease!(event, at);
  expect(went).toEqual(tab ? [tab] : []);
});

describe('a swipe back', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  const run = (...moves: [x: number, y: number, fingers?: number][]) => {
    const said: (number | 'back')[] = [];
    const swipe = swipeBack(() => ({
      onBack: () => void said.push('back'),
      onDrag: (offset) => void said.push(offset),
    }));
    const at = ([pageX, pageY, fingers = 1]: (typeof moves)[0]) => {
      const touches = Array(fingers).fill({ pageX, pageY });
      return { nativeEvent: { touches, changedTouches: touches } } as GestureResponderEvent;
    };
    swipe.onTouchStartCapture(at([0, 0]));
    for (const move of moves) {
      // The speed is distance over clock time, so the step is fixed. From 13 to 44 in 100 ms is
      // 0.31, just fast enough; from 30 to 40 is 0.1, so the swipe is given up with a last offset
      // of 0.
      jest.advanceTimersByTime(100);
      swipe.onTouchMove(at(move));
    }
    swipe.onTouchEnd(at(moves.at(-1)!));
    return said;
  };

  test.each([
    [
      'far enough',
      [
        [30, 0],
        [50, 0],
      ],
      [30, 50, 'back'],
    ],
    [
      'short but fast',
      [
        [13, 0],
        [44, 0],
      ],
      [13, 44, 'back'],
    ],
    [
      'short and slow',
      [
        [30, 0],
        [40, 0],
      ],
      [30, 40, 0],
    ],
    [
      'first down, then right',
      [
        [5, 13],
        [90, 13],
      ],
      [],
    ],
    [
      'joined by a second finger',
      [
        [30, 0],
        [60, 0, 2],
        [90, 0],
      ],
      [30, 0],
    ],
  ] as [string, [number, number, number?][], (number | 'back')[]][])('%s', (_, moves, said) => {
    expect(run(...moves)).toEqual(said);
  });
});

test('a layer that closes counts once, and keeps the page quiet a moment longer', () => {
  jest.useFakeTimers();
  const [first, second] = [pushOverlay(), pushOverlay()];
  first();
  first();
  expect(overlayCount()).toBe(1);
  second();
  expect([overlayCount(), overlayBusy()]).toEqual([0, true]);
  jest.advanceTimersByTime(120);
  expect(overlayBusy()).toBe(false);

  pushOverlay()();
  // Setting the clock back an hour right after a close must not keep the page busy until it
  // catches up.
  jest.setSystemTime(Date.now() - 3_600_000);
  expect(overlayBusy()).toBe(false);
  jest.useRealTimers();
});
