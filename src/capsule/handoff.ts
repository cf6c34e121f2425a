import { type CapsuleGlyphName, type SegIconName } from './types';

/**
 * This module keeps the look of the capsule last on screen. The next capsule can start with that
 * look when it mounts, so that the pill changes smoothly instead of jumping.
 */
export interface CapsuleRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

const last = {
  rect: null as CapsuleRect | null,
  label: null as string | null,
  glyph: null as CapsuleGlyphName | null,
  badge: 0,
  seg: null as SegIconName | null,
  hostHidden: false,
  lift: null as number | null,
};

export const getCapsuleRect = () => last.rect;
export const setCapsuleRect = (rect: CapsuleRect | null) => void (last.rect = rect);

export const getCapsuleLabel = () => last.label;
export const setCapsuleLabel = (label: string | null) => void (last.label = label);

export const getCapsuleGlyph = () => last.glyph;
export const setCapsuleGlyph = (glyph: CapsuleGlyphName | null) => void (last.glyph = glyph);

export const getCapsuleBadge = () => last.badge;
export const setCapsuleBadge = (badge: number) => void (last.badge = badge);

export const getCapsuleSeg = () => last.seg;
export const setCapsuleSeg = (seg: SegIconName | null) => void (last.seg = seg);

/** Whether the page's own capsule comes back once a sheet has gone. */
export const capsuleWillReturn = () => !last.hostHidden;
export const setCapsuleHostHidden = (hidden: boolean) => void (last.hostHidden = hidden);

export const setCapsuleHandoffLift = (lift: number | null) => void (last.lift = lift);
export const getCapsuleHandoffLift = () => last.lift;
/** Returns how high the last floating capsule stood, and forgets it. */
export function takeCapsuleHandoffLift(): number | null {
  const { lift } = last;
  last.lift = null;
  return lift;
}

/** After this the next capsule appears afresh, instead of changing from the last one's look. */
export function forgetCapsuleLook(): void {
  last.label = null;
  last.glyph = null;
  last.badge = 0;
  last.seg = null;
}
