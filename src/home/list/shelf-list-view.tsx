import { useNavigation } from 'expo-router';
import { type ReactElement, type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { FlatList, type ScrollViewProps, View } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { hidesByScrolling } from '@/platform/keyboard';
import { Text } from '@/ui/text';
import { Font, ShelfColumn, themedStyles, useCapsuleInset } from '@/ui/theme';
import { useBackToTop } from '@/ui/use-back-to-top';
import { whenInFront } from '@/ui/when-in-front';

import { BookCell } from '../cells/book-cell';
import { ShelfListRow } from '../cells/shelf-list-row';
import { VolumeRow } from '../cells/volume-row';
import { type ShelfEntry, volumesOf } from '../facts/fold';
import { spreadSetOf } from './arrange';
import { GRID_GAP, sameBooksAt, type ShelfRow } from './rows';
import { type ShelfList } from './use-shelf-list';

interface ShelfBookFacts {
  catalogVolumeCounts: ReadonlyMap<string, number>;
  readIds: ReadonlySet<string>;
  shelfReadCounts: ReadonlyMap<string, number>;
  scanShots: ReadonlyMap<string, string>;
}

export interface ShelfListHandle {
  scrollTo: (offset: number) => void;
}

interface ShelfListViewProps extends Pick<
  ScrollViewProps,
  'onScroll' | 'onScrollEndDrag' | 'refreshControl'
> {
  list: ShelfList;
  facts: ShelfBookFacts;
  /** What the books are searched by. */
  query: string;
  /** The height of what lies over the top of the list. */
  top: number;
  /** The selected books; null unless the user is selecting some. */
  picked: ReadonlySet<string> | null;
  onPress: (id: string) => void;
  onLongPress: (id: string) => void;
  empty: ReactElement;
  footer: ReactElement | null;
  handle?: Ref<ShelfListHandle>;
}

/** The covers or rows of the shelf. All heights are known: nothing is measured while scrolling. */
export function ShelfListView(props: ShelfListViewProps) {
  const { list, top, handle } = props;
  const { rows, offsets, view, seed } = list;
  const s = useStyles();
  const bottom = useCapsuleInset();
  const flatList = useRef<FlatList<ShelfRow>>(null);
  const scrollTo = useHandler((offset: number) =>
    flatList.current?.scrollToOffset({ offset, animated: false }),
  );
  useImperativeHandle(handle, () => ({ scrollTo }));
  useBackToTop([list.filter, list.language, props.query].join(), () => scrollTo(0));
  // Another order or layout gets a new list, which begins at the top, with few rows to draw.
  const listKey = [view.layout, view.order, seed].join();
  const noteScroll = useSameBooks(list, listKey, scrollTo);
  const isGrid = view.layout === 'grid';
  return (
    <FlatList
      key={listKey}
      ref={flatList}
      data={rows}
      keyExtractor={(row) => row.key}
      renderItem={({ item }) => <Row {...props} row={item} />}
      getItemLayout={(_, index) => ({
        index,
        offset: top + offsets[index],
        length: offsets[index + 1] - offsets[index],
      })}
      initialNumToRender={isGrid ? 6 : 10}
      maxToRenderPerBatch={isGrid ? 3 : 6}
      windowSize={5}
      contentContainerStyle={[s.content, { paddingTop: top, paddingBottom: bottom }]}
      {...hidesByScrolling}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={(event) => {
        noteScroll(event.nativeEvent.contentOffset.y);
        props.onScroll?.(event);
      }}
      onScrollEndDrag={props.onScrollEndDrag}
      refreshControl={props.refreshControl}
      ListEmptyComponent={props.empty}
      ListFooterComponent={props.footer}
    />
  );
}

/** Keeps the same books in view when the window's width changes, as on a tablet that is turned. */
function useSameBooks(
  { rows, offsets, cell }: ShelfList,
  listKey: string,
  scrollTo: (offset: number) => void,
) {
  const navigation = useNavigation();
  const laidOut = { rows, offsets, width: cell.width };
  const drawn = useRef(laidOut);
  /**
   * Where the user has scrolled to, how the books lay then, and how far the list is scrolled now. If
   * each turn began where the last one has led, the list would move up by a row every time.
   */
  const place = useRef({ y: 0, among: laidOut, now: 0 });
  // A new list tells of no scrolling until the user moves it.
  useLayoutEffect(() => void (place.current = { y: 0, among: drawn.current, now: 0 }), [listKey]);
  useLayoutEffect(() => {
    const isTurned = drawn.current.width !== cell.width;
    drawn.current = { rows, offsets, width: cell.width };
    const { y, among, now } = place.current;
    if (!isTurned) place.current = { y: now, among: drawn.current, now };
    else if (y > 0) {
      place.current.now = sameBooksAt(y, among, drawn.current);
      const show = () => scrollTo(place.current.now);
      show();
      // In a browser, a list can't scroll while another page covers all of it.
      whenInFront(navigation, show);
    }
  }, [rows, offsets, cell.width, scrollTo, navigation]);
  return (y: number) => {
    if (Math.abs(y - place.current.now) < 1) return;
    place.current = { y, among: drawn.current, now: y };
  };
}

function Row({ row, ...props }: ShelfListViewProps & { row: ShelfRow }) {
  const { list, facts, picked, onPress, onLongPress } = props;
  const { shelf, view, cell } = list;
  const s = useStyles();
  const factsOf = ({ id }: ShelfEntry) => ({
    volumes: volumesOf(shelf, id),
    ownedCount: shelf.ownedBySet.get(id) ?? 0,
    catalogTotal: facts.catalogVolumeCounts.get(id) ?? 0,
    readIds: facts.readIds,
    scanShot: facts.scanShots.get(id),
    selecting: picked !== null,
    selected: picked?.has(id),
  });
  const readsOf = ({ id }: ShelfEntry) => facts.shelfReadCounts.get(id) ?? 0;

  switch (row.type) {
    case 'head':
      return <Text style={s.head}>{row.letter}</Text>;
    case 'grid':
      return (
        <View style={s.grid}>
          {row.books.map((book) => (
            <BookCell
              key={book.id}
              book={book}
              width={cell.width}
              setTitle={spreadSetOf(book, shelf, view)?.title}
              onPress={onPress}
              onLongPress={onLongPress}
              {...factsOf(book)}
            />
          ))}
        </View>
      );
    case 'vol':
      return (
        <VolumeRow
          book={row.book}
          reads={readsOf(row.book)}
          scanShot={facts.scanShots.get(row.book.id)}
          onPress={onPress}
        />
      );
    case 'item':
      return (
        <ShelfListRow
          book={row.book}
          reads={readsOf(row.book)}
          expanded={row.book.kind === 'set' ? list.isOpen(row.book.id) : null}
          onToggle={list.toggle}
          onPress={onPress}
          onLongPress={onLongPress}
          {...factsOf(row.book)}
        />
      );
  }
}

const useStyles = themedStyles((c) => ({
  content: ShelfColumn,
  head: {
    height: 36,
    lineHeight: 36,
    fontFamily: Font.bold,
    fontSize: 15,
    color: c.ink,
  },
  grid: { flexDirection: 'row', gap: GRID_GAP, marginBottom: GRID_GAP },
}));
