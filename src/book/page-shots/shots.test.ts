/*
 * Checks the plain functions behind the page photos: what comes next, when a set can be sent, in
 * which order it is sent, and where photos stand during a drag. Nothing is rendered, so short
 * strings serve as uris.
 */
import { moved } from '@/lib/moved';

import { gridOf, sentShots, shownSlot, standingOf, withPages } from './shots';

const corners = { x: 0, y: 0 };
const quad = [corners, corners, corners, corners] as const;
const cover = {
  uri: 'cut',
  rawUri: 'raw',
  rawWidth: 1,
  rawHeight: 1,
  quad: [...quad] as [typeof corners, typeof corners, typeof corners, typeof corners],
  sourceQuad: [...quad] as [typeof corners, typeof corners, typeof corners, typeof corners],
};

test('each kind of capture knows what is next and when it can be sent', () => {
  const pages = (count: number) => Array.from({ length: count }, (_, at) => `p${at}`);
  const empty = { pages: [], cover: null, colophon: null };
  expect(standingOf(empty, 'identify', 10)).toMatchObject({ next: 'cover', ready: false });
  const colophon = { ...empty, colophon: 'c' };
  expect(standingOf(colophon, 'identify', 10)).toMatchObject({ next: 'cover', ready: true });
  expect(standingOf({ ...empty, pages: pages(3) }, 'first', 10)).toMatchObject({ missing: 1 });
  expect(standingOf({ ...empty, pages: pages(4) }, 'box', 4)).toMatchObject({
    full: true,
    ready: true,
  });
  expect(withPages({ ...colophon, cover }, pages(12), 10).pages).toHaveLength(8);
});

test('the cover comes first, with its corners', () => {
  const shots = { pages: ['p'], cover, colophon: 'c' };
  const sent = sentShots(shots);
  expect(sent.uris).toEqual(['cut', 'c', 'p']);
  expect(sent.quads).toEqual([
    [
      [0, 0],
      [0, 0],
      [0, 0],
      [0, 0],
    ],
    null,
    null,
  ]);
  expect(sentShots({ ...shots, cover: null }).quads).toEqual([null, null]);
});

test('a carried photo lands where the others have made room', () => {
  // Slots lie 70 apart across and 90 down. Moving 900 down gives row 10 and slot 50, which is held
  // to the last photo's slot, 6.
  const grid = gridOf(340, 7);
  expect(grid.slotAt(0, 3 * (grid.cell + 10), 5)).toBe(3);
  expect(grid.slotAt(3, -900, 0)).toBe(0);
  expect(grid.slotAt(0, 0, 900)).toBe(6);
  const pages = [0, 1, 2, 3, 4];
  for (const [from, to] of [
    [0, 3],
    [3, 0],
  ] as const) {
    // From 0 to 3, `shown` is [3, 0, 1, 2, 4]. Read in the new order [1, 2, 3, 0, 4] it must count
    // up from 0, or photos would jump at the drop.
    const shown = pages.map((at) => (at === from ? to : shownSlot(at, from, to)));
    expect(moved(pages, from, to).map((page) => shown[page])).toEqual(pages);
  }
});
