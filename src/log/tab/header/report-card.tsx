/*
 * Shows the new month reports and hands the pressed one to its parent. A single report fills a
 * pressable card with figures and covers, while several share one card with a pressable row for
 * each child. The card keeps no state: the log header removes opened reports with the helper
 * below, so going from two rows to one also switches the layout.
 */
import { Pressable, View } from 'react-native';

import { type MonthReportEntry, type MonthReportRow } from '@/insights/month/announcement';
import { shiftMonth } from '@/insights/month/months';
import { Avatar } from '@/ui/avatar';
import { Card } from '@/ui/card';
import { CoverThumb } from '@/ui/cover-thumb';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Reads characters 5 and 6, so "2026-03" gives 3, without the leading zero.
 */
export const monthNumber = (month: string): number => Number(month.slice(5, 7));

/** The entry without the report that was opened; null once none is left. */
export function withoutReport(
  entry: MonthReportEntry | null,
  { child }: MonthReportRow,
): MonthReportEntry | null {
  // Matches by child id, so an id that is not listed changes nothing. A null entry gives an empty
  // list and stays null, which the log header needs when it applies this to several opened reports
  // in turn.
  const rows = entry?.rows.filter((row) => row.child.id !== child.id) ?? [];
  // Returns a copy, because the entry belongs to the loaded data, which must stay as it is.
  return entry && rows.length > 0 ? { ...entry, rows } : null;
}

interface ReportCardProps {
  entry: MonthReportEntry;
  hasSiblings: boolean;
  onOpen: (row: MonthReportRow) => void;
}

/** Last month's reports that were not opened on this phone yet. */
export function ReportCard({ entry, hasSiblings, onOpen }: ReportCardProps) {
  const s = useStyles();
  const c = useColors();
  const { monthReport: t } = useStrings();
  // An empty list leaves the first row undefined, hence the test for it below.
  const [row, ...more] = entry.rows;
  // Shared by both layouts. The chevron appears only if the whole card is one button; otherwise
  // each row has its own.
  const head = (
    <View style={s.head}>
      <Text style={s.chip}>{t.cardNew}</Text>
      <Text style={s.title}>{t.entryLink(monthNumber(entry.month))}</Text>
      {more.length === 0 && <MIcon name="chevronRight" size={20} color={c.chevron} />}
    </View>
  );
  if (row && more.length === 0) {
    // The month that the report is compared with: 2 for a report of "2026-03".
    const before = monthNumber(shiftMonth(entry.month, -1));
    // Depends on the family's children and not on the rows left here, so the last unopened report
    // still says whose it is.
    const name = hasSiblings ? `${row.child.name} · ` : '';
    return (
      <Pressable accessibilityRole="button" onPress={() => onOpen(row)}>
        <Card style={s.card}>
          {head}
          <Text style={s.sub}>{name + t.cardSub(row.days, before, row.moreDays, row.badges)}</Text>
          <View style={s.covers}>
            {row.covers.map((cover) => (
              <CoverThumb
                key={cover.book_id}
                uri={cover.cover_url}
                title={cover.title}
                width={44}
                radius={4}
              />
            ))}
          </View>
        </Card>
      </Pressable>
    );
  }
  return (
    <Card style={s.card}>
      {head}
      {entry.rows.map((one) => (
        <Pressable
          key={one.child.id}
          accessibilityRole="button"
          onPress={() => onOpen(one)}
          style={s.row}
        >
          <Avatar name={one.child.name} photo={one.child.avatar_url} size={28} />
          <Text numberOfLines={1} style={s.name}>
            {one.child.name}
          </Text>
          <Text style={s.sub}>{t.rowSub(one.days, one.badges)}</Text>
          <MIcon name="chevronRight" size={18} color={c.chevron} />
        </Pressable>
      ))}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  chip: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: Radius.chip,
    overflow: 'hidden',
    backgroundColor: c.accent,
    fontFamily: Font.semibold,
    fontSize: 11,
    lineHeight: 16,
    color: c.onAccent,
  },
  title: { flex: 1, fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  covers: { flexDirection: 'row', gap: 8, overflow: 'hidden' },
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { flex: 1, fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
}));
