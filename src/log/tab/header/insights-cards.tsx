/*
 * Leads from the log to the analytics page and the latest month report. The footer with the report
 * link is worked out first, for grown-ups only. With insights it becomes part of the analytics
 * card, without them it stands as a card of its own, and with neither nothing is rendered.
 */
import { type AccessRecord, isGrownUp } from '@/api/access';
import { type InsightsEntry } from '@/insights/figures/entry';
import { AnalyticsEntryCard, EntryFooterCard } from '@/insights/kit/entry-card';
import { otherYear } from '@/lib/day';
import { type UiStrings } from '@/strings';
import { openRoute } from '@/ui/open-route';
import { useStrings } from '@/ui/use-strings';

import { type LogData } from '../load-log';
import { monthNumber } from './report-card';

/**
 * Month "2026-03" and child "a b" give "/month-report/2026-03?child=a%20b"; a null child drops the
 * query.
 */
export const reportRoute = (month: string, childId: string | null): string =>
  `/month-report/${month}${childId ? `?child=${encodeURIComponent(childId)}` : ''}`;

/** The link to the latest month report; null while that is new and has a card of its own. */
function footerOf(t: UiStrings, { latestReport, reports, childId }: LogData) {
  // The log header takes opened reports out of these rows, so the footer can appear as soon as the
  // child's new report was opened.
  const isNew = reports?.rows.some(({ child }) => child.id === childId);
  if (!latestReport || isNew) return null;
  const { month, days, badges } = latestReport;
  return {
    tag: t.monthReport.barTag,
    text: t.monthReport.barText(monthNumber(month), days, badges, otherYear(month)),
    onPress: () => openRoute(reportRoute(month, childId)),
  };
}

function entryText(t: UiStrings, entry: InsightsEntry): string {
  const { analytics } = t;
  // A comparison has one row per child and no teaser, so it must be handled before the teaser is
  // read.
  if (entry.kind === 'compare') {
    const rows = entry.rows.map(({ name, daysRead }) => ({ name, days: daysRead }));
    return analytics.entryCompare(entry.windowDays, rows);
  }
  const { windowDays, daysRead, gap } = entry.teaser;
  // Without a gap the sentence simply ends after the reading days.
  const short = gap ? analytics.entryGap(t.abilityLabels[gap]) : '';
  return analytics.entrySub(windowDays, daysRead) + short;
}

interface InsightsCardsProps {
  data: LogData;
  access: AccessRecord;
}

/** Leads from the log to its insights and to the latest month report. */
export function InsightsCards({ data, access }: InsightsCardsProps) {
  const t = useStrings();
  const { insights } = data;
  const footer = isGrownUp(access) ? footerOf(t, data) : null;
  if (!insights) return footer && <EntryFooterCard footer={footer} />;
  const isCompare = insights.kind === 'compare';
  return (
    <AnalyticsEntryCard
      title={t.analytics.title}
      subtitle={entryText(t, insights)}
      recent={isCompare ? insights.recent : insights.teaser.recent}
      footer={footer}
      onPress={() => openRoute(isCompare ? '/analytics?compare=1' : '/analytics')}
    />
  );
}
