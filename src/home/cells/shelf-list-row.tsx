/*
 * Draws one entry of the shelf, a book or a set, as a row with up to two press areas side by side.
 * The large area reports a press or long press with the entry's id, and the small one asks for a
 * set to be opened or closed. The line below the title comes from `setCountLine` for a set and
 * from `bookStatusMeta` for a book. The row holds no state of its own: whether it is open, picked
 * or part of a selection comes in through the props.
 */
import { memo } from 'react';
import { Pressable, View } from 'react-native';

import { shownTitle } from '@/strings/shown-title';
import { useServiceOffers } from '@/sync/service-offers';
import { CoverThumb } from '@/ui/cover-thumb';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type ShelfEntry } from '../facts/fold';
import { PickTick } from './pick-tick';
import { bookStatusMeta, coverOf, isPending, type SetCounts, setCountLine } from './status';

/**
 * The fields of `SetCounts` aren't named in the component's parameters; they are gathered by
 * `...counts`. A new prop that isn't destructured there ends up in `counts` too.
 */
interface ShelfListRowProps extends SetCounts {
  book: ShelfEntry;
  /** How often the child has read the book. */
  reads: number;
  /** Whether a set is open; null for a book. */
  expanded: boolean | null;
  /**
   * Called by the small button alone, which is drawn when `expanded` isn't null and nothing is
   * being selected.
   */
  onToggle: (id: string) => void;
  scanShot?: string;
  /**
   * The callbacks take the id, so one function can serve many rows. `memo` compares props by
   * identity, so a new function or a new `volumes` array draws the row again.
   */
  onPress: (id: string) => void;
  onLongPress?: (id: string) => void;
  selecting?: boolean;
  /**
   * Has an effect only while `selecting` is true.
   */
  selected?: boolean;
}

/** A book or a set in the list; drawn again only when something that it shows changes. */
export const ShelfListRow = memo(function ShelfListRow({
  book,
  reads,
  expanded,
  onToggle,
  scanShot,
  onPress,
  onLongPress,
  selecting = false,
  selected = false,
  ...counts
}: ShelfListRowProps) {
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  // A hook, so it runs for sets as well. `evaluates` matters only in the last case of
  // `bookStatusMeta`, where it decides between a "not analyzed" text and none.
  const { evaluates } = useServiceOffers(book);
  const status = bookStatusMeta(book, t, c, evaluates);
  // With 3 books owned of 5 in the catalogue, a set shows `setMetaOwned(3, 5)`. For a book, `text`
  // must follow the spread to replace the bare status, while the status colour stays. An empty
  // status is filtered out, so no separator is left dangling.
  const meta =
    book.kind === 'set'
      ? { text: setCountLine(counts, t), color: c.accentText }
      : {
          ...status,
          text: [t.shelfView.readCount(reads), status.text].filter(Boolean).join(' · '),
        };
  // The toggle is a sibling of the large area, not its child, so pressing it doesn't also trigger
  // `onPress`.
  return (
    <View style={s.row}>
      <Pressable
        accessibilityRole={selecting ? 'checkbox' : 'button'}
        aria-checked={selecting ? selected : undefined}
        accessibilityLabel={[shownTitle(book, t), book.author, meta.text]
          .filter(Boolean)
          .join(', ')}
        onPress={() => onPress(book.id)}
        onLongPress={onLongPress && (() => onLongPress(book.id))}
        style={s.book}
      >
        <CoverThumb
          uri={coverOf(book, counts.volumes)}
          title={book.title}
          width={44}
          radius={5}
          pending={isPending(book)}
          scanShot={scanShot}
        />
        <View style={s.texts}>
          <Text numberOfLines={1} style={s.title}>
            {book.title}
          </Text>
          {book.author && (
            <Text numberOfLines={1} style={s.author}>
              {book.author}
            </Text>
          )}
          <Text numberOfLines={1} style={[s.meta, { color: meta.color }]}>
            {meta.text}
          </Text>
        </View>
        {selecting ? (
          <PickTick selected={selected} />
        ) : (
          expanded === null && <MIcon name="chevronRight" size={20} color={c.chevron} />
        )}
      </Pressable>
      {!selecting && expanded !== null && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={expanded ? t.shelfView.collapse : t.shelfView.expand}
          aria-expanded={expanded}
          hitSlop={8}
          onPress={() => onToggle(book.id)}
          style={s.toggle}
        >
          <MIcon name={expanded ? 'expandLess' : 'expandMore'} size={20} color={c.ink3} />
        </Pressable>
      )}
    </View>
  );
});

/**
 * The text lines take 20 + 16 + 16 points and two gaps of 1, so 54 of the fixed 76. `meta` has no
 * colour here because the row adds it from the status.
 */
const useStyles = themedStyles((c) => ({
  row: {
    height: 76,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: c.line,
  },
  book: { flex: 1, height: '100%', flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 1 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  author: { fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink3 },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 16 },
  toggle: {
    width: 32,
    height: 32,
    marginLeft: 6,
    borderRadius: 16,
    backgroundColor: c.chipSoft,
    alignItems: 'center',
    justifyContent: 'center',
  },
}));
