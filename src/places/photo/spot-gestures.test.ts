/*
 * Drives `spotGestures` without a screen, by calling its responder callbacks in the order of a
 * real touch and comparing what the handlers were asked. The photo is 200 by 400 pixels, so the
 * fractions that go in and out can be written as whole pixels. The table covers single gestures
 * from touch to release; the last test covers the long press and a touch that is taken away.
 */
import { type GestureResponderEvent, type PanResponderGestureState } from 'react-native';

import { type PhotoSpot, type SpotAsks, spotGestures } from './spot-gestures';

const PHOTO = { w: 200, h: 400 };
const spot = (id: string, x: number, y: number, w: number, h: number): PhotoSpot => ({
  id,
  label: id,
  region: { x: x / 200, y: y / 400, w: w / 200, h: h / 400 },
});
/**
 * The two overlap from 100, 280 to 120, 300, so a touch at 110, 290 hits both, and the later one
 * in the list counts as the upper.
 */
const LOW = spot('low', 20, 200, 100, 100);
const HIGH = spot('high', 100, 280, 60, 60);

interface Setting {
  edits?: boolean;
  selectedId?: string | null;
  lastSize?: { w: number; h: number } | null;
}

/** A photo that records the calls of its handlers, with all places in pixels. */
function photo({ edits = true, selectedId = null, lastSize = null }: Setting = {}) {
  const asked: unknown[] = [];
  // Rounding removes the small errors of dividing and multiplying again.
  const px = ({ x, y, w, h }: { x: number; y: number; w: number; h: number }) =>
    [x * 200, y * 400, w * 200, h * 400].map(Math.round);
  const asks: Required<SpotAsks> = {
    onSelect: (id) => asked.push(['select', id]),
    onCreate: (region) => asked.push(['create', ...px(region)]),
    onChange: (id, region) => asked.push(['change', id, ...px(region)]),
    onLongPress: (id, { x, y }) => asked.push(['hold', id, x, y]),
    onTapWithoutSize: () => asked.push(['no size']),
  };
  // The handlers only record, so `selectedId` stays as given even after a select.
  const on = { edits, photo: PHOTO, spots: [LOW, HIGH], selectedId, lastSize, ...asks };
  const shown: unknown[] = [];
  const gestures = spotGestures(
    () => on,
    (moving) => shown.push(moving && [moving.id, ...Object.values(moving.box).map(Math.round)]),
  );
  // The callbacks read only `dx` and `dy` of the state, so the rest can be missing.
  const by = (dx: number, dy: number) => ({ dx, dy }) as PanResponderGestureState;
  const event = {} as GestureResponderEvent;
  const touch = {
    down: (locationX: number, locationY: number) =>
      gestures.onPanResponderGrant!(
        { nativeEvent: { locationX, locationY } } as GestureResponderEvent,
        by(0, 0),
      ),
    move: (dx: number, dy: number) => gestures.onPanResponderMove!(event, by(dx, dy)),
    up: (dx = 0, dy = 0) => gestures.onPanResponderRelease!(event, by(dx, dy)),
    lost: () => gestures.onPanResponderTerminate!(event, by(0, 0)),
  };
  return { asked, shown, touch };
}

type Way = [x: number, y: number, dx: number, dy: number];
/**
 * 40 by 20 pixels in this photo.
 */
const SIZE = { w: 0.2, h: 0.05 };

// Each row has a setting, the touch's start and its travel, and the expected calls. A travel of 6
// still counts as a tap. In the first resize, the touch is about 7 pixels from the corner at 20,
// 200; moving 300 to the right would pass the right edge at 120, so the left one stops at 102 and
// leaves the smallest width, 18.
test.each<[string, Setting, Way, unknown[]]>([
  ['a box that is large enough becomes a spot', {}, [30, 30, 18, 18], [['create', 30, 30, 18, 18]]],
  ['a smaller one does not', {}, [30, 30, 18, 17], []],
  ['it ends at the photo', {}, [150, 20, 99, -99], [['create', 150, 0, 50, 20]]],
  ['a tap selects the upper of two spots', {}, [110, 290, 6, 0], [['select', 'high']]],
  ['the selected one wins', { selectedId: 'low' }, [105, 284, 0, 0], [['select', 'low']]],
  [
    'a tap beside it only lets it go',
    { selectedId: 'low', lastSize: SIZE },
    [10, 10, 0, 0],
    [['select', null]],
  ],
  [
    'a tap places a spot like the last',
    { lastSize: SIZE },
    [100, 100, 0, 0],
    [['create', 80, 90, 40, 20]],
  ],
  ['wholly within the photo', { lastSize: SIZE }, [199, 2, 0, 0], [['create', 160, 0, 40, 20]]],
  ['of an unknown size there is none', {}, [10, 10, 0, 0], [['select', null], ['no size']]],
  [
    'a spot moves, up to the border',
    {},
    [40, 220, -99, 9],
    [
      ['select', 'low'],
      ['change', 'low', 0, 209, 100, 100],
    ],
  ],
  [
    'a corner resizes, and leaves a rest',
    { selectedId: 'low' },
    [25, 195, 300, 10],
    [['change', 'low', 102, 210, 18, 90]],
  ],
  [
    'its lower right one too',
    { selectedId: 'high' },
    [165, 345, 99, 99],
    [['change', 'high', 100, 280, 100, 120]],
  ],
  ['who may not edit selects', { edits: false }, [110, 290, 0, 0], [['select', 'high']]],
  ['and draws nothing', { edits: false }, [30, 30, 50, 50], []],
])('%s', (_, setting, [x, y, dx, dy], expected) => {
  const { asked, shown, touch } = photo(setting);
  touch.down(x, y);
  touch.move(dx, dy);
  touch.up(dx, dy);
  expect(asked).toEqual(expected);
  // Whatever the gesture was, the moving box must be gone at its end.
  expect(shown.at(-1)).toBe(null);
});

test('a spot that is held asks once, and does nothing more when it is let go', () => {
  // Needed before the first touch, which starts the long press timer.
  jest.useFakeTimers();
  const { asked, touch } = photo();
  touch.down(40, 220);
  jest.advanceTimersByTime(450);
  touch.move(50, 50);
  touch.up(50, 50);
  // This touch travels 7 pixels before the time is up, so it selects the spot and stops the timer.
  // Losing it then drops the move without a change.
  touch.down(40, 220);
  touch.move(7, 0);
  jest.advanceTimersByTime(450);
  touch.lost();
  expect(asked).toEqual([
    ['hold', 'low', 120, 200],
    ['select', 'low'],
  ]);
});
