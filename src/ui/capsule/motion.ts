import { Easing } from 'react-native-reanimated';

/** How long a glyph or label rests before it starts to change. */
export const SWAP_DELAY_MS = 140;
/** The same for a label that was taken over from the last capsule. */
export const SETTLE_MS = 280;
/** How long a busy glyph takes to complete its last turn. */
export const SPIN_SETTLE_MS = 340;
export const SPIN_PERIOD_MS = 1100;
export const GLYPH_SHRINK_MS = 110;
/** Callers that hide a side segment before they submit, close or leave wait this long. */
export const SPLIT_LEAVE_MS = 220;
export const LIFT_MS = 280;
export const FADE_IN_MS = 200;
export const FADE_OUT_MS = 140;

export const liftEasing = Easing.out(Easing.cubic);
export const LIFT = { duration: LIFT_MS, easing: liftEasing };

/**
 * Reanimated's own springs are four times as heavy, and swing. With this threshold a spring counts
 * as at rest once nobody sees it move, so that whatever waits for its end can begin.
 */
const LIGHT_SPRING = { mass: 1, energyThreshold: 1e-6 };
export const POP_SPRING = { stiffness: 427, damping: 24.6, ...LIGHT_SPRING };
export const ACCESSORY_POP_SPRING = { stiffness: 470, damping: 28.8, ...LIGHT_SPRING };
export const ACCESSORY_SHRINK_SPRING = { stiffness: 470, damping: 43.2, ...LIGHT_SPRING };
export const ACCESSORY_SLOT_SPRING = { stiffness: 342, damping: 36.9, ...LIGHT_SPRING };
export const SPLIT_SPRING = { stiffness: 363, damping: 38.1, ...LIGHT_SPRING };
export const SPLIT_SPRING_UI = {
  stiffness: 190,
  damping: 26,
  overshootClamping: true,
  ...LIGHT_SPRING,
};

/** The segment that splits off the pill's right side. */
export const SEG_W = 46;
export const SEG_GAP = 3;
/** How far outside the segment a tap still counts. It doesn't reach over the pill. */
export const SEG_SLOP = { top: 6, right: 6, bottom: 6, left: SEG_GAP };
export const SPLIT_RADIUS = 0;
export const PILL_RADIUS = 27;
