/*
 * Draws a bar for each day from Monday on, scaled to the strongest day of the week, with a tip on
 * the picked one. The pick state is shared by the press handling, the dimming and the tip. Today's
 * place is worked out on each render and not stored with the bars.
 */
import { Pressable, View } from 'react-native';

import { barAnchor, barDimmed, barPressProps, BarTip, useBarPick } from '@/insights/kit/bar-pick';
import { weekdayMon0 } from '@/lib/day';
import { useToday } from '@/lib/use-today';
import { type WeekBar } from '@/store/reading-stats';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * The range of the heights. Days without readings keep the shortest bar, so that they stay
 * visible.
 */
const TALLEST = 62;
const SHORTEST = 10;
/** How many minutes each reading counts for on a day without any known minutes. */
const USUAL_MINUTES = 8;

/**
 * Known minutes win; only 0 falls back to the count, so three readings without minutes are worth
 * 24.
 */
const barValue = ({ count, minutes }: WeekBar): number => minutes || count * USUAL_MINUTES;

function barHeights(bars: WeekBar[]): number[] {
  // At least 1, so that a week without readings does not divide by zero.
  const scale = Math.max(1, ...bars.map(barValue));
  // Days worth 40, 20 and 4 get the heights 62, 31 and 10, as 6.2 would be too low.
  return bars.map((bar) => Math.max(SHORTEST, (barValue(bar) / scale) * TALLEST));
}

/** The readings of this week, day by day; a day tells its figures when it is touched. */
export function WeekBars({ bars }: { bars: WeekBar[] }) {
  const s = useStyles();
  const c = useColors();
  const { logsPage: t } = useStrings();
  const pick = useBarPick();
  const today = weekdayMon0(useToday());
  const heights = barHeights(bars);
  return (
    <View style={s.bars}>
      {bars.map((bar, at) => {
        // Judged by the count, so a day with readings but no known minutes can still be touched.
        const isEmpty = bar.count === 0;
        // The picked day is raised, since its later neighbours would otherwise be drawn over the
        // tip.
        const isPicked = pick.picked === at;
        const tip = t.barTip(bar.count, bar.minutes && Math.round(bar.minutes));
        const lit = at === today ? c.accent : c.barDim;
        const backgroundColor = isEmpty ? c.chip : lit;
        return (
          <Pressable
            key={at}
            accessibilityRole="button"
            accessibilityLabel={`${t.monWeekLabels[at]} ${tip}`}
            aria-hidden={isEmpty}
            disabled={isEmpty}
            {...barPressProps(pick, at)}
            style={[s.day, isPicked && s.raised]}
          >
            <View
              style={[
                s.bar,
                barDimmed(pick, at) && s.dimmed,
                { height: heights[at], backgroundColor },
              ]}
            >
              {isPicked && <BarTip text={tip} anchor={barAnchor(at, bars.length)} />}
            </View>
            <Text style={[s.letter, at === today && s.today]}>{t.monWeekLabels[at]}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  bars: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  day: { flex: 1, alignItems: 'center', gap: 6 },
  raised: { zIndex: 1 },
  bar: { alignSelf: 'stretch', borderRadius: 7 },
  dimmed: { opacity: 0.4 },
  letter: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink3 },
  today: { fontFamily: Font.bold, color: c.ink },
}));
