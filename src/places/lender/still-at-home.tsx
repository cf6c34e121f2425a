/*
 * Shows a card with a few covers and the number of borrowed books that are still at home. With
 * onScan the whole card can be pressed and gains a line of text and an arrow; without it, it only
 * informs.
 */
import { View } from 'react-native';

import { type ShelfBook } from '@/store/shelf-books';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconChevronRight } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Limits the covers alone. The title still gives the full count.
 */
const COVERS = 3;

interface StillAtHomeProps {
  books: ShelfBook[];
  /**
   * Passed apart from the books because it counts single books: for a borrowed set of two volumes
   * it is 2, however many entries the list has.
   */
  count: number;
  /** Opens the scanner to return these books. Undefined when the user may not change the shelf. */
  onScan?: () => void;
}

/**
 * Each cover after the first moves 10 to the left over its neighbour. A thumb 28 wide with a
 * border of 1 on both sides takes 30, so three covers take 30 + 20 + 20 = 70.
 */
export function StillAtHome({ books, count, onScan }: StillAtHomeProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  return (
    <MaybeButton onPress={onScan} style={s.card}>
      <View style={s.covers}>
        {books.slice(0, COVERS).map((book, at) => (
          <View key={book.id} style={[s.cover, at > 0 && s.overlaps]}>
            <CoverThumb uri={book.cover_url} title={book.title} width={28} radius={5} />
          </View>
        ))}
      </View>
      <View style={s.texts}>
        <Text style={s.title}>{t.lenderShelf.oweTitle(count)}</Text>
        {onScan && <Text style={s.action}>{t.awayBatch.actionScanBulkReturn}</Text>}
      </View>
      {onScan && <IconChevronRight size={16} strokeWidth={2.2} color={c.accentText} />}
    </MaybeButton>
  );
}

/**
 * The border of a cover has the colour of the card, so overlapping covers look separated by a thin
 * gap.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  covers: { flexDirection: 'row' },
  cover: { borderRadius: 6, borderWidth: 1, borderColor: c.surface },
  overlaps: { marginLeft: -10 },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  action: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.accentText },
}));
