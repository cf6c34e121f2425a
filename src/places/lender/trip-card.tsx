/*
 * Draws one trip as a heading with its day and count above a card of books, where each row opens
 * the page of its book. The card keeps no state: the parent decides how many books to pass, and
 * the card compares that with the count to offer the rest. Pressing that last row calls onMore,
 * after which the parent is expected to pass a longer list.
 */
import { Pressable, View } from 'react-native';

import { type AwayBook } from '@/store/away';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconChevronRight } from '@/ui/icons';
import { openRoute } from '@/ui/open-route';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface TripCardProps {
  /**
   * Ready to display: the screen has already formatted the day, or put a dash where it isn't
   * known.
   */
  label: string;
  /** How many books the trip has, including those that aren't shown yet. */
  count: number;
  /** The books that are shown. */
  books: AwayBook[];
  /**
   * Keyed by book id. A book without an entry is shown as read 0 times.
   */
  reads: ReadonlyMap<string, { count: number }>;
  /**
   * Called without the day, so the parent has to bind it, as the lender screen does with its set
   * of opened days.
   */
  onMore: () => void;
}

/** The books that went back on one day. */
export function TripCard({ label, count, books, reads, onMore }: TripCardProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  // With a count of 5 and 3 books passed, 2 are hidden and the last row offers them. At 0 that row
  // is left out. This works only if the count covers the whole trip and not just the passed books.
  const hidden = count - books.length;
  return (
    <View style={s.trip}>
      <View style={s.head}>
        <Text accessibilityRole="header" style={s.day}>
          {label}
        </Text>
        <Text style={s.count}>{t.lenderShelf.tripCount(count)}</Text>
      </View>
      <View style={s.card}>
        {books.map((book, at) => (
          <Pressable
            key={book.id}
            accessibilityRole="button"
            onPress={() => openRoute(`/book/${book.id}`)}
            style={[s.row, at > 0 && s.line]}
          >
            <CoverThumb uri={book.cover_url} title={book.title} width={36} radius={6} />
            <View style={s.texts}>
              <Text numberOfLines={1} style={s.title}>
                {book.title}
              </Text>
              <Text style={s.reads}>{t.home.awayReadTimes(reads.get(book.id)?.count ?? 0)}</Text>
            </View>
            <IconChevronRight size={15} strokeWidth={2} color={c.chevron} />
          </Pressable>
        ))}
        {hidden > 0 && (
          <Pressable accessibilityRole="button" onPress={onMore} style={[s.more, s.line]}>
            <Text style={s.moreLabel}>{t.lenderShelf.tripMore(hidden)}</Text>
          </Pressable>
        )}
      </View>
    </View>
  );
}

/**
 * The line is a border on top, given to each book row but the first and to the row for more. So
 * lines lie between rows, and none runs along the upper edge of the card.
 */
const useStyles = themedStyles((c, shadows) => ({
  trip: { gap: 8 },
  head: { flexDirection: 'row', alignItems: 'baseline', gap: 8, paddingHorizontal: 4 },
  day: { fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.ink },
  count: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  card: { borderRadius: Radius.card, backgroundColor: c.surface, ...shadows.card },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  reads: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  more: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  moreLabel: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
}));
