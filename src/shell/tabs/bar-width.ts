const SIDE = 20;
export const BAR_PADDING = 6;
export const GLYPH_SIZE = 22;
const WIDEST = 30;
const NARROWEST = 12;

/** The room at each side of a label: as much as fits while the bar keeps off the window's sides. */
export function itemPadding(windowWidth: number, labelWidths: number[], count: number): number {
  if (labelWidths.length < count) return WIDEST;
  const labels = labelWidths.reduce((sum, width) => sum + Math.max(GLYPH_SIZE, width), 0);
  const room = windowWidth - 2 * SIDE - 2 * BAR_PADDING - labels;
  return Math.max(NARROWEST, Math.min(WIDEST, Math.floor(room / (2 * count))));
}

export const itemWidth = (labelWidth: number, padding: number): number =>
  Math.max(GLYPH_SIZE, labelWidth) + 2 * padding;
