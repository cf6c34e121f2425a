/*
 * Puts the styles that several insight cards share behind one themed hook. A component calls the
 * hook and hands the result to the card builders as their `s` argument, so the builders themselves
 * stay free of hooks. Colours come from the palette `c` and are never written out here, which lets
 * them follow the theme.
 */
import { Font, Radius, themedStyles } from '@/ui/theme';

/** Styles that the cards of the insights share. Most charts have styles of their own. */
export const useSectionStyles = themedStyles((c) => ({
  headText: { fontFamily: Font.regular, fontSize: 12, lineHeight: 24, color: c.ink3 },
  headFigure: { fontFamily: Font.bold, fontSize: 20, color: c.ink },
  foot: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 10 },
  footText: {
    flexShrink: 1,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 18,
    color: c.ink3,
  },
  rows: { gap: 11 },
  axis: { flexDirection: 'row', justifyContent: 'space-between', marginTop: -6 },
  axisText: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: c.ink3 },
  planTrack: { height: 8, borderRadius: 4, overflow: 'hidden', backgroundColor: c.track },
  planFill: { height: 8, borderRadius: 4, backgroundColor: c.accent },
  gapBox: { gap: 12, padding: 14, borderRadius: Radius.inner, backgroundColor: c.tintSoft },
  gapHead: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 10 },
  gapText: { flexShrink: 1, fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: c.ink },
  shuffle: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  shuffleText: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 18, color: c.accentText },
  list: { gap: 10 },
}));

/**
 * Derived from the hook, so a style added or renamed there reaches the types of the card builders
 * without a second edit.
 */
export type SectionStyles = ReturnType<typeof useSectionStyles>;
