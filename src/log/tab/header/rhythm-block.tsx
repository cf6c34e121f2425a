import { type ReactNode } from 'react';
import { View } from 'react-native';

import { type ReadingRhythm } from '@/milestones/rhythm';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LogData } from '../load-log';

interface RhythmBlockProps {
  data: LogData;
  share: ReactNode;
  /** A picture that greets a child who reads again after a pause. */
  welcome: ReactNode;
}

export const rhythmOfLog = ({ milestones, figures }: LogData): ReadingRhythm | null =>
  milestones && figures.count > 0 ? milestones.rhythm : null;

/** With a decimal below ten hours, so that short readings show in the figure, too. */
const hoursText = (minutes: number): string => {
  const hours = minutes / 60;
  return hours >= 10 ? String(Math.round(hours)) : hours.toFixed(1);
};

/** How regularly the child reads: the streak, the longest one, or the return after a pause. */
export function RhythmBlock({ data, share, welcome }: RhythmBlockProps) {
  const s = useStyles();
  const { logsPage: t, milestones } = useStrings();
  const rhythm = rhythmOfLog(data);
  if (rhythm?.kind === 'back')
    return <BackBlock data={data} rhythm={rhythm} share={share} welcome={welcome} />;

  const { figures } = data;
  const days = rhythm?.days ?? data.streakDays;
  const totals = [
    { value: String(figures.count), unit: '', label: t.totalTimes },
    { value: hoursText(figures.minutes), unit: t.hoursUnit, label: t.totalTime },
  ];
  return (
    <View style={s.block}>
      <View style={s.main}>
        <Text style={s.big}>{days}</Text>
        <Text style={s.label}>
          {rhythm?.kind === 'longest' ? milestones.longestLabel : t.streak}
        </Text>
      </View>
      <View style={s.side}>
        {share}
        <View style={s.totals}>
          {totals.map(({ value, unit, label }) => (
            <View key={label} style={s.total}>
              <Text style={s.value}>
                {value}
                {!!unit && <Text style={s.unit}>{` ${unit}`}</Text>}
              </Text>
              <Text style={s.label}>{label}</Text>
            </View>
          ))}
        </View>
      </View>
    </View>
  );
}

interface BackBlockProps extends RhythmBlockProps {
  rhythm: Extract<ReadingRhythm, { kind: 'back' }>;
}

function BackBlock({ data, rhythm, share, welcome }: BackBlockProps) {
  const s = useStyles();
  const { milestones: t } = useStrings();
  return (
    <View style={s.block}>
      <View style={s.main}>
        <Text style={s.label}>{t.weekLabel}</Text>
        <Text style={[s.big, s.accent]}>
          {rhythm.week}
          <Text style={s.unit}>{` ${rhythm.returning ? t.backUnit : t.weekUnit}`}</Text>
        </Text>
        <Text style={s.label}>
          {t.longestLine(data.milestones?.longestStreak ?? 0, data.figures.count)}
        </Text>
      </View>
      <View style={s.side}>
        {share}
        {rhythm.returning && welcome}
      </View>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  block: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  main: { flexShrink: 1, justifyContent: 'flex-end' },
  side: { alignItems: 'flex-end', justifyContent: 'space-between', gap: 10 },
  // The height is fixed, since the smaller unit makes the line taller in browsers. A line height of
  // its own for the unit would cut it off on Android.
  big: { height: 52, fontFamily: Font.bold, fontSize: 44, lineHeight: 52, color: c.ink },
  accent: { color: c.accentText },
  label: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  totals: { flexDirection: 'row', gap: 18 },
  total: { alignItems: 'flex-end' },
  value: { height: 27, fontFamily: Font.bold, fontSize: 20, lineHeight: 27, color: c.ink },
  unit: { fontFamily: Font.medium, fontSize: 13, color: c.ink3 },
}));
