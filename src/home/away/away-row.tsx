/*
 * Draws the card of one away book: cover, title, a line of facts and, if allowed, a restore
 * button. The line of facts is put together once and serves both as visible text and as part of
 * the accessibility label. Opening and restoring are two separate press areas side by side, so a
 * press on the button doesn't also open the book.
 */
import { memo } from 'react';
import { Pressable, View } from 'react-native';

import { type AwayBook } from '@/store/away';
import { type UiStrings } from '@/strings';
import { shownTitle } from '@/strings/shown-title';
import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { isPending } from '../cells/status';

interface AwayRowProps {
  book: AwayBook;
  /**
   * 0 if there are no read stats for the book.
   */
  reads: number;
  /** How many books left together with this one, if it is a set. */
  volumes: number;
  canRestore: boolean;
  scanShot?: string;
  onPress: (id: string) => void;
  onRestore: (book: AwayBook) => void;
}

/**
 * Joins the facts that apply with a dot between them; those that don't apply are false, null or
 * empty, and the filter drops them. A returned set with a lender and 3 volumes gives the reason
 * with its date, the lender, the set line for 3, and the reads.
 */
function metaOf({ book, reads, volumes }: AwayRowProps, { home, shortDate }: UiStrings): string {
  // Picks the text function by reason. Each one must cope with null, which it gets for a book
  // without a date.
  const left = {
    returned: home.awayMetaReturned,
    given: home.awayMetaGiven,
    lost: home.awayMetaLost,
    elsewhere: home.awayMetaElsewhere,
  }[book.away_reason];
  return [
    left(book.away_at ? shortDate(book.away_at) : null),
    book.away_reason === 'returned' && book.lender_name && home.awayLenderGroup(book.lender_name),
    book.kind === 'set' && (volumes > 0 ? home.awaySetMeta(volumes) : home.setMetaEmpty),
    home.awayReadTimes(reads),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** A book that the family no longer has, or only read somewhere else. */
export const AwayRow = memo(function AwayRow(props: AwayRowProps) {
  // The callbacks take the id or the book, so the list can pass them on unwrapped. A new closure
  // for each row would defeat the memo.
  const { book, canRestore, scanShot, onPress, onRestore } = props;
  const t = useStrings();
  const s = useStyles();
  const meta = metaOf(props, t);
  // A book only read elsewhere was not on the shelf before, so its button speaks of shelving
  // instead of restoring.
  const restore = book.away_reason === 'elsewhere' ? t.capsule.actionShelve : t.home.restore;
  return (
    <View style={s.card}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${shownTitle(book, t)}, ${meta}`}
        onPress={() => onPress(book.id)}
        style={s.book}
      >
        <CoverThumb
          uri={book.cover_url}
          title={book.title}
          width={48}
          radius={7}
          pending={isPending(book)}
          scanShot={scanShot}
        />
        <View style={s.texts}>
          <Text numberOfLines={1} style={s.title}>
            {book.title}
          </Text>
          <Text numberOfLines={2} style={s.meta}>
            {meta}
          </Text>
        </View>
      </Pressable>
      {canRestore && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${restore}: ${shownTitle(book, t)}`}
          hitSlop={8}
          onPress={() => onRestore(book)}
          style={s.restore}
        >
          <Text style={s.restoreText}>{restore}</Text>
        </Pressable>
      )}
    </View>
  );
});

/**
 * The book part and its texts take the free width, so a long title is cut off and the restore
 * button keeps its size. That button is 32 high, and its hitSlop of 8 on both sides makes the
 * touch area 48.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    marginBottom: 10,
    borderRadius: 18,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  book: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  restore: {
    height: 32,
    paddingHorizontal: 13,
    borderRadius: 16,
    justifyContent: 'center',
    backgroundColor: c.tint,
  },
  restoreText: { fontFamily: Font.semibold, fontSize: 12, color: c.accentText },
}));
