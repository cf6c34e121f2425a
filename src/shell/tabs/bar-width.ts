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

/**
 * A phone may report 24.000002 for a width of 24, depending on where the label stands. Rounded up to
 * 25, it would move the label, which would make it 24 again, and so on without end.
 */
export const wholeWidth = (measured: number): number => Math.ceil(measured - 0.01);

export const itemWidth = (labelWidth: number, padding: number): number =>
  Math.max(GLYPH_SIZE, labelWidth) + 2 * padding;
