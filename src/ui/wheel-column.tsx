/*
 * Draws one column of a picker and keeps its scroll position and the chosen index in step. A drag
 * or fling reports rows through `onIndex` as they pass, and once the scroll events stop, `settle`
 * picks an allowed row and turns to it. A tap or a new `index` turns the wheel the other way
 * round, from the choice to the position. The state of the movement lives in one closure made on
 * the first render, which reads the newest props through `latest`.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';

import { useLatest } from '@/lib/use-latest';
import { skippedByKeys } from '@/platform/own-focus';
import { scrollDrag } from '@/platform/scroll-drag';

import { Text } from './text';
import { Font, themedStyles, useColors, wash, whiteA } from './theme';
import { SCROLL_REST_MS } from './use-user-scroll';

const ROW = 44;
/**
 * Five rows are in view, so two lie above the chosen one and two below.
 */
export const WHEEL_HEIGHT = 5 * ROW;
/**
 * Longer than the usual rest, because a finger may pause on the wheel. It also limits how long a
 * turn waits for its first scroll event.
 */
const HELD_REST_MS = 800;
const CORRECT_AFTER_MS = 400;

interface WheelColumnProps {
  /** The column's name for screen readers. */
  name?: string;
  labels: string[];
  index: number;
  /**
   * Also called during a drag, then even for rows that `enabled` refuses; `settle` looks for an
   * allowed one afterwards.
   */
  onIndex: (index: number) => void;
  enabled: (index: number) => boolean;
  flex: number;
  dark: boolean;
}

/** The row itself, or the nearest that may be chosen. If two are equally near, the earlier one. */
export function nearestEnabled(row: number, count: number, enabled: (index: number) => boolean) {
  const allowed = (index: number) => index >= 0 && index < count && enabled(index);
  if (allowed(row)) return row;
  // Looks outwards one step at a time, the earlier row first: from a refused row 5, with 4 and 6
  // allowed, it returns 4.
  for (let distance = 1; distance <= count; distance += 1) {
    if (allowed(row - distance)) return row - distance;
    if (allowed(row + distance)) return row + distance;
  }
  // No row is allowed, so the wheel stays where it is.
  return row;
}

