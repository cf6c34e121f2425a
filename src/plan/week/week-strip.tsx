/*
 * Draws a row of buttons, one for each day, with the weekday, the day of the month and a dot for
 * the reading. It keeps no choice of its own: a press reports the date through `onSelect`, and the
 * highlight moves only when a new `selected` comes back.
 */
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { dayHasBooks, type PlanDay } from '@/store/plan-days';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface WeekStripProps {
  days: PlanDay[];
  selected: string | null;
  onSelect: (date: string) => void;
}

/** The days of the plan at a glance. */
export function WeekStrip({ days, selected, onSelect }: WeekStripProps) {
  const s = useStyles();
  const c = useColors();
  const { planPage: t } = useStrings();
  return (
    <View style={s.strip}>
      {days.map((day) => {
        const { date, isToday, done } = day;
        const isSelected = date === selected;
        // A finished day has the accent colour whether selected or not. A day with books still to
        // read gets a quieter dot, in another shade on the selected day's dark ground. With no
        // books the dot has no colour but still takes its space, so the days stay aligned.
        const dot = done ? c.accent : dayHasBooks(day) ? (isSelected ? c.ink3 : c.dotOff) : null;
        return (
          <Pressable
            key={date}
            accessibilityRole="button"
            accessibilityLabel={`${t.dayLabel(day.jsDay, 0)} ${day.dayOfMonth}`}
            {...asChosen(isSelected)}
            onPress={() => onSelect(date)}
            style={[s.day, isToday && s.today, isSelected && s.selected]}
          >
            <Text style={[s.letter, isToday && s.todayLetter, isSelected && s.onSelected]}>
              {t.weekdayShort(day.jsDay)}
            </Text>
            <Text style={[s.number, isSelected && s.onSelected]}>{day.dayOfMonth}</Text>
            <View style={[s.dot, dot !== null && { backgroundColor: dot }]} />
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * The order in which the day's styles are applied matters: `selected` comes after `today`, so its
 * border and text colours win when today is chosen, while the bold letter remains. The transparent
 * border reserves 1.5 points on every day, so that colouring it doesn't shift the content.
 */
const useStyles = themedStyles((c) => ({
  strip: { flexDirection: 'row', gap: 6 },
  day: {
    flex: 1,
    alignItems: 'center',
    gap: 3,
    paddingVertical: 9,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  today: { borderColor: c.accent },
  selected: { borderColor: c.ink, backgroundColor: c.ink },
  letter: { fontFamily: Font.regular, fontSize: 11.5, lineHeight: 16, color: c.ink3 },
  todayLetter: { fontFamily: Font.bold, color: c.accentText },
  number: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 21, color: c.ink },
  onSelected: { color: c.onInk },
  dot: { width: 6, height: 6, borderRadius: 3 },
}));
