/*
 * Draws one message of the inbox: a coloured dot, the title, and a line with the time and any
 * detail. An entry with a route becomes a button that hands the route to `onFollow`. An entry
 * whose pages can be sent again gets a second control below the row.
 */
import { View } from 'react-native';

import { type InboxEntry } from '@/capsule';
import { IconChevronRight } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { isWebRoute } from '@/ui/open-route';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { clockTime, type DayName } from './days';
import { type KeptPages, ResendPages } from './resend-pages';

interface FeedEntryProps {
  entry: InboxEntry;
  day: DayName;
  /**
   * Only passed on to `ResendPages`, so it matters just for entries with a `page-evidence` retry.
   */
  pages: KeptPages;
  onFollow: (route: string) => void;
}

export function FeedEntry({ entry, day, pages, onFollow }: FeedEntryProps) {
  const s = useStyles();
  const c = useColors();
  const { title, detail, tone, route, action, retry } = entry;
  const when = useMoment(entry.at, day);
  // The tone shows in the dot alone; the text looks the same for an error and a success.
  const dot = { error: c.danger, success: c.accent, info: c.accent3 }[tone];
  // Without a route the row gets no `onPress`, and an action's text is left out too, as it would
  // lead nowhere. Where the action shows, it takes the place of the icon at the end.
  const row = (
    <MaybeButton
      onPress={route ? () => onFollow(route) : undefined}
      style={({ pressed }) => [s.row, pressed && s.pressed]}
    >
      <View style={[s.dot, { backgroundColor: dot }]} />
      <View style={s.text}>
        <Text style={s.title}>{title}</Text>
        <Text style={s.line}>{detail ? `${when} · ${detail}` : when}</Text>
        {action && route && <Text style={s.action}>{action} ›</Text>}
      </View>
      {route && !action && (
        <View style={s.way}>
          {isWebRoute(route) ? (
            <MIcon name="openInNew" size={16} color={c.chevron} />
          ) : (
            <IconChevronRight size={16} color={c.chevron} />
          )}
        </View>
      )}
    </MaybeButton>
  );
  // The control stands beside the row and not inside it, so that pressing it doesn't also follow
  // the entry's route.
  if (retry?.kind !== 'page-evidence') return row;
  return (
    <>
      {row}
      <View style={s.retry}>
        <ResendPages bookId={retry.bookId} pages={pages} />
      </View>
    </>
  );
}

/** The time, with the day where the group doesn't say it. */
function useMoment(at: number, day: DayName): string {
  const { monthDay } = useStrings().logsPage;
  const time = clockTime(at);
  // The heading already says today or yesterday, so a time such as `00:29` is enough.
  if (day !== 'earlier') return time;
  const date = new Date(at);
  const year = date.getFullYear();
  const thisYear = new Date().getFullYear();
  // `getMonth` counts from 0, so March comes as 2 and is passed as 3. The year is null for this
  // year: in 2026, an entry from 2025 passes 2025.
  return monthDay(date.getMonth() + 1, date.getDate(), time, year === thisYear ? null : year);
}

/**
 * The margin of 20 in `retry` is the dot's 8 plus the gap of 12, which lines the control up with
 * the text. The dot's top margin of 7 puts its centre at 11, the middle of the title's 22-high
 * line.
 */
const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', gap: 12, paddingVertical: 12, borderRadius: 12 },
  pressed: { opacity: 0.6 },
  dot: { width: 8, height: 8, borderRadius: 4, marginTop: 7 },
  text: { flex: 1, gap: 2 },
  title: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.ink },
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  action: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.accentText },
  retry: { marginLeft: 20, marginBottom: 8 },
  way: { alignSelf: 'center' },
}));
