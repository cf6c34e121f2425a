/*
 * Builds the styles that the capsule's parts share, from the theme's colours, shadows and scheme.
 * The main pill and the segment are shaped to read as one: the segment is square where it meets
 * the pill and takes the pill's radius on its outer side. Sizes that animate, such as the
 * segment's width, are set by the components on top of these styles.
 */
import { LIGHT, whiteA } from '@/constants/palette';
import { contrastEdge } from '@/platform/browser-styles';

import { CapsuleHeight, Font, themedStyles } from '../theme';
import { PILL_RADIUS, SPLIT_RADIUS } from './motion';

/** At least this much stays free at both sides of the capsule. */
export const CAPSULE_MARGIN = 16;

export const useCapsuleStyles = themedStyles((c, shadows, scheme) => {
  // The layout of a pill without its surface, so that the surface can also be drawn apart, as
  // `pillSkin`. A line of text needs 23 + 2 × 10 = 43 in height; `minHeight` raises that to the
  // capsule's height where this is more, and still lets the pill grow.
  const pillBox = {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 9,
    minHeight: CapsuleHeight,
    paddingVertical: 10,
    paddingHorizontal: 18,
  } as const;
  // Fills the parent without taking room in its layout. The old segment icon needs this to fade
  // out right over the new one.
  const cover = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;
  // In the dark scheme, the segment's shadow would fall on the light pill beside it.
  const besidePill = scheme === 'light' ? shadows.capsule : { boxShadow: 'none' };
  // Without this edge the dark pill would melt into a dark card below it. Over anything light, the
  // edge can't be seen.
  const edge = {
    outlineWidth: scheme === 'light' ? 1 : 0,
    outlineStyle: 'solid',
    outlineColor: whiteA(0.35),
  } as const;
  // `splitMain` and `label` may shrink, so a long text gives way to the segment beside it.
  // `segBox` clips its icon while the segment's width is still growing from 0. The label's
  // `fontSize` of 17 has to match `FONT_SIZE` in scene.ts, with which notices are measured and
  // cut.
  return {
    host: { position: 'absolute', left: 0, right: 0, alignItems: 'center', zIndex: 20 },
    hostFade: { alignSelf: 'stretch', alignItems: 'center' },
    row: {
      flexDirection: 'row',
      alignItems: 'flex-end',
      marginHorizontal: CAPSULE_MARGIN,
      gap: 10,
    },
    splitRow: { flexDirection: 'row', alignItems: 'stretch', flexShrink: 1 },
    splitMain: { flexShrink: 1 },
    segBox: {
      flex: 1,
      minHeight: CapsuleHeight,
      overflow: 'hidden',
      alignItems: 'center',
      justifyContent: 'center',
      borderTopLeftRadius: SPLIT_RADIUS,
      borderBottomLeftRadius: SPLIT_RADIUS,
      borderTopRightRadius: PILL_RADIUS,
      borderBottomRightRadius: PILL_RADIUS,
      ...besidePill,
      ...contrastEdge,
    },
    besidePill,
    segOver: { position: 'absolute', right: 0, bottom: 0, zIndex: 1 },
    segIconOld: { ...cover, alignItems: 'center', justifyContent: 'center' },
    pillBox,
    pillSkin: { ...cover, borderRadius: PILL_RADIUS, ...shadows.capsule, ...contrastEdge },
    pill: { ...pillBox, borderRadius: PILL_RADIUS, ...shadows.capsule },
    pillDark: { backgroundColor: c.chrome, ...edge },
    pillLight: {
      backgroundColor: LIGHT.surface,
      boxShadow: '0px 6px 12px rgba(36,27,14,0.28)',
    },
    pillAccent: { backgroundColor: c.accent },
    label: {
      flexShrink: 1,
      fontSize: 17,
      lineHeight: 23,
      fontFamily: Font.semibold,
      color: c.onChrome,
    },
    chevron: {
      width: 24,
      height: 24,
      borderRadius: 12,
      alignItems: 'center',
      justifyContent: 'center',
    },
    untouchable: { pointerEvents: 'none' },
    pressed: { transform: [{ scale: 0.97 }] },
    disabled: { opacity: 0.45 },
  };
});
