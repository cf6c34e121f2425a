/*
 * Draws one cell of the cover grid: cover, title and one line of details, for a single book or a
 * set. What the line says and whether the cover has a badge depend on the kind of entry and on
 * setTitle. While the user is selecting, the cell acts as a checkbox with a tick over its cover;
 * the press still goes to the same onPress, so the caller decides what it means.
 */
import { memo } from 'react';
import { Pressable, View } from 'react-native';

import { shownTitle } from '@/strings/shown-title';
import { useServiceOffers } from '@/sync/service-offers';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type ShelfEntry } from '../facts/fold';
import { CellCover } from './cell-cover';
import { PickTick } from './pick-tick';
import { bookStatusMeta, coverOf, isPending, type SetCounts, setCountLine } from './status';

interface BookCellProps extends SetCounts {
  book: ShelfEntry;
  width: number;
  /** The title of the book's set, if the shelf shows that set as its single books. */
  setTitle?: string;
  scanShot?: string;
  onPress: (id: string) => void;
  /**
   * If left out, the cell gets no long press handler at all.
   */
  onLongPress?: (id: string) => void;
  selecting?: boolean;
  selected?: boolean;
}

/** A book or a set among the covers; drawn again only when something that it shows changes. */
export const BookCell = memo(function BookCell({
  book,
  width,
  setTitle,
  scanShot,
  onPress,
  onLongPress,
  selecting = false,
  selected = false,
  ...counts
}: BookCellProps) {
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  const { evaluates } = useServiceOffers(book);
  // The first match wins: a set shows its counts, a book with a setTitle shows that title, and any
  // other book shows its status.
  const meta =
    book.kind === 'set'
      ? { text: setCountLine(counts, t), color: c.accentText }
      : setTitle !== undefined
        ? { text: setTitle, color: c.accentText }
        : bookStatusMeta(book, t, c, evaluates);
  const number = book.volume_no;
  // The badge has three states. For a volume 3 with a setTitle it shows 3; if volume_no is null it
  // appears without a number or label; without a setTitle, volBadge is undefined and there is no
  // badge.
  const badge = book.kind !== 'set' && setTitle !== undefined;
  return (
    <Pressable
      accessibilityRole={selecting ? 'checkbox' : 'button'}
      aria-checked={selecting ? selected : undefined}
      accessibilityLabel={[shownTitle(book, t), meta.text].filter(Boolean).join(', ')}
      onPress={() => onPress(book.id)}
      onLongPress={onLongPress && (() => onLongPress(book.id))}
      style={{ width }}
    >
      <CellCover
        uri={coverOf(book, counts.volumes)}
        title={book.title}
        width={width}
        pending={isPending(book)}
        scanShot={scanShot}
        volBadge={badge ? number : undefined}
        volLabel={badge && number !== null ? t.shelfView.volBadge(number) : undefined}
      />
      {selecting && (
        <View style={s.tick}>
          <PickTick selected={selected} />
        </View>
      )}
      <Text numberOfLines={1} style={s.title}>
        {book.title}
      </Text>
      <Text numberOfLines={1} style={[s.meta, { color: meta.color }]}>
        {meta.text}
      </Text>
    </Pressable>
  );
});

/**
 * The tick sits at the top right, away from the badge at the bottom left of the cover.
 */
const useStyles = themedStyles((c) => ({
  tick: { position: 'absolute', top: 6, right: 6 },
  title: {
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink,
    marginTop: 7,
  },
  meta: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, marginTop: 1 },
}));
