/*
 * Draws the log tab's scrolling list: the given header, the mode chips if the data has modes, a
 * row for each reading, then the empty message and the footer. The chips travel as an ordinary
 * list item so that they can stick to the top. The rows share one keeper, so that opening one
 * closes another, and a drag in a row turns the list's scrolling off until it ends. Measured
 * heights and the scroll position let a change of mode put the new rows right below the stuck
 * chips.
 */
import { type ReactElement, useRef, useState } from 'react';
import { FlatList, View } from 'react-native';

import { type AccessRecord } from '@/api/access';
import { type ListedLog } from '@/store/reading-logs';
import { EmptyStateArt } from '@/ui/empty-state-art';
import { SectionLabel } from '@/ui/card';
import { FirstSyncWait } from '@/ui/first-sync-wait';
import { Text } from '@/ui/text';
import { Column, Font, Space, themedStyles, useCapsuleInset } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LogData, type LogMode } from './load-log';
import { LogRow } from './log-row';
import { ModeChips } from './mode-chips';
import { openRowKeeper } from './swipeable-row';

interface LogListProps {
  data: LogData;
  rows: ListedLog[];
  access: AccessRecord;
  header: ReactElement;
  footer: ReactElement | null;
  /** What the list says while there is no reading yet. */
  empty: { text: string; art: boolean };
  onMode: (mode: LogMode) => void;
  onEnd: () => void;
  onEdit: (log: ListedLog) => void;
  onDelete: (log: ListedLog) => void;
  onOpenBook: (bookId: string) => void;
}

/**
 * Stands for the chips among the readings. Being a string, it is told apart from a log by `===`
 * and serves as its own key.
 */
const MODES = 'modes';
type Item = ListedLog | typeof MODES;

/** The readings, the newest first, below a header that sums them up. */
export function LogList(props: LogListProps) {
  const { data, rows, access, empty, onMode } = props;
  const s = useStyles();
  const { logsPage: t } = useStrings();
  const bottom = useCapsuleInset();
  const list = useRef<FlatList<Item>>(null);
  // Made once and handed to the rows: a new keeper in each render would forget which row is open.
  const [keeper] = useState(openRowKeeper);
  const [dragging, setDragging] = useState(false);
  // With chips, the two heights add up to the content's minimum height. A header of 300 and a list
  // of 600 make it at least 900, so even a mode with a single reading can be scrolled to 300,
  // where the chips stick.
  const [heights, setHeights] = useState({ header: 0, list: 0 });
  // A ref, not state: only `choose` reads it, so scrolling need not render the list again.
  const scrolled = useRef(0);

  const choose = (mode: LogMode) => {
    // If the chips stick to the top, they stay there, and the new list begins right below them.
    if (scrolled.current > heights.header)
      list.current?.scrollToOffset({ offset: heights.header, animated: false });
    onMode(mode);
  };
  const items: Item[] = data.hasModes ? [MODES, ...rows] : rows;
  const header = (
    <View
      onLayout={({ nativeEvent: { layout } }) =>
        setHeights((was) => ({ ...was, header: layout.height }))
      }
    >
      {props.header}
      <SectionLabel text={t.recent} style={[s.recent, data.hasModes && s.aboveChips]} />
    </View>
  );
  // The empty message sits in the footer because the chips keep `items` from being empty.
  // `isFirst` and `isLast` compare with `rows` for the same reason: with chips, item 0 is not a
  // reading.
  return (
    <FlatList
      ref={list}
      data={items}
      keyExtractor={(item) => (item === MODES ? MODES : item.id)}
      renderItem={({ item }) =>
        item === MODES ? (
          <ModeChips data={data} isChild={access.isChild} onChoose={choose} />
        ) : (
          <LogRow
            log={item}
            data={data}
            access={access}
            isFirst={item === rows[0]}
            isLast={item === rows.at(-1)}
            keeper={keeper}
            onDrag={setDragging}
            onEdit={props.onEdit}
            onDelete={props.onDelete}
            onOpenBook={props.onOpenBook}
          />
        )
      }
      // The header counts as item 0, so the chips are item 1.
      stickyHeaderIndices={data.hasModes ? [1] : undefined}
      ListHeaderComponent={header}
      ListFooterComponent={
        <>
          {rows.length === 0 && (
            <FirstSyncWait>
              <View style={s.empty}>
                {empty.art && <EmptyStateArt kind="log" />}
                <Text style={s.emptyText}>{empty.text}</Text>
              </View>
            </FirstSyncWait>
          )}
          {props.footer}
        </>
      }
      scrollEnabled={!dragging}
      onLayout={({ nativeEvent: { layout } }) =>
        setHeights((was) => ({ ...was, list: layout.height }))
      }
      onScroll={({ nativeEvent }) => void (scrolled.current = nativeEvent.contentOffset.y)}
      scrollEventThrottle={16}
      onEndReached={props.onEnd}
      onEndReachedThreshold={0.5}
      initialNumToRender={8}
      maxToRenderPerBatch={8}
      windowSize={7}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[
        s.content,
        { paddingBottom: bottom },
        data.hasModes && { minHeight: heights.header + heights.list },
      ]}
    />
  );
}

const useStyles = themedStyles((c) => ({
  content: Column,
  recent: { marginTop: Space.sectionGap, marginBottom: 10 },
  aboveChips: { marginBottom: 2 },
  empty: { alignItems: 'center', gap: 14, paddingVertical: 28 },
  emptyText: {
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink3,
    textAlign: 'center',
  },
}));
