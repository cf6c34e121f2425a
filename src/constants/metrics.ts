import { CLEAR_WIDTH } from './clear-width';

export const Radius = { card: 20, cardLg: 22, inner: 14, chip: 12, pill: 999, sheet: 30 };

export const Space = { page: 20, cardPad: 18, cardGap: 14, sectionGap: 22 };

const column = (maxWidth: number) =>
  ({ alignSelf: 'center', width: '100%', maxWidth, paddingHorizontal: Space.page }) as const;

/** Content that people read stands in the middle of a wide window, or its lines would be too long. */
export const Column = column(720);
/** The shelf's own column: covers use more of a wide window, up to a phone's notch. */
export const ShelfColumn = { ...column(1100), width: CLEAR_WIDTH } as const;

/** Room kept around cards in a scrolling row, so that their shadows are not cut off. */
export const ShadowBleed = 16;

export const ChipHeight = 32;

/** The tab bar's height as layouts reckon with it; the bar itself is slightly taller. */
export const NavBarHeight = 64;
export const NavBarBottomGap = 14;

export const CapsuleHeight = 54;
/** Between the tab bar and the capsule above it. */
export const CapsuleGap = 22;

/** The width of a book's cover as a share of its height. */
export const COVER_ASPECT = 0.72;
export const COVER_MAX_WIDTH = 800;
/** A photo is brought down to this width before a cover is cut out of it. */
export const PREP_MAX_WIDTH = 1600;
