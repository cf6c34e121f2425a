/*
 * Turns the figures of one week into the words and numbers of the general share sheet, and passes
 * visibility, child and language on untouched. Minutes join the days and reads only if there are
 * more than zero.
 */
import { type Child } from '@/store/children';
import { strings } from '@/strings';

import { type WeekShare } from '../figures/week-share';
import { WallShareSheet } from '../kit/wall-share-sheet';

interface WeekShareSheetProps {
  visible: boolean;
  onClose: () => void;
  /**
   * While this is null nothing is rendered, even if visible is true.
   */
  week: WeekShare | null;
  child: Child | null;
  uiLang: string;
}

/**
 * '2024-03-05' becomes [3, 5]. The fixed tuple type lets both days be spread into the four
 * arguments of the range text.
 */
const monthAndDay = (day: string) => [Number(day.slice(5, 7)), Number(day.slice(8, 10))] as const;

/** A week's books as a picture. */
export function WeekShareSheet({ week, ...sheet }: WeekShareSheetProps) {
  const { weekShare: t, logsPage } = strings(sheet.uiLang);
  if (!week) return null;
  const isLast = week.which === 'last';
  return (
    <WallShareSheet
      {...sheet}
      title={logsPage.shareBtn}
      span={isLast ? t.lastWeek : t.thisWeek}
      period={t.range(...monthAndDay(week.start), ...monthAndDay(week.end))}
      kicker={isLast ? t.kickerLast : t.kickerThis}
      unit={t.unitBooks(week.books.length)}
      books={week.books}
      stats={[
        { key: 'days', value: week.days, label: t.statDays },
        { key: 'reads', value: week.reads, label: t.statReads },
        ...(week.minutes > 0
          ? [{ key: 'minutes', value: week.minutes, label: t.statMinutes }]
          : []),
      ]}
    />
  );
}
