/*
 * Shows three figures side by side: how often a book was read, for how many minutes in all, and
 * when last. ReadStats prepares the texts and ReadStat draws one cell. A total of zero minutes
 * becomes a dash without a unit, while a count of zero stays 0.
 */
import { View } from 'react-native';

import { otherYear, parseYmd } from '@/lib/day';
import { type BookReadStats } from '@/store/reading-stats';
import { type UiStrings } from '@/strings';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

interface ReadStatProps {
  value: string;
  unit?: string;
  label: string;
}

function ReadStat({ value, unit = '', label }: ReadStatProps) {
  const s = useStyles();
  return (
    <View style={s.cell}>
      <Text numberOfLines={1} style={s.value}>
        {value}
        {!!unit && <Text style={s.unit}>{` ${unit}`}</Text>}
      </Text>
      <Text numberOfLines={1} style={s.label}>
        {label}
      </Text>
    </View>
  );
}

/**
 * A date for which otherYear gives a year shows only month and day, and the year moves into the
 * label, which keeps the value short. Without any date, the value is a dash.
 */
function lastRead(last: string | null, t: UiStrings): ReadStatProps {
  const year = last && otherYear(last);
  if (!last || !year) return { value: last ? t.shortDate(last) : '—', label: t.lastReadLabel };
  // Skips the year: "2023-05-03" gives month 5 and day 3. The defaults keep both numbers defined
  // if parsing fails.
  const [, month = 1, day = 1] = parseYmd(last.slice(0, 10)) ?? [];
  return { value: t.milestones.dateMD(month, day), label: t.lastReadLabelIn(year) };
}

/** How often and how long the family has read the book. */
export function ReadStats({ of, t }: { of: BookReadStats; t: UiStrings }) {
  const s = useStyles();
  const { count, total_min: minutes, last_read: last } = of;
  return (
    <View style={s.row}>
      <ReadStat value={String(count)} unit={t.times} label={t.readTimes} />
      <ReadStat
        value={minutes ? String(minutes) : '—'}
        unit={minutes ? t.minutes : ''}
        label={t.totalMin}
      />
      <ReadStat {...lastRead(last, t)} />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', gap: 12 },
  // A Chinese date needs more room than a count.
  cell: { flexGrow: 1, flexShrink: 1, gap: 2 },
  value: { fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  unit: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink3 },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
