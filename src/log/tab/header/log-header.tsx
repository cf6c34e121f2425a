/*
 * Stacks the streak card, the card of new month reports and the insights cards. Two local states,
 * the answered reminder and the opened reports, are laid over the loaded data, so that the cards
 * change at once without another load. The cards read this merged copy, not the loaded object.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { type AccessRecord, isGrownUp } from '@/api/access';
import { type MonthReportRow } from '@/insights/month/announcement';
import { openRoute } from '@/ui/open-route';
import { Space, themedStyles } from '@/ui/theme';

import { type LogData } from '../load-log';
import { InsightsCards, reportRoute } from './insights-cards';
import { ReportCard, withoutReport } from './report-card';
import { StreakCard } from './streak-card';

interface LogHeaderProps {
  data: LogData;
  access: AccessRecord;
  onBackfill: () => void;
}

/** Sums up the readings, which are listed below. */
export function LogHeader({ data: loaded, access, onBackfill }: LogHeaderProps) {
  const s = useStyles();
  const [reminderAnswered, setReminderAnswered] = useState(false);
  /** Reports that were opened since the log was loaded. */
  const [opened, setOpened] = useState<{ of: LogData; rows: MonthReportRow[] } | null>(null);
  // Compared by identity: a new load brings another object, so what was opened before no longer
  // counts and the fresh data decides.
  const rows = opened?.of === loaded ? opened.rows : [];
  // With two new reports, opening one leaves the other; opening both makes the reports null and
  // removes the card.
  const data = {
    ...loaded,
    reports: rows.reduce(withoutReport, loaded.reports),
    reminderOffer: reminderAnswered ? null : loaded.reminderOffer,
  };
  const { reports } = data;
  const openReport = (row: MonthReportRow) => {
    setOpened({ of: loaded, rows: [...rows, row] });
    if (reports) openRoute(reportRoute(reports.month, row.child.id));
  };
  return (
    <View style={s.cards}>
      <StreakCard
        data={data}
        access={access}
        onBackfill={onBackfill}
        onReminderAnswered={() => setReminderAnswered(true)}
      />
      {reports && isGrownUp(access) && (
        <ReportCard entry={reports} hasSiblings={data.children.length > 1} onOpen={openReport} />
      )}
      <InsightsCards data={data} access={access} />
    </View>
  );
}

const useStyles = themedStyles(() => ({ cards: { gap: Space.cardGap } }));
