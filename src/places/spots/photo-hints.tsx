/*
 * Chooses which words lie over the photo from the state of the spot layer, and holds no state
 * itself. A tip outranks the prompt for picking, and both appear at the top through `Tip`. Users
 * who can edit also get a coach box while the picture has no spots, or a line at the bottom once
 * there are some. The words let touches through, so the photo beneath still gets them.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { blackA, DARK, WHITE, whiteA } from '@/constants/palette';
import { Text } from '@/ui/text';
import { Font, Radius } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type SpotLayer } from './use-spot-layer';

/** How far below the safe area the words over the photo begin. */
export const BELOW_HEAD = 64;

/** A few words over the photo: what has happened, or what a finger can do there. */
export function PhotoHints({ layer }: { layer: SpotLayer }) {
  const { shelfSpots: t } = useStrings();
  const insets = useSafeAreaInsets();
  // The coach box is placed by the window's height: at 800, its top edge is at 368.
  const { height } = useWindowDimensions();
  const { tip, picks, canEdit, picture, selected, state } = layer;
  // Without a picture there is nothing to explain, and with a selected spot the prompts would no
  // longer fit, so only a tip is still shown.
  if (!picture || selected) return tip ? <Tip text={tip} /> : null;
  // Separates the two hints for editors: the coach box needs a picture without spots, the tap hint
  // one with spots. The tap hint also waits for `lastSize`, as a tap on an empty place takes its
  // size from there, and gives way to a tip.
  const hasSpots = picture.spots.length > 0;
  // The hint stands above the button at the bottom, if there is one.
  const above = picks ? 108 : layer.removePicture ? 64 : 28;
  // The prompt asks the user to choose a spot, so it is left out when the picture has none.
  const said = tip ?? (picks && hasSpots ? t.pickPrompt : null);
  return (
    <>
      {said && <Tip text={said} />}
      {canEdit && !hasSpots && (
        <View style={[s.middle, { top: height * 0.46 }]}>
          <View style={s.coach}>
            <View style={s.glyph} />
            <Text style={s.coachText}>{t.coachTitle}</Text>
          </View>
        </View>
      )}
      {canEdit && hasSpots && state.lastSize && !tip && (
        <Text style={[s.tap, { bottom: insets.bottom + above }]}>{t.tapHint}</Text>
      )}
    </>
  );
}

/**
 * The alert role lets screen readers announce the text when it appears. With a top inset of 50, it
 * begins at 50 + 64 = 114.
 */
function Tip({ text }: { text: string }) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[s.middle, { top: top + BELOW_HEAD }]}>
      <Text accessibilityRole="alert" style={s.tip}>
        {text}
      </Text>
    </View>
  );
}

/**
 * `middle` and `tap` ignore touches, as they span nearly the full width and would otherwise block
 * the photo. `overflow: 'hidden'` on `tip` makes the background follow the rounded corners.
 */
const s = StyleSheet.create({
  middle: {
    position: 'absolute',
    left: 24,
    right: 24,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  tip: {
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: 18,
    overflow: 'hidden',
    backgroundColor: blackA(0.7),
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: WHITE,
    textAlign: 'center',
  },
  coach: {
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 24,
    paddingVertical: 18,
    borderRadius: Radius.card,
    backgroundColor: blackA(0.72),
  },
  glyph: {
    width: 30,
    height: 24,
    borderWidth: 2,
    borderStyle: 'dashed',
    borderRadius: 5,
    borderColor: DARK.accent,
  },
  coachText: {
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: WHITE,
    textAlign: 'center',
  },
  tap: {
    position: 'absolute',
    left: 24,
    right: 24,
    pointerEvents: 'none',
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: whiteA(0.86),
    textAlign: 'center',
  },
});
