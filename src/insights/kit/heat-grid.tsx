/*
 * Shows weeks as a heat calendar that scrolls sideways beside fixed day labels, and a legend that
 * takes its colours from the same function. The scroll view reports its offset, viewport and
 * content width one by one; these decide whether scrolling is enabled and tell the swipe wrapper
 * when an end is reached.
 */
import { useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';

import { KeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { levelFill } from './colors';
import { HeatCells, type HeatWeek } from './heat-cells';

/**
 * Both the drawn cells and the label rows use these sizes, which keeps them level: row 3 starts at
 * 3 * (16 + 4) = 60 in each.
 */
const CELL = 16;
const GAP = 4;

interface HeatGridProps {
  /**
   * The latest week must be last, because the view jumps to the right end.
   */
  weeks: HeatWeek[];
  /** Monday first. */
  dayLabels: string[];
}

/** A calendar of many weeks, which opens at the latest ones. */
export function HeatGrid({ weeks, dayLabels }: HeatGridProps) {
  // Labels at odd places are left blank, but their boxes stay so that the others keep their rows.
  const s = useStyles();
  const c = useColors();
  const scroll = useRef<ScrollView>(null);
  // A ref, so that a scroll event can store its offset without a render of its own.
  const seen = useRef({ offset: 0, content: 0, width: 0 });
  const [scrollable, setScrollable] = useState(false);
  // The largest offset: content 1060 in a width of 300 gives 760. It is negative when the content
  // is narrower.
  const furthest = () => seen.current.content - seen.current.width;
  // Merges one measurement into the rest. Until the width is known, the result stays false, or
  // content measured first would seem to overflow.
  const look = (change: Partial<typeof seen.current>) => {
    Object.assign(seen.current, change);
    setScrollable(seen.current.width > 0 && furthest() > 1);
  };
  return (
    <View style={s.grid}>
      <View>
        {dayLabels.map((label, day) => (
          <View key={day} style={s.day}>
            <Text style={s.label}>{day % 2 === 0 ? label : ''}</Text>
          </View>
        ))}
      </View>
      <KeepSwipe
        style={s.fill}
        enabled={scrollable}
        atEnd={(direction) => {
          // One point of tolerance allows for fractional offsets: with a furthest offset of 760,
          // the right end counts as reached from 759.
          const { offset } = seen.current;
          return direction === 'prev' ? offset <= 1 : offset >= furthest() - 1;
        }}
      >
        <ScrollView
          ref={scroll}
          horizontal
          scrollEnabled={scrollable}
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={32}
          onScroll={({ nativeEvent }) => look({ offset: nativeEvent.contentOffset.x })}
          onLayout={({ nativeEvent }) => look({ width: nativeEvent.layout.width })}
          onContentSizeChange={(content) => {
            // Runs again whenever the content's width changes, so added weeks also bring the view
            // back to the end.
            look({ content });
            scroll.current?.scrollToEnd({ animated: false });
          }}
        >
          <HeatCells
            weeks={weeks}
            width={CELL}
            height={CELL}
            gap={GAP}
            radius={4}
            colorOf={(level) => levelFill(c, level)}
          />
        </ScrollView>
      </KeepSwipe>
    </View>
  );
}

export function HeatLegend({ less, more }: { less: string; more: string }) {
  const s = useStyles();
  const c = useColors();
  return (
    <View style={s.legend}>
      <Text style={s.label}>{less}</Text>
      {([0, 1, 2, 3] as const).map((level) => (
        <View key={level} style={[s.swatch, { backgroundColor: levelFill(c, level) }]} />
      ))}
      <Text style={s.label}>{more}</Text>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  grid: { flexDirection: 'row', gap: 8 },
  fill: { flex: 1 },
  day: { height: CELL, marginBottom: GAP, justifyContent: 'center' },
  label: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: c.ink3 },
  legend: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  swatch: { width: 11, height: 11, borderRadius: 3 },
}));
