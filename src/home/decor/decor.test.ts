/*
 * Checks the decor rules without drawing anything: when schedules hold, which decor is picked,
 * when the next change is due, and where layers stand. The built-in decor is used as real data, so
 * changes to its dates or sizes can make these tests fail.
 */
import { DEFAULT_DECOR } from './builtin';
import { type Decor, type DecorLayer, layerOpacity, sameDecor } from './decor';
import { msToNextDecorChange, pickDecor } from './pick';
import { placeLayer } from './place';
import { type DecorSchedule, scheduleActive } from './schedule';

const DAY_MS = 86_400_000;

// Both end days of `days` belong to the range, but the end of `hours` doesn't: 05:59 holds and
// 06:00 no longer does. The moments carry no time zone, so they are read as local time.
test.each<[string, DecorSchedule | undefined, string, boolean]>([
  ['nothing said', {}, '2026-05-05T12:00', true],
  ['no month at all', { months: [] }, '2026-05-05T12:00', false],
  ['over New Year', { days: ['11-07', '02-03'] }, '2026-12-31T12:00', true],
  ['over New Year, last day', { days: ['11-07', '02-03'] }, '2027-02-03T23:59', true],
  ['over New Year, day after', { days: ['11-07', '02-03'] }, '2027-02-04T00:00', false],
  ['first day of a season', { days: ['05-05', '08-06'] }, '2026-05-05T00:00', true],
  ['last day of a season', { days: ['05-05', '08-06'] }, '2026-08-06T23:59', true],
  ['over midnight', { hours: ['22:00', '06:00'] }, '2026-05-05T05:59', true],
  ['over midnight, the end', { hours: ['22:00', '06:00'] }, '2026-05-05T06:00', false],
  ['no time between', { hours: ['09:00', '09:00'] }, '2026-05-05T09:00', false],
  ['before its first day', { from: '2026-06-01', months: [4] }, '2026-05-31T12:00', false],
])('a schedule with %s', (_, schedule, moment, holds) =>
  expect(scheduleActive(schedule, new Date(moment))).toBe(holds),
);

// 2028 is a leap year, so 366 days include 29 February. `Date` carries `1 + day` over into the
// later months. The ring ticks are missing from the result because they are `off`.
test('every day of a year has exactly one branch and the fox', () => {
  for (let day = 0; day < 366; day++) {
    const { layers } = pickDecor([DEFAULT_DECOR], new Date(2028, 0, 1 + day, 12));
    expect(layers.map(({ id }) => id.split('-')[0])).toEqual(['foliage', 'reading']);
  }
});

const layer: DecorLayer = {
  id: 'moon',
  source: 1,
  aspect: 1,
  w: 50,
  x: 0,
  y: 0,
  anchor: 'screenTop',
  slot: 'back',
  edge: 'left',
};
/**
 * Priority 1 beats the built-in decor's 0; `more` is spread last so that a test can override any
 * field.
 */
const theme = (id: string, more: Partial<Decor> = {}): Decor => ({
  id,
  priority: 1,
  pillsDock: 'ring',
  layers: [layer],
  ...more,
});
const past: DecorSchedule = { to: '2020-01-01' };
const NOON = new Date('2026-05-05T12:00');
/**
 * Picks for Chinese, so a layer marked `en` is left out.
 */
const picked = (...themes: Decor[]) => pickDecor([DEFAULT_DECOR, ...themes], NOON, 'zh').id;

// At equal priority the sort keeps the list's order, so `a` wins. A preview ignores its own
// schedule, but one whose layers are all filtered out still gives way to the next decor.
test('the service’s themes come before the usual decor, previews before them', () => {
  expect(picked(theme('a'), theme('b'))).toBe('a');
  expect(picked(theme('a'), theme('b', { priority: 5 }))).toBe('b');
  expect(picked(theme('a', { schedule: past }))).toBe('default');
  const preview = theme('new', { preview: true, schedule: past });
  expect(picked(theme('b', { priority: 5 }), preview)).toBe('new');
  expect(picked(theme('b'), { ...preview, layers: [{ ...layer, lang: 'en' }] })).toBe('b');
});

