/*
 * Draws one lender as a heading above a sideways scrolling row of covers. The heading opens the
 * lender and a cover opens its book. Only the first covers are drawn; if there are more books, a
 * last tile leads to the lender like the heading does. The number of covers also decides whether
 * the row claims swipes for itself and whether its right edge fades.
 */
import { Pressable, ScrollView, View } from 'react-native';

import { type AwayBook } from '@/store/away';
import { type UiStrings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconChevronRight } from '@/ui/icons';
import { useRowReach } from '@/ui/row-reach';
import { ScrollFade } from '@/ui/scroll-fade';
import { useKeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import {
  COVER_ASPECT,
  Font,
  Radius,
  ShelfColumn,
  Space,
  themedStyles,
  useColors,
} from '@/ui/theme';

/**
 * With 8 books the lane shows 8 covers and no extra tile; with 9 it shows 8 covers and the tile.
 */
const LANE_MAX = 8;
/**
 * Shared by the cover, its cell and the last tile, so that they line up.
 */
const COVER_W = 68;

interface LenderLaneProps {
  t: UiStrings;
  name: string;
  /**
   * Can differ from the length of books: a set that went back with 3 volumes is one cover here but
   * counts as 3.
   */
  count: number;
  lastDate: string | null;
  /** How many of the lender's books are still at home. */
  owe: number;
  /** The books that went back to the lender, the latest first. */
  books: AwayBook[];
  onOpen: () => void;
  onBook: (id: string) => void;
}

/** A lender, with the covers of the books that went back. */
export function LenderLane({ t, name, count, lastDate, owe, ...props }: LenderLaneProps) {
  const s = useStyles();
  const c = useColors();
  // Used as a negative right margin, so the covers run on past the right edge of the text column.
  const reach = useRowReach(ShelfColumn);
  const { lenderShelf } = t;
  const { onOpen, onBook } = props;
  // The order is latest first, so the cut drops the oldest returns. Whether the last tile shows
  // must be tested on props.books, as this shortened list is never longer than LANE_MAX.
  const books = props.books.slice(0, LANE_MAX);
  // Up to three covers need no scrolling, so a swipe over them is meant for the tabs.
  const keepSwipe = useKeepSwipe({ enabled: books.length > 3 });
  // The fade starts at five covers, one later than the swipe handling. With cells of 68 and gaps
  // of 10, three covers are 224 wide, four are 302 and five are 380.
  return (
    <View style={s.lane}>
      <Pressable accessibilityRole="button" onPress={onOpen} style={s.head}>
        <View style={s.who}>
          <View style={s.nameLine}>
            <Text numberOfLines={1} style={s.name}>
              {name}
            </Text>
            {owe > 0 && (
              <View style={s.owe}>
                <Text style={s.oweText}>{lenderShelf.laneOwe(owe)}</Text>
              </View>
            )}
          </View>
          <Text numberOfLines={1} style={s.meta}>
            {lenderShelf.laneMeta(count, lastDate)}
          </Text>
        </View>
        <View style={s.all}>
          <Text style={s.allText}>{lenderShelf.laneAll(count)}</Text>
          <IconChevronRight size={14} strokeWidth={2.2} color={c.accentText} />
        </View>
      </Pressable>
      <View style={{ marginRight: -reach }} {...keepSwipe}>
        <ScrollView
          horizontal
          keyboardShouldPersistTaps="handled"
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={s.covers}
        >
          {books.map(({ id, title, cover_url }) => (
            <Pressable
              key={id}
              accessibilityRole="button"
              accessibilityLabel={title}
              onPress={() => onBook(id)}
              style={s.cell}
            >
              <CoverThumb uri={cover_url} title={title} width={COVER_W} radius={8} />
              <Text numberOfLines={1} style={s.title}>
                {title}
              </Text>
            </Pressable>
          ))}
          {props.books.length > LANE_MAX && (
            <Pressable accessibilityRole="button" onPress={onOpen} style={s.more}>
              <Text style={s.moreText}>{lenderShelf.laneAll(count)}</Text>
            </Pressable>
          )}
        </ScrollView>
        <ScrollFade side="right" height={28} color={c.ground} visible={books.length > 4} />
      </View>
    </View>
  );
}

/**
 * The name may shrink, so a long one is cut off before it pushes the chip beside it out of the
 * line. The right padding of the covers lets the last one scroll clear of the edge. The last tile
 * gets its height from COVER_W and COVER_ASPECT, to be as tall as a cover of that width.
 */
const useStyles = themedStyles((c) => ({
  lane: { marginBottom: 22 },
  head: { flexDirection: 'row', alignItems: 'flex-start', marginBottom: 10 },
  who: { flex: 1 },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.ink },
  owe: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  oweText: { fontFamily: Font.semibold, fontSize: 11, color: c.accentText },
  meta: { marginTop: 3, fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  all: { flexDirection: 'row', alignItems: 'center', gap: 2, marginLeft: 10, marginTop: 2 },
  allText: { fontFamily: Font.semibold, fontSize: 13, color: c.accentText },
  covers: { gap: 10, paddingRight: Space.page },
  cell: { width: COVER_W },
  title: { marginTop: 6, fontFamily: Font.regular, fontSize: 11, lineHeight: 14, color: c.ink },
  more: {
    width: COVER_W,
    height: COVER_W / COVER_ASPECT,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: c.line,
    alignItems: 'center',
    justifyContent: 'center',
  },
  moreText: { fontFamily: Font.semibold, fontSize: 12, color: c.accentText },
}));
