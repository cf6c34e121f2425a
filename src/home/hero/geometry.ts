import { CapsuleGap, CapsuleHeight, NavBarBottomGap, NavBarHeight } from '@/constants/metrics';
import { isLowWindow } from '@/ui/use-low-window';

import { type Decor } from '../decor/decor';
import { type DecorFrame, navLayersReach } from '../decor/place';

const GAP = 16;

export const HERO_PILL_H = 44;
export const HERO_HEADER_H = 100;
/** From the top of the header to the top of the ring. */
const HERO_RING_OFFSET = HERO_HEADER_H + GAP;
/** The height of the hero without the ring. */
export const HERO_FIXED_H = HERO_HEADER_H + 2 * GAP + HERO_PILL_H;
/** With less room than this for the ring, the book pane rests wholly below the page. */
export const HERO_RING_MIN = 170;
const RING_LEAST = 120;
const RING_MOST = 272;
/** The width that a whole greeting takes beside the ring, with its margins. */
const BESIDE_RING = 250;

/**
 * How far the book pane, at rest, reaches above the tab bar. The books don't show on this strip, but
 * a tap on it brings them up.
 */
const PEEK = 58;

/** All in points of the home tab's page. */
export interface HeroGeometry {
  /** The header and the pills stand beside the ring: a low page hasn't room for all three. */
  isWide: boolean;
  headerTop: number;
  pillsTop: number;
  ringD: number;
  /** How far the book pane travels between its rest and its open place. */
  shift: number;
  decorFrame: DecorFrame;
  ringOrigin: { x: number; y: number };
}

interface PageSize {
  pageH: number;
  winW: number;
  insets: { top: number; bottom: number };
}

/**
 * Puts the ring between `top` and `bottom`, and the header and the pills on either side of it. Two
 * pills below each other are as high as the header.
 */
function besideRing(top: number, bottom: number, ringD: number) {
  const ringTop = Math.max(top, (top + bottom - ringD) / 2);
  const headerTop = ringTop + (ringD - HERO_HEADER_H) / 2;
  return { headerTop, ringTop, pillsTop: headerTop, pillsBottom: headerTop + HERO_HEADER_H };
}

export function heroGeometry({ pageH, winW, insets }: PageSize, decor: Decor): HeroGeometry {
  const navTop = pageH - (Math.max(insets.bottom, 8) + NavBarBottomGap - 8 + NavBarHeight);
  const capsuleTop = navTop - CapsuleGap - CapsuleHeight;
  const topLimit = insets.top + 56;
  const paneRest = navTop - PEEK;
  const heroFloor = paneRest - 10;
  const peeks = heroFloor - topLimit - HERO_FIXED_H >= HERO_RING_MIN;
  const docksLow = decor.pillsDock === 'capsule';

  const freeBottom = peeks ? heroFloor : capsuleTop - 14;
  const bottom = docksLow
    ? Math.min(capsuleTop - 16, navTop - navLayersReach(decor) - 8)
    : freeBottom;
  const room = bottom - topLimit - HERO_FIXED_H;
  // The hero also has to end above the capsule, which may begin above `bottom`.
  const clearBottom = Math.min(bottom, capsuleTop - 8);
  const clearRoom = clearBottom - topLimit - HERO_FIXED_H;
  const ringCap = Math.round(Math.min(winW * 0.68, RING_MOST));
  const wideTop = insets.top + GAP;
  const isTooLow = clearRoom < RING_LEAST && winW > pageH;
  // If the page is too low for any other order, the greeting may be cut off beside the ring.
  const wideRoom = Math.min(capsuleTop - 8 - wideTop, winW - (isTooLow ? 0 : 2 * BESIDE_RING));
  const isWide = isTooLow || (isLowWindow(winW, pageH) && wideRoom > clearRoom);
  const ringD = Math.max(RING_LEAST, Math.min(ringCap, isWide ? wideRoom : clearRoom));

  const aroundRing = () => {
    const headerTop = topLimit + Math.max(0, Math.min((room - ringD) / 2, clearRoom - ringD));
    const pillsBottom = docksLow ? bottom : headerTop + HERO_FIXED_H + ringD;
    const pillsTop = pillsBottom - HERO_PILL_H;
    return { headerTop, ringTop: headerTop + HERO_RING_OFFSET, pillsTop, pillsBottom };
  };
  const place = isWide ? besideRing(wideTop, clearBottom, ringD) : aroundRing();
  const { headerTop, ringTop, pillsTop, pillsBottom } = place;
  const ringOrigin = { x: (winW - ringD) / 2, y: ringTop };
  return {
    isWide,
    headerTop,
    pillsTop,
    ringD,
    ringOrigin,
    shift: (peeks ? paneRest : pageH) - insets.top,
    decorFrame: {
      winW,
      pageH,
      headerTop,
      ringD,
      navTop,
      insetsTop: insets.top,
      ringCx: winW / 2,
      ringCy: ringOrigin.y + ringD / 2,
      pillsBottom,
    },
  };
}
