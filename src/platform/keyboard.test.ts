/*
 * Sends a made-up keyboard event through `watchKeyboard` and checks which heights its listener
 * hears.
 */
import { Dimensions, Keyboard, type KeyboardEventListener } from 'react-native';

import { watchKeyboard } from './keyboard';

// With a window 800 high, an edge at 452 gives 800 - 452 = 348, not the reported 300. An edge at 0
// counts as unknown, so the height 336 is taken.
test.each([
  ['Android, whose height leaves out the navigation bar', 300, 452, 348],
  ['an iPhone', 336, 464, 336],
  ['an iPhone whose keyboard fades in', 336, 0, 336],
])('what stands above the keyboard clears all of it on %s', (_, height, screenY, covered) => {
  const window = { width: 360, height: 800, scale: 3, fontScale: 1 };
  jest.spyOn(Dimensions, 'get').mockReturnValue(window);
  const shows: KeyboardEventListener[] = [];
  jest.spyOn(Keyboard, 'addListener').mockImplementation((name, listener) => {
    if (name.endsWith('Show')) shows.push(listener);
    return { remove: () => {} } as ReturnType<typeof Keyboard.addListener>;
  });
  const heights: number[] = [];
  watchKeyboard((now) => heights.push(now));

  const endCoordinates = { height, screenY, screenX: 0, width: 360 };
  shows[0]!({ endCoordinates, duration: 0, easing: 'keyboard' });
  // The 0 comes from the call that `watchKeyboard` makes at once, before any event.
  expect(heights).toEqual([0, covered]);
});