// Each pick makes a new decor object but keeps the same layer objects, and `sameDecor` compares
// layers by identity.
test('a pick that looks the same leaves the one before in place', () => {
  const later = new Date('2026-05-05T12:01');
  const first = pickDecor([DEFAULT_DECOR], NOON);
  expect(sameDecor(first, pickDecor([DEFAULT_DECOR], later))).toBe(true);
  expect(sameDecor(first, { ...first, pillsDock: 'capsule' })).toBe(false);
});

// From 22:00 to 06:00 is 8 hours, a third of a day. A schedule that goes by the day is looked at
// again at midnight, 6 hours after 18:00, even when its first day is long past.
test.each<[string, DecorSchedule | undefined, string, number | null]>([
  ['shortly before the hour', { hours: ['22:00', '06:00'] }, '2026-05-05T21:59:30', 30_000],
  ['at the hour itself', { hours: ['22:00', '06:00'] }, '2026-05-05T22:00', DAY_MS / 3],
  ['by the day', { from: '2026-01-01' }, '2026-05-05T18:00', DAY_MS / 4],
  ['at an hour that no clock shows', { hours: ['soon', '25:00'] }, '2026-05-05T18:00', null],
  ['never', undefined, '2026-05-05T18:00', null],
])('the next change %s', (_, schedule, moment, ms) =>
  expect(msToNextDecorChange([theme('a', { schedule })], new Date(moment))).toBe(ms),
);

describe('places', () => {
  const frame = {
    winW: 390,
    pageH: 844,
    insetsTop: 40,
    headerTop: 150,
    navTop: 760,
    pillsBottom: 600,
    ringCx: 195,
    ringCy: 400,
    ringD: 200,
  };
  const nav = { navInset: 20, capsuleW: 200, pagePad: 20 };
  // Taken by position, so the order of the built-in layers matters here.
  const [spring, , , , fox] = DEFAULT_DECOR.layers as DecorLayer[];

  // The header leaves 150 - 40 = 110 points, and `room` 1.5 makes that 165. This is less than the
  // wanted 216 and than 0.52 of the window, 202.8.
  test('the branch hangs from the top left, as large as the header allows', () =>
    expect(placeLayer(spring!, frame, nav)).toEqual({ left: 0, top: 20, width: 165, height: 165 }));

  // The offset is max(20, 20 - 4) = 20. Beside the capsule 195 - 100 - 20 - 8 = 67 points remain,
  // so the left edge is at 390 - 20 - 67 = 303. With the pills at 760 the free height is 0, and
  // the width falls below `minW`.
  test('the fox sits on the tab bar, clear of the capsule', () => {
    const box = placeLayer(fox!, frame, nav)!;
    expect(box).toMatchObject({ left: 303, width: 67 });
    expect(box.top + box.height).toBe(768);
    expect(placeLayer(fox!, frame, { ...nav, capsuleW: null })).toBeNull();
    expect(placeLayer(fox!, { ...frame, pillsBottom: 760 }, nav)).toBeNull();
  });

  // Half of the diameter 200 is a width of 100, and the centre moves right by 100: 195 + 100 - 50
  // = 245.
  test('what belongs to the ring grows with it', () =>
    expect(placeLayer({ ...layer, anchor: 'ring', w: 0.5, x: 0.5 }, frame, nav)).toEqual({
      left: 245,
      top: 350,
      width: 100,
      height: 100,
    }));
});

test('only what lies behind everything is dimmed in the dark', () => {
  const dimmed = { ...layer, darkOpacity: 0.72 };
  expect(layerOpacity(dimmed, true)).toBe(0.72);
  expect(layerOpacity({ ...dimmed, slot: 'overNav' }, true)).toBe(1);
});
