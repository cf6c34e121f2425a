/*
 * Shows a sheet in which the user browses or searches the family's books and taps them onto a
 * list. PickerBody picks the rows: search results when there is a query, otherwise groups that may
 * load twice, first without and then with the related ids. useBox sizes the list and moves the
 * search field as it scrolls. The picker stores no choice itself; taps go up through the props,
 * and the ticks come back in `inList`.
 */
import { useEffect, useRef, useState } from 'react';
import {
  FlatList,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  useWindowDimensions,
  View,
} from 'react-native';
import Animated, { css, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { relatedQuery } from '@/api/related-books';
import { CapsuleHeight } from '@/constants/metrics';
import { clamp } from '@/lib/clamp';
import { hidesByScrolling } from '@/platform/keyboard';
import { type ListSummary } from '@/store/book-lists';
import { listPickableBooks, listPickableGroups, type PickableBook } from '@/store/book-picker';
import { useLocalLoad } from '@/store/use-local-load';
import { BottomSheet, sheetBodyMax } from '@/ui/bottom-sheet';
import { FloatingCapsuleInset } from '@/ui/capsule';
import { scrolledToEnd } from '@/ui/fade-scroll';
import { ScrollFade } from '@/ui/scroll-fade';
import { SearchBox } from '@/ui/search-box';
import { SheetTitle } from '@/ui/sheet-title';
import { themedStyles, useColors } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useKeyboardHeight } from '@/ui/use-keyboard-height';
import { useStrings } from '@/ui/use-strings';

import { PickerRowView } from './picked-rows';
import { browseRows, type PickerRow, ROW_HEIGHT, rowOffsets, searchRows } from './picker-rows';
import { type RelatedIds, useRelatedIds } from './use-related-ids';

const TYPING_MS = 150;
const TITLE = 44;
/**
 * Serves as the height of the search field, the top padding of the list, the start of the row
 * offsets and the furthest slide, which all have to agree.
 */
const BAND = 58;
const FADE = 52;
const LIST_END = 8;

interface ListBookPickerProps {
  visible: boolean;
  list: ListSummary | null;
  inList: ReadonlySet<string>;
  onToggle: (book: PickableBook) => void;
  /** Adds the whole set of a volume. */
  onAddSet?: (book: PickableBook) => void;
  onClose: () => void;
  /** Searches for books that the family doesn't have. Called once the sheet is gone. */
  onSearchWeb: (query: string) => void;
}

/** Offers the family's books and wishes for one of its lists. */
export function ListBookPicker(props: ListBookPickerProps) {
  const { visible, list, onClose } = props;
  const { common } = useStrings();
  const related = useRelatedIds(list ? relatedQuery(list.title, list.description) : '', visible);
  const after = useAfterSheet();
  // The search is queued before the sheet is told to close, so it is in place when onClosed
  // reports that the sheet has gone.
  const searchWeb = (query: string) => {
    after.then(() => props.onSearchWeb(query));
    onClose();
  };
  // The local searchWeb must come after the spread, or the caller's onSearchWeb would run while
  // the sheet is still open.
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      action={{ label: common.done, icon: 'close', onPress: onClose }}
    >
      <PickerBody {...props} onSearchWeb={searchWeb} related={related} />
    </BottomSheet>
  );
}

/** Whole rows, and half of one that shows that there are more. */
function boxHeight(available: number): number {
  // Suppose a head is 40 high and a book 70. Then 500 available gives 58 + 40 + 35 = 133 fixed and
  // 5 whole rows, so 483 in all. The result is never below the fixed part, even when less is
  // available.
  const fixed = BAND + ROW_HEIGHT.head + ROW_HEIGHT.book / 2;
  const rows = Math.floor((available - fixed) / ROW_HEIGHT.book);
  return fixed + Math.max(0, rows) * ROW_HEIGHT.book;
}

