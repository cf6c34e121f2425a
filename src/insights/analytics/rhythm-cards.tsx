/*
 * Builds the cards on how often, when and how long a child reads, as keyed elements in a fixed
 * order. The figures come ready from the report, and a figure that is null simply leaves out its
 * card. Fractions and averages are rounded only here, at the moment of display. The styles are
 * passed in, since the builders are plain functions that call no hooks.
 */
import { type ReactElement } from 'react';
import { View } from 'react-native';

import { otherYear } from '@/lib/day';
import { type UiStrings } from '@/strings';
import { Text } from '@/ui/text';
import { type Palette } from '@/ui/theme';

import { type InsightsReport } from '../figures/report';
import {
  type CalendarFigures,
  type DurationFigures,
  type PlanFigures,
  type TimeFigures,
} from '../figures/rhythm';
import { BarRow } from '../kit/bars';
import { pct } from '../kit/colors';
import { HeatGrid, HeatLegend } from '../kit/heat-grid';
import { BigFigure, CardNote, StatCard } from '../kit/stat-card';
import { WeekBars } from '../kit/week-bars';
import { type SectionStyles } from './section-styles';

/** How often and when a child reads. The calendar is always there; other cards need more data. */
export function rhythmCards(
  _palette: Palette,
  s: SectionStyles,
  { rhythm }: InsightsReport,
  t: UiStrings,
  onSlotsHelp: () => void,
): ReactElement[] {
  const { calendar, time, plan, duration } = rhythm;
  // The order of the array is the order of the cards. Each builder sets its own key, which must
  // stay unique within the list.
  return [
    calendarCard(s, calendar, t),
    ...(time ? [timeOfDayCard(s, time, t, onSlotsHelp)] : []),
    ...(plan ? [followThroughCard(s, plan, t)] : []),
    ...(duration ? [minutesCard(s, duration, t)] : []),
  ];
}

/** Names the longest streak. Empty for a single day, which is no streak to speak of. */
export function longestLine(longest: CalendarFigures['longest'], { analytics }: UiStrings): string {
  if (!longest || longest.days < 2) return '';
  // Cuts the month out of the date text: '2024-05-31' gives '05' and then 5. A streak is named
  // after the month in which it ends, so one from 30 April to 2 May counts as May.
  const month = Number(longest.end.slice(5, 7));
  return analytics.longest(longest.days, month, otherYear(longest.end));
}

/**
 * The count stands between two pieces of text so that it can have a larger style within the
 * sentence. The line on the streak is drawn even when it is empty, because it holds the left side
 * of the footer and so keeps the legend on the right.
 */
export function calendarCard(s: SectionStyles, calendar: CalendarFigures, t: UiStrings) {
  const { analytics, logsPage } = t;
  return (
    <StatCard
      key="calendar"
      title={analytics.calendar}
      right={
        <Text style={s.headText}>
          {analytics.daysReadPre}
          <Text style={s.headFigure}>{calendar.daysRead}</Text>
          {analytics.daysReadPost(calendar.daysTotal)}
        </Text>
      }
    >
      <HeatGrid weeks={calendar.weeks} dayLabels={logsPage.monWeekLabels} />
      <View style={s.foot}>
        <Text style={s.footText}>{longestLine(calendar.longest, t)}</Text>
        <HeatLegend less={analytics.less} more={analytics.more} />
      </View>
    </StatCard>
  );
}

function timeOfDayCard(s: SectionStyles, time: TimeFigures, t: UiStrings, onHelp: () => void) {
  const { analytics } = t;
  // One label longer than four characters widens the label column for every row, so that the bars
  // still start at the same place.
  const isLong = Object.values(analytics.slots).some((label) => label.length > 4);
  // The average is dropped only when it is null; an average of 0 would still be shown.
  const note = [
    analytics.whenLine(analytics.slots[time.top], pct(time.topShare)),
    ...(time.avgMinutes === null ? [] : [analytics.avgLine(Math.round(time.avgMinutes))]),
  ];
  // The top slot gets the strongest level whatever its share, and the others depend on the limit
  // of 0.2. With shares of 0.55, 0.25 and 0.1 the levels are 3, 2 and 1.
  return (
    <StatCard key="time" title={analytics.when} onHelp={onHelp}>
      <View style={s.rows}>
        {time.slots.map(({ key, share }) => (
          <BarRow
            key={key}
            label={analytics.slots[key]}
            labelWidth={isLong ? 70 : 40}
            fill={share}
            level={key === time.top ? 3 : share >= 0.2 ? 2 : 1}
            value={`${pct(share)}%`}
            strong={key === time.top}
          />
        ))}
      </View>
      <CardNote text={note.join(' · ')} />
    </StatCard>
  );
}

function followThroughCard(s: SectionStyles, { planned, done }: PlanFigures, t: UiStrings) {
  // The same percent fills the bar and the large figure, so they can't disagree: 6 of 8 gives 75.
  // `planned` has to be above 0 for this to be a number.
  const percent = pct(done / planned);
  return (
    <StatCard
      key="plan"
      title={t.analytics.planRate}
      sub={t.analytics.planRateSub(planned, done)}
      right={<BigFigure value={percent} unit="%" />}
    >
      <View style={s.planTrack}>
        <View style={[s.planFill, { width: `${percent}%` }]} />
      </View>
    </StatCard>
  );
}

/** What a chart's week is called: this week for the last one, or how many weeks ago it was. */
export const weekLabel = (at: number, count: number, { analytics }: UiStrings): string =>
  at === count - 1 ? analytics.thisWeek : analytics.weeksAgo(count - 1 - at);

/**
 * The weekly values run from the oldest to the current week, which the tips and the axis both rely
 * on. Of 8 weeks, index 5 is called 8 - 1 - 5 = 2 weeks ago, index 7 is this week, and the left
 * end of the axis says 7 weeks ago.
 */
function minutesCard(s: SectionStyles, { avg, weekly }: DurationFigures, t: UiStrings) {
  const { analytics } = t;
  // A missing list and an empty one both count as 0, which leaves the card with its average alone.
  const count = weekly?.length ?? 0;
  return (
    <StatCard
      key="duration"
      title={analytics.duration}
      right={<BigFigure value={Math.round(avg)} unit={` ${t.minutes}`} />}
    >
      {weekly && count > 0 && (
        <>
          <WeekBars
            values={weekly}
            tip={(at, minutes) => analytics.tipAvgMin(weekLabel(at, count, t), Math.round(minutes))}
          />
          <View style={s.axis}>
            <Text style={s.axisText}>{analytics.weeksAgo(count - 1)}</Text>
            <Text style={s.axisText}>{analytics.thisWeek}</Text>
          </View>
        </>
      )}
    </StatCard>
  );
}
