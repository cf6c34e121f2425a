import { View } from 'react-native';

import { localDate, weekdayMon0 } from '@/lib/day';
import { type WeekBar } from '@/store/reading-stats';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

const TALLEST = 62;
const SHORTEST = 10;
/** A reading without minutes counts as so many. */
const USUAL_MINUTES = 8;

export const barValue = ({ count, minutes }: WeekBar): number => minutes || count * USUAL_MINUTES;

export function barHeights(bars: WeekBar[]): number[] {
  const scale = Math.max(1, ...bars.map(barValue));
  return bars.map((bar) => Math.max(SHORTEST, (barValue(bar) / scale) * TALLEST));
}

/** The readings of this week, day by day. */
export function WeekBars({ bars }: { bars: WeekBar[] }) {
  const s = useStyles();
  const c = useColors();
  const { logsPage: t } = useStrings();
  const today = weekdayMon0(localDate());
  const heights = barHeights(bars);
  return (
    <View style={s.bars}>
      {bars.map((bar, at) => {
        const lit = at === today ? c.accent : c.barDim;
        const backgroundColor = barValue(bar) === 0 ? c.chip : lit;
        return (
          <View key={at} style={s.day}>
            <View style={[s.bar, { height: heights[at], backgroundColor }]} />
            <Text style={[s.letter, at === today && s.today]}>{t.monWeekLabels[at]}</Text>
          </View>
        );
      })}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  bars: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  day: { flex: 1, alignItems: 'center', gap: 6 },
  bar: { alignSelf: 'stretch', borderRadius: 7 },
  letter: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink3 },
  today: { fontFamily: Font.bold, color: c.ink },
}));
