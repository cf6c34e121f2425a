/*
 * Draws the rows of a list for tidying, beneath a bar that counts the ticked books and ticks all
 * or none. The order, notes and ticks belong to the parent, and changes go back to it through
 * callbacks. `useRowDrag` turns touches on a row's handle into a new order. For that, the scroll
 * view's callbacks keep `frame` up to date, and the rows report their heights.
 */
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, View } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { type ListItem } from '@/store/list-items';
import { FilterChip } from '@/ui/filter-chip';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles } from '@/ui/theme';
import { TypingScroll } from '@/ui/typing-scroll';
import { useStrings } from '@/ui/use-strings';

import { TidyRow } from './tidy-row';
import { useRowDrag } from './use-row-drag';

const FIRST_ROWS = 12;
const MORE_ROWS = 24;

/** How many rows are drawn: those seen first don't wait for hundreds of text boxes. */
function useDrawnRows(count: number): number {
  // A list of 40 books draws 12 rows, then 36, then 60. The number may pass the length, as `slice`
  // stops at the end.
  const [drawn, setDrawn] = useState(FIRST_ROWS);
  useEffect(() => {
    // Ends the chain of frames once all rows are drawn. A list that grows later starts it again
    // through `count`.
    if (drawn >= count) return;
    const next = requestAnimationFrame(() => setDrawn(drawn + MORE_ROWS));
    // Drops a frame still pending when the list goes away or its length changes.
    return () => cancelAnimationFrame(next);
  }, [drawn, count]);
  return drawn;
}

interface TidyListProps {
  order: string[];
  setOrder: (order: string[]) => void;
  byId: ReadonlyMap<string, ListItem>;
  notes: ReadonlyMap<string, string>;
  onNote: (bookId: string, note: string) => void;
  picked: ReadonlySet<string>;
  onTogglePick: (bookId: string) => void;
  onPickAll: (on: boolean) => void;
  bottomPad: number;
}

/** The books of a list, to be dragged, described and ticked. */
export function TidyList(props: TidyListProps) {
  const { order, byId, notes, picked, bottomPad } = props;
  const s = useStyles();
  const { bookLists: t } = useStrings();
  const scroll = useRef<ScrollView>(null);
  const box = useRef<View>(null);
  // A ref, because scrolling changes it all the time and nothing drawn here depends on it. The
  // drag reads it between renders, and writes `y` itself when it scrolls the list.
  const frame = useRef({ y: 0, top: 0, height: 0, content: 0 });
  const drag = useRowDrag({ order, setOrder: props.setOrder, scroller: scroll, frame });
  // The rows are memoised, so they can skip a render only while the functions they get stay the
  // same.
  const onNote = useHandler(props.onNote);
  const onTogglePick = useHandler(props.onTogglePick);

  const drawn = useDrawnRows(order.length);
  const isDragging = drag.liftedId !== null;
  // `every` is true for an empty list, so the length is checked too. The chip then still offers to
  // pick all.
  const all = order.length > 0 && order.every((id) => picked.has(id));
  return (
    <View ref={box} style={s.page}>
      <TypingScroll
        ref={scroll}
        scrollEnabled={!isDragging}
        onLayout={({ nativeEvent }) => {
          frame.current.height = nativeEvent.layout.height;
          // Measured in the window, because the drag subtracts `top` from the finger's `moveY` to
          // see how near an edge it is.
          box.current?.measureInWindow((_x, top) => void (frame.current.top = top));
        }}
        onScroll={({ nativeEvent }) => void (frame.current.y = nativeEvent.contentOffset.y)}
        onContentSizeChange={(_, height) => void (frame.current.content = height)}
        style={s.content}
        below={bottomPad}
      >
        <View style={s.bar}>
          <Text accessibilityLiveRegion="polite" style={s.count}>
            {t.tidyPicked(picked.size)}
          </Text>
          <FilterChip
            label={all ? t.tidyPickNone : t.tidyPickAll}
            active={false}
            onPress={() => props.onPickAll(!all)}
          />
        </View>
        <View style={s.card}>
          {order.slice(0, drawn).map((id, at) => {
            // An id without an item draws no row, but still takes up a number in the order.
            const item = byId.get(id);
            return (
              item && (
                <TidyRow
                  key={id}
                  item={item}
                  no={at + 1}
                  count={order.length}
                  note={notes.get(id) ?? ''}
                  onNote={onNote}
                  picked={picked.has(id)}
                  onTogglePick={onTogglePick}
                  handle={drag.handle}
                  measure={drag.measure}
                  step={drag.step}
                  offset={id === drag.liftedId ? drag.offset : null}
                  shift={drag.shift(at)}
                  moves={isDragging}
                />
              )
            );
          })}
        </View>
      </TypingScroll>
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1 },
  content: Column,
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingBottom: 10,
  },
  count: { fontFamily: Font.medium, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
  card: { borderRadius: Radius.card, backgroundColor: c.surface, ...shadows.card },
}));
