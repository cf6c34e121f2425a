/*
 * Turns a computed month report into the props of the shared wall picture: title, covers, figures
 * and the month's last day as its date. Without a report it draws nothing, whatever `visible`
 * says.
 */
import { strings } from '@/strings';

import { WallShareSheet } from '../kit/wall-share-sheet';
import { monthEnd } from './months';
import { type MonthReport } from './report';

interface MonthShareSheetProps {
  visible: boolean;
  onClose: () => void;
  report: MonthReport | null;
  uiLang: string;
}

/** A month's books as a picture. */
export function MonthShareSheet({ report, ...sheet }: MonthShareSheetProps) {
  const { monthReport: t, weekShare } = strings(sheet.uiLang);
  if (!report) return null;
  const { child, month, booksRead, days, logs, low, freshBooks } = report;
  // A low month leaves this figure out even where `freshBooks` has entries, so the picture has two
  // or three stats.
  const hasFresh = !low && freshBooks.length > 0;
  return (
    <WallShareSheet
      {...sheet}
      title={t.shareTitle}
      span={t.title(Number(month.slice(5)))}
      child={child}
      at={monthEnd(month)}
      period={month.replace('-', ' · ')}
      kicker={t.shareKicker}
      unit={weekShare.unitBooks(booksRead.length)}
      books={booksRead}
      stats={[
        { key: 'days', value: days, label: weekShare.statDays },
        { key: 'reads', value: logs, label: weekShare.statReads },
        ...(hasFresh ? [{ key: 'fresh', value: freshBooks.length, label: t.shareFresh }] : []),
      ]}
    />
  );
}