/** Rows that turn like a wheel. The one on the band in the middle is chosen. */
export function WheelColumn({
  name,
  labels,
  index,
  onIndex,
  enabled,
  flex,
  dark,
}: WheelColumnProps) {
  const s = useStyles();
  const shown = Math.min(Math.max(index, 0), labels.length - 1);
  // Kept from the first render, so that `contentOffset` doesn't change with the choice; later
  // turns are left to `follow`.
  const [start] = useState(shown);
  const scroll = useRef<ScrollView>(null);
  const latest = useLatest({ labels, onIndex, enabled });

  const [wheel] = useState(() => {
    // The row that the caller already knows. When a reported row comes back as `index`, `follow`
    // finds it here and doesn't turn the wheel again.
    let reported = start;
    let offset = start * ROW;
    // Stays true after the finger lifts, so that a fling still reports its rows. `held` is true
    // only while the finger is down.
    let dragging = false;
    let held = false;
    /** The row to which the wheel is turning by itself. Null when it isn't. */
    let target: number | null = null;
    let timer: ReturnType<typeof setTimeout> | undefined;

    // All waits share one timer, so a new one replaces the last.
    const after = (ms: number, then: () => void) => {
      clearTimeout(timer);
      timer = setTimeout(then, ms);
    };
    const isAt = (row: number) => Math.abs(offset - row * ROW) <= 1;
    const scrollTo = (row: number, animated: boolean) =>
      scroll.current?.scrollTo({ y: row * ROW, animated });
    const report = (row: number) => {
      if (row === reported) return;
      reported = row;
      latest.current.onIndex(row);
    };
    // An offset of 70 is 1.59 rows and gives row 2. The limits matter where the wheel is pulled
    // beyond its ends.
    const nearest = () =>
      Math.min(Math.max(Math.round(offset / ROW), 0), latest.current.labels.length - 1);
    const turnTo = (row: number) => {
      target = row;
      scrollTo(row, true);
      // If the scroll view is there already, no scroll event may follow, and `settle` still has to
      // clear `target`.
      after(HELD_REST_MS, settle);
    };

    function settle() {
      clearTimeout(timer);
      dragging = held = false;
      if (target !== null) {
        const row = target;
        if (isAt(row)) {
          target = null;
          return;
        }
        // The turn stopped short of its row. Unless another scroll event replaces this wait, the
        // wheel jumps there without animation.
        after(CORRECT_AFTER_MS, () => {
          target = null;
          scrollTo(row, false);
        });
        return;
      }
      const { labels: rows, enabled: allows } = latest.current;
      const row = nearestEnabled(nearest(), rows.length, allows);
      // Reported before the turn, so that the caller has the choice at once. At offset 130 the
      // nearest row is 3; if it is refused and 2 is allowed, 2 is reported and the wheel turns
      // back to 88.
      report(row);
      if (!isAt(row)) turnTo(row);
    }

    return {
      /** The choice was changed from outside. */
      follow(row: number) {
        if (row === reported) return;
        reported = row;
        dragging = false;
        turnTo(row);
      },
      tap(row: number) {
        if (!latest.current.enabled(row)) return;
        dragging = false;
        report(row);
        turnTo(row);
      },
      scrolled(y: number) {
        offset = y;
        // A wheel that turns by itself passes rows nobody chose, so those aren't reported.
        if (dragging) report(nearest());
        after(held ? HELD_REST_MS : SCROLL_REST_MS, settle);
      },
      flung(y: number) {
        offset = y;
        if (!held) settle();
      },
      leave: () => clearTimeout(timer),
      drag: scrollDrag({
        begin() {
          // The finger takes over from a turn, and the row is then chosen by where the wheel comes
          // to rest.
          target = null;
          dragging = held = true;
        },
        end: () => void (held = false),
      }),
      place: () => scrollTo(reported, false),
    };
  });
  useEffect(() => wheel.follow(shown), [wheel, shown]);
  useEffect(() => wheel.leave, [wheel]);

  const placed = useRef(false);
  return (
    <View style={[s.column, { flex }]}>
      <ScrollView
        ref={scroll}
        accessibilityRole="radiogroup"
        accessibilityLabel={name}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        overScrollMode="never"
        decelerationRate="fast"
        snapToOffsets={labels.map((_, row) => row * ROW)}
        scrollEventThrottle={16}
        contentOffset={{ x: 0, y: start * ROW }}
        contentContainerStyle={s.rows}
        onContentSizeChange={() => {
          // Repeats the starting position once the rows have a size. Later changes of size must
          // not move a wheel in use.
          if (!placed.current) wheel.place();
          placed.current = true;
        }}
        onScroll={({ nativeEvent }) => wheel.scrolled(nativeEvent.contentOffset.y)}
        onMomentumScrollEnd={({ nativeEvent }) => wheel.flung(nativeEvent.contentOffset.y)}
        {...wheel.drag}
      >
        {labels.map((label, row) => {
          const isShown = row === shown;
          const allowed = enabled(row);
          return (
            <Pressable
              key={row}
              accessibilityRole="radio"
              aria-checked={isShown}
              aria-disabled={!allowed}
              {...(!isShown && skippedByKeys)}
              onPress={() => wheel.tap(row)}
              style={s.row}
            >
              <Text
                numberOfLines={1}
                style={[
                  s.label,
                  dark && s.darkLabel,
                  !allowed && (dark ? s.darkDisabled : s.disabled),
                  isShown && s.shown,
                  isShown && dark && s.darkShown,
                ]}
              >
                {label}
              </Text>
            </Pressable>
          );
        })}
      </ScrollView>
    </View>
  );
}

/** Behind the chosen rows of all columns. */
export function WheelBand({ dark }: { dark: boolean }) {
  const c = useColors();
  return <View style={[styles.band, { backgroundColor: dark ? whiteA(0.1) : wash(c, 0.06) }]} />;
}

/**
 * The band lies over the third of the five rows and lets touches through to the wheel.
 */
const styles = StyleSheet.create({
  band: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 2 * ROW,
    height: ROW,
    borderRadius: 12,
    pointerEvents: 'none',
  },
});

/**
 * The padding of two rows, 88, puts row 0 on the band at offset 0, and so each row at its number
 * times `ROW`.
 */
const useStyles = themedStyles((c) => ({
  column: { height: WHEEL_HEIGHT },
  rows: { paddingVertical: 2 * ROW },
  row: { height: ROW, alignItems: 'center', justifyContent: 'center' },
  label: { fontFamily: Font.regular, fontSize: 16, lineHeight: 24, color: c.ink3 },
  darkLabel: { color: whiteA(0.5) },
  disabled: { opacity: 0.35 },
  darkDisabled: { color: whiteA(0.2) },
  shown: { fontFamily: Font.semibold, fontSize: 19, color: c.ink },
  darkShown: { color: whiteA(1) },
}));
