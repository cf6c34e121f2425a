/*
 * Shows how a list's books divide among the states in `ITEM_STATES`: a bar with a segment for each
 * state that has books, and a legend that puts the counts into words. Both walk the same array and
 * take their colours from the same hook, which keeps the legend in step with the bar. A bar and
 * its legend need the same `onHero`, or their colours for done and missing differ.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { ITEM_STATES, type ListCounts } from './counts';

/** Missing books look like the empty part of the bar. */
function useStateColors(onHero: boolean) {
  // Only done and missing depend on the background; the two accents serve on both.
  const c = useColors();
  return {
    done: onHero ? WHITE : c.ink,
    reading: c.accent,
    have: c.accent3,
    missing: onHero ? whiteA(0.16) : c.track,
  };
}

interface ListProgressBarProps {
  counts: ListCounts;
  /** True on the dark card of a list of the service. */
  onHero?: boolean;
  height?: number;
}

/**
 * Segments share the width by `flex`: with 2 done, 1 reading and 1 missing, done takes half of
 * what the gaps leave and the others a quarter each. A state with a count of 0 is skipped, as an
 * empty segment would still add a gap. If all counts are 0, the bare track remains.
 */
export function ListProgressBar({ counts, onHero = false, height = 10 }: ListProgressBarProps) {
  const s = useStyles();
  const colors = useStateColors(onHero);
  return (
    <View aria-hidden style={[s.bar, { height, backgroundColor: colors.missing }]}>
      {ITEM_STATES.map(
        (state) =>
          counts[state] > 0 && (
            <View
              key={state}
              style={{
                flex: counts[state],
                // The track shows this colour already. On the dark card it is translucent, so a
                // second layer would make it lighter.
                backgroundColor: state === 'missing' ? 'transparent' : colors[state],
              }}
            />
          ),
      )}
    </View>
  );
}

interface ListLegendProps {
  counts: ListCounts;
  withMissing?: boolean;
  onHero?: boolean;
  style?: StyleProp<ViewStyle>;
}

/**
 * Done, reading and have keep their entries even at 0. Missing needs both `withMissing` and a
 * count above 0.
 */
export function ListLegend({ counts, withMissing = true, onHero = false, style }: ListLegendProps) {
  const s = useStyles();
  const { bookLists: t } = useStrings();
  const { hairline } = useColors();
  const colors = useStateColors(onHero);
  const texts = {
    done: t.legDone,
    reading: t.legReading,
    have: t.legHave,
    missing: t.legMissing,
  };
  const outline = { borderWidth: 1, borderColor: onHero ? whiteA(0.3) : hairline };
  return (
    <View style={[s.legend, style]}>
      {ITEM_STATES.map(
        (state) =>
          (state !== 'missing' || (withMissing && counts.missing > 0)) && (
            <View key={state} style={s.entry}>
              <View
                style={[
                  s.swatch,
                  { backgroundColor: colors[state] },
                  state === 'missing' && outline,
                ]}
              />
              <Text style={[s.text, onHero && s.onHero]}>{texts[state](counts[state])}</Text>
            </View>
          ),
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  bar: { flexDirection: 'row', gap: 2, borderRadius: Radius.pill, overflow: 'hidden' },
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 4 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  swatch: { width: 8, height: 8, borderRadius: 2 },
  text: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  onHero: { color: whiteA(0.72) },
}));