function useTyped() {
  const [text, setText] = useState('');
  const [query, setQuery] = useState('');
  // Each keystroke cancels the timer of the one before, so a search starts only after a pause of
  // 150 ms. Clearing the field waits just as long before the groups return.
  useEffect(() => {
    const timer = setTimeout(() => setQuery(text.trim()), TYPING_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return { text, setText, query };
}

function PickerBody(props: ListBookPickerProps & { related: RelatedIds }) {
  const { list, related } = props;
  const s = useStyles();
  const { sheet } = useColors();
  const { bookLists: t } = useStrings();
  const { text, setText, query } = useTyped();
  const [expanded, setExpanded] = useState(false);
  const found = useLocalLoad(async () => (query ? listPickableBooks(query) : []), query);

  const { ids, late } = related;
  // True until the related ids arrive or they are declared late.
  const waits = !ids && !late;
  // The key is 'true true' while waiting, 'false true' when the ids are late and 'false false'
  // once they are there. The groups load at each of the last two, so late ids still improve the
  // list.
  const loaded = useLocalLoad(async () => {
    if (waits) return null;
    return { groups: await listPickableGroups(ids ?? []), relating: !ids };
  }, `${waits} ${!ids}`);
  // The books on the screen stay until those that the service finds for this list are loaded.
  const [groups, setGroups] = useState(loaded.data);
  // Set during render, so React starts over before it draws the children. The comparison stops
  // this from repeating without end.
  if (loaded.data && loaded.data !== groups) setGroups(loaded.data);

  const rows = query
    ? searchRows(query, found.data, t)
    : browseRows(
        {
          groups: groups?.groups,
          relating: groups?.relating ?? false,
          listTitle: list?.title ?? '',
          expanded,
        },
        t,
      );
  // FlatList relies on these offsets without measuring. They start at BAND for the top padding,
  // and each row must be exactly as high as ROW_HEIGHT says.
  const offsets = rowOffsets(rows, BAND);
  // Part of the key of the animated view, so the list is mounted anew and fades in when its rows
  // are ready.
  const isReady = query ? !!found.data : !!groups;

  const { list: listRef, toTop, end, hasMore, bandStyle, ...box } = useBox();
  // toTop keeps its identity, so after mounting this runs only when the query or the fold changes.
  useEffect(toTop, [query, expanded, toTop]);
  return (
    <View>
      <SheetTitle style={s.title}>{t.pickTitle}</SheetTitle>
      <View style={{ height: box.height }}>
        <Animated.View key={String(isReady)} style={[s.list, isReady && fadeIn]}>
          <FlatList
            ref={listRef}
            data={rows}
            keyExtractor={({ key }) => key}
            renderItem={({ item }) => (
              <PickerRowView
                row={item}
                inList={props.inList}
                onToggle={props.onToggle}
                onAddSet={props.onAddSet}
                onSearchWeb={props.onSearchWeb}
                onFold={() => setExpanded(!expanded)}
              />
            )}
            getItemLayout={(_, index) => ({
              index,
              offset: offsets[index]!,
              length: ROW_HEIGHT[rows[index]!.type],
            })}
            initialNumToRender={14}
            windowSize={7}
            contentContainerStyle={{ paddingTop: BAND, paddingBottom: end }}
            {...hidesByScrolling}
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
            scrollEventThrottle={16}
            onScroll={box.onScroll}
            onContentSizeChange={box.onContent}
          />
        </Animated.View>
        <ScrollFade height={FADE} color={sheet} visible={hasMore} />
        <Animated.View style={[s.band, bandStyle]}>
          <SearchBox
            hint={t.pickSearch}
            clears
            autoCorrect={false}
            value={text}
            onChangeText={setText}
          />
        </Animated.View>
      </View>
    </View>
  );
}

const fadeIn = {
  animationName: css.keyframes({ from: { opacity: 0 }, to: { opacity: 1 } }),
  animationDuration: 180,
};

/** The height of the list, and its search field, which slides away as the user scrolls down. */
function useBox() {
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const list = useRef<FlatList<PickerRow>>(null);
  // A ref, because a new position on every scroll event shouldn't cause a render.
  const lastY = useRef(0);
  const hidden = useSharedValue(0);
  const [hasMore, setHasMore] = useState(false);
  // Made once through the state initializer, which gives effects a stable function. The search
  // field is brought back here directly, without relying on a scroll event.
  const [toTop] = useState(() => () => {
    lastY.current = 0;
    hidden.set(0);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  });

  const height = boxHeight(Math.max(200, sheetBodyMax(window.height, insets, true) - 16 - TITLE));
  const below = Math.max(insets.bottom, 16) + 14 + FloatingCapsuleInset;
  // With the keyboard up, extra padding lets the last rows scroll clear of it and the capsule.
  // `below` is taken off that sum, and LIST_END is the least that remains.
  const end = keyboard > 0 ? Math.max(LIST_END, keyboard + 20 + CapsuleHeight - below) : LIST_END;
  const bandStyle = useAnimatedStyle(() => ({ transform: [{ translateY: -hidden.value }] }));
  return {
    list,
    height,
    end,
    hasMore,
    toTop,
    bandStyle,
    onScroll(event: NativeSyntheticEvent<NativeScrollEvent>) {
      const { y } = event.nativeEvent.contentOffset;
      // Follows the finger within 0 to 58. Scrolling from 0 to 30 hides 30, going on to 200 hides
      // all 58, and 20 back up leaves 38 hidden. The limit of `y` keeps a gap from opening above
      // the first row, and a bounce past the top gives 0.
      hidden.set(clamp(hidden.get() + y - lastY.current, 0, Math.max(0, Math.min(BAND, y))));
      // Updated after the line above, which needs the previous position for its difference.
      lastY.current = y;
      setHasMore(!scrolledToEnd(event));
    },
    // Rows can change without a scroll event, so the fade is worked out again here. One point is
    // allowed for rounding.
    onContent: (_: number, content: number) => setHasMore(lastY.current + height < content - 1),
  };
}

const useStyles = themedStyles((c) => ({
  title: { height: TITLE },
  list: { flex: 1 },
  band: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: BAND,
    paddingBottom: 10,
    justifyContent: 'center',
    backgroundColor: c.sheet,
  },
}));
