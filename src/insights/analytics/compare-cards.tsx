/*
 * Turns a finished comparison report into a flat list of keyed cards. For `rhythm`, names and ages
 * come from the members and the figures from the report, and they meet only by position, so the
 * members must be in the same order as the report's lists. The other sections use no names, only
 * the figures added up for the family. `compareRows` prepares the table's text apart from the card
 * that shows it.
 */
import { type ReactElement } from 'react';

import { formatAge } from '@/api/current-child';
import { type UiStrings } from '@/strings';
import { type Palette } from '@/ui/theme';

import { type CompareInput, type CompareReport, type HandDownSuggestion } from '../figures/compare';
import { pct } from '../kit/colors';
import { CompareBars, type CompareRow, CompareTable, NO_FIGURE } from '../kit/compare-charts';
import { HandDownCard } from '../kit/covers';
import { InfoStrip, StatCard } from '../kit/stat-card';
import { loggedCard } from './content-cards';
import { langBar } from './lang-bar';
import { weekLabel } from './rhythm-cards';
import { type SectionStyles } from './section-styles';

export type Section = 'rhythm' | 'content' | 'taste';

/**
 * The section `rhythm` shows the picked children side by side. The others add up what these
 * children have read.
 */
export function compareCards(
  c: Palette,
  _s: SectionStyles,
  report: CompareReport,
  { members }: CompareInput,
  section: Section,
  t: UiStrings,
  uiLang: string,
  onOpenBook: (bookId: string) => void,
): ReactElement[] {
  const { familyWide, mixLang } = t.analytics;
  // `content` and `taste` get the same cards here. Each card is left out if its figures are
  // missing, so the list can be empty. No child is passed to `loggedCard`, which keeps off its
  // note that names a single child.
  if (section !== 'rhythm')
    return [
      ...(report.lang
        ? [
            <StatCard key="lang" title={mixLang} right={familyWide}>
              {langBar(c, report.lang, t, null)}
            </StatCard>,
          ]
        : []),
      ...(report.usage ? [loggedCard(c, report.usage, t, null, familyWide)] : []),
    ];
  const names = members.map(({ child }) => child.name);
  // An empty age text is dropped before joining, so such a child is shown by name alone, without a
  // trailing space.
  const ages = members.map(({ child: { name, birthday } }) =>
    [name, formatAge(birthday, uiLang)].filter(Boolean).join(' '),
  );
  return [
    <InfoStrip key="ages" text={ages.join(' · ')} />,
    compareWeeklyCard(report, names, t),
    compareTableCard(report, names, t),
    ...report.handDown.map((suggestion) => handDown(suggestion, t, onOpenBook)),
  ];
}

/** The labels below the first week of a chart and the last one. */
export const weekAxis = (count: number, { analytics }: UiStrings): [string, string] => [
  count > 1 ? analytics.weeksAgo(count - 1) : '',
  analytics.thisWeek,
];

export function compareWeeklyCard({ weekly }: CompareReport, names: string[], t: UiStrings) {
  // The first series sets the week count for the axis and the tips, so the others must be as long.
  // 13 weeks give `weeksAgo(12)` on the left; with no series the count is 0 and that label stays
  // empty.
  const count = weekly[0]?.length ?? 0;
  return (
    <StatCard key="weekly" title={t.analytics.compareWeekly}>
      <CompareBars
        weekly={weekly}
        names={names}
        axis={weekAxis(count, t)}
        tip={(week, reads) => t.analytics.tipReads(weekLabel(week, count, t), reads)}
      />
    </StatCard>
  );
}

/** A row is left out if none of the children has a figure for it. */
export function compareRows(report: CompareReport, { analytics }: UiStrings): CompareRow[] {
  // Only null counts as a missing figure. For the days read, `[null, 0]` becomes `NO_FIGURE` and
  // "0", so the row stays, while `[null, null]` is dropped by the filter below.
  const shown = (values: (number | null)[], write: (value: number) => string) =>
    values.map((value) => (value === null ? NO_FIGURE : write(value)));
  const percent = (share: number) => `${pct(share)}%`;
  return [
    { label: analytics.compareDays, values: shown(report.daysRead, String) },
    {
      label: analytics.compareAvg,
      values: shown(report.avgMinutes, (minutes) => `${Math.round(minutes)}′`),
    },
    { label: analytics.comparePlan, values: shown(report.planRate, percent) },
    { label: analytics.compareSolo, values: shown(report.soloShare, percent) },
  ].filter(({ values }) => values.some((value) => value !== NO_FIGURE));
}

export const compareTableCard = (report: CompareReport, names: string[], t: UiStrings) => (
  <CompareTable key="table" names={names} rows={compareRows(report, t)} />
);

/**
 * The key holds only the younger child's id, so the report must give at most one suggestion for
 * each younger child; two would share a key.
 */
function handDown(
  { olders, younger, books }: HandDownSuggestion,
  { analytics }: UiStrings,
  onOpenBook: (bookId: string) => void,
) {
  const names = analytics.joinNames(olders.map(({ name }) => name));
  return (
    <HandDownCard
      key={`hd:${younger.id}`}
      title={analytics.handDownTitle(names, younger.name, books.length)}
      sub={analytics.handDownSub(younger.name)}
      books={books}
      onPress={onOpenBook}
      showAllLabel={analytics.showAll(books.length)}
      collapseLabel={analytics.collapse}
    />
  );
}
