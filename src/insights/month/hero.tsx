/*
 * Draws the large card at the top of a month report: who and which month, the number of days read,
 * a few summary lines and a calendar with one coloured cell for each day. `Hero` takes its figures
 * ready-made from the report and decides only which lines appear. `Calendar` arranges the month's
 * levels into rows of seven, with empty cells before the first day and after the last.
 */
import { View } from 'react-native';

import { formatAge } from '@/api/current-child';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { featureHeatFill } from '../kit/colors';
import { monthEnd, monthLeadBlanks } from './months';
import { type MonthReport } from './report';

interface HeroProps {
  report: MonthReport;
  prevMonth: number;
}

/** On how many days the child has read, and on which. */
export function Hero({ report, prevMonth }: HeroProps) {
  const s = useStyles();
  const { monthReport: t } = useStrings();
  const uiLang = useUiLang();
  // The age is formatted for the end of the report's month, so an older report shows how old the
  // child was then. A missing name or an empty age is dropped together with its separator.
  const { child, month, days, logs, books, low, freshBooks, moreDays } = report;
  // A month marked `low` gets 0 here, which hides the line about fresh books just as a month
  // without any does.
  const fresh = low ? 0 : freshBooks.length;
  return (
    <View style={s.card}>
      <View style={s.head}>
        <Text numberOfLines={1} style={[s.soft, s.who]}>
          {[child?.name, formatAge(child?.birthday, uiLang, monthEnd(month))]
            .filter(Boolean)
            .join(' · ')}
        </Text>
        <Text style={s.soft}>{month.replace('-', ' · ')}</Text>
      </View>
      <View style={s.figure}>
        <Text style={s.days}>{days}</Text>
        <Text style={s.unit}>{t.daysRead}</Text>
      </View>
      <View style={s.lines}>
        <Text style={s.line}>{t.heroLine(logs, books)}</Text>
        {fresh > 0 && <Text style={s.line}>{t.heroFresh(fresh)}</Text>}
      </View>
      {moreDays !== null && (
        <View style={s.pill}>
          <Text style={s.pillText}>{t.moreDays(prevMonth, moreDays)}</Text>
        </View>
      )}
      <Calendar report={report} />
    </View>
  );
}

/**
 * The column labels start on Monday, so the leading blanks must be counted from Monday too, or
 * every day would stand under the wrong letter.
 */
function Calendar({ report: { month, calendar } }: Pick<HeroProps, 'report'>) {
  const s = useStyles();
  const c = useColors();
  const { logsPage } = useStrings();
  const cells = [...Array.from({ length: monthLeadBlanks(month) }, () => null), ...calendar];
  // Rounds up to whole weeks and fills the last one with null, so that its cells keep the same
  // width as the others. A 30-day month with 2 leading blanks has 32 entries, which makes 5 weeks
  // with 3 empty cells at the end. Null cells stay uncoloured, while level 0 is still a day and
  // gets a colour.
  const weeks = Array.from({ length: Math.ceil(cells.length / 7) }, (_, week) =>
    Array.from({ length: 7 }, (__, day) => cells[week * 7 + day] ?? null),
  );
  return (
    <View style={s.calendar}>
      <View style={s.week}>
        {logsPage.monWeekLabels.map((label, day) => (
          <Text key={day} style={[s.soft, s.letter]}>
            {label}
          </Text>
        ))}
      </View>
      {weeks.map((levels, week) => (
        <View key={week} style={s.week}>
          {levels.map((level, day) => (
            <View
              key={day}
              style={[s.day, level !== null && { backgroundColor: featureHeatFill(c, level) }]}
            />
          ))}
        </View>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  card: {
    padding: 20,
    borderRadius: Radius.cardLg,
    backgroundColor: c.feature,
    ...shadows.feature,
  },
  head: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  who: { flexShrink: 1 },
  soft: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: ON_DARK.ink2 },
  figure: { flexDirection: 'row', alignItems: 'baseline', gap: 8, marginTop: 12 },
  days: { fontFamily: Font.bold, fontSize: 52, lineHeight: 58, color: c.accent },
  unit: { fontFamily: Font.semibold, fontSize: 17, lineHeight: 24, color: ON_DARK.ink },
  lines: { marginTop: 4, gap: 2 },
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: ON_DARK.ink2 },
  pill: {
    alignSelf: 'flex-start',
    marginTop: 10,
    paddingHorizontal: 11,
    paddingVertical: 4,
    borderRadius: Radius.pill,
    backgroundColor: ON_DARK.fill,
  },
  pillText: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 17, color: c.accent },
  calendar: { gap: 5, marginTop: 18 },
  week: { flexDirection: 'row', gap: 5 },
  letter: { flex: 1, fontSize: 11, textAlign: 'center' },
  day: { flex: 1, height: 22, borderRadius: 6 },
}));
