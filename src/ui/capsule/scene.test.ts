/*
 * Checks functions of the capsule by input and expected output, without drawing a component: how a
 * notice is cut, how a route becomes a page path, and how high the capsule stands. The last test
 * passes each hosting state into the next call, so the order of its steps matters.
 */
import { type Notice } from '@/capsule';

import { lineRoom } from './fit-one-line';
import { nextHosting, NOT_HOSTED } from './hosting';
import { capsuleBaseBottom, capsuleTabLift } from './placement';
import { noticeLook } from './scene';
import { plainRoute } from './taps';

const notice = (change: Partial<Notice>): Notice => ({
  id: 1,
  title: 'Saved',
  detail: null,
  tone: 'success',
  route: null,
  index: 0,
  total: 0,
  ...change,
});

test.each([
  ['short', notice({}), 'Saved', false],
  ['with a way on', notice({ route: '/book/1' }), 'Saved', true],
  [
    'too long',
    notice({ title: '给月亮讲故事的小狐狸今天回到了书架上' }),
    '给月亮讲故事的小狐…',
    true,
  ],
])('a notice that is %s', (_, said, text, chevron) => {
  expect(noticeLook(said, lineRoom(360, true))).toMatchObject({ text, chevron });
});

test.each([
  ['/(tabs)', '/'],
  ['/(tabs)/logs/', '/logs'],
  ['/book/7?from=inbox', '/book/7'],
])('%s is the page %s', (route, page) => expect(plainRoute(route)).toBe(page));

// At 10 the base still rests on its floor, 12 + 14 = 26, while the lift has a lower floor of 8 and
// so has already grown by 2.
test.each([
  [0, 26, 74],
  [10, 26, 76],
  [34, 48, 78],
])('with %i below, the capsule stands %i up and %i more over the tabs', (inset, base, lift) => {
  expect([capsuleBaseBottom(inset), capsuleTabLift(inset)]).toEqual([base, lift]);
});

test('the capsule leaves with its text, but gives way to a sheet at once and comes back from it', () => {
  const shown = nextHosting(NOT_HOSTED, { wanted: true, overlays: 0 });
  const away = nextHosting(shown, { wanted: false, overlays: 1 });
  expect(away).toMatchObject({ phase: 'gone', covered: true });
  const back = nextHosting(away, { wanted: true, overlays: 0 });
  expect(back).toMatchObject({ phase: 'shown', covered: true, turn: 2 });
  const leaving = nextHosting(back, { wanted: false, overlays: 0 });
  expect(leaving).toMatchObject({ phase: 'leaving', covered: false });
  // Wanted again before it is gone, the capsule keeps its turn. `StatusCapsule` uses the turn as
  // the key, so the same mounted capsule carries on.
  expect(nextHosting(leaving, { wanted: true, overlays: 0 })).toMatchObject({
    phase: 'shown',
    turn: 2,
  });
});
