import { useRef, useState } from 'react';
import { type GestureResponderEvent, ScrollView, useWindowDimensions, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { useHandler } from '@/lib/use-handler';
import { clipped, snapRow, snapStop } from '@/platform/browser-styles';
import { scrollDrag } from '@/platform/scroll-drag';
import { type PlanDay } from '@/store/plan-days';
import { type PickedBook } from '@/store/plan-picks';
import { type UiStrings } from '@/strings';
import { Gradient } from '@/ui/gradient';
import { useKeepSwipe } from '@/ui/swipes';
import { ShadowBleed, Space, useColors } from '@/ui/theme';

import { DAY_CARD_MAX } from '../card-sizes';
import { DayCard, type DayCardActions } from './day-card';
import { useDayPaging } from './use-day-paging';

const GAP = 12;
/** Above and below the cards. */
const ROOM = 6;
/** What stays beside the card, so that its neighbours can be seen. */
const BESIDE = 88;
const NARROWEST = 240;
/** How far a finger moves before it is clear whether it swipes sideways. */
const DECIDES = 6;

const row = {
  ...clipped,
  marginBottom: ROOM - ShadowBleed,
  transitionProperty: 'height',
  transitionDuration: 260,
  transitionTimingFunction: 'ease-out',
} as const;
/** Where a card that is higher than the row fades out. */
const foot = {
  position: 'absolute',
  bottom: 0,
  width: '100%',
  height: ShadowBleed,
  pointerEvents: 'none',
} as const;

interface DayPagerProps extends DayCardActions {
  days: PlanDay[];
  selected: string | null;
  onSelect: (date: string) => void;
  picks: PickedBook[];
  pickIds: ReadonlySet<string>;
  listTitles: ReadonlyMap<string, string>;
  t: UiStrings;
  /** Called with true while a finger moves the cards sideways: the page must not scroll then. */
  onLockOuterScroll: (locked: boolean) => void;
}

/** The days of the plan side by side, one in the middle. */
export function DayPager({ days, selected, onSelect, onLockOuterScroll, ...card }: DayPagerProps) {
  const window = useWindowDimensions().width;
  const width = Math.min(DAY_CARD_MAX, Math.max(NARROWEST, window - BESIDE));
  const side = Math.max(Space.page, (window - width) / 2);
  const scroll = useRef<ScrollView>(null);
  const [heights, setHeights] = useState<Record<string, number>>({});
  const { ground } = useColors();
  const paging = useDayPaging({
    scroll,
    dates: days.map(({ date }) => date),
    selected,
    interval: width + GAP,
    onSelect,
  });
  const keep = useKeepSwipe({ atEnd: paging.atEnd });
  const lock = useSidewaysLock(onLockOuterScroll);
  // A day with many books would leave a gap below all others. So the row is only as high as the card
  // in the middle, and the neighbours of which a wide window shows more than half.
  const beside = Math.round(side / (width + GAP));
  const shown = days.slice(Math.max(0, paging.index - beside), paging.index + beside + 1);
  const height = Math.max(0, ...shown.map(({ date }) => heights[date] ?? 0));
  return (
    <Animated.View
      {...keep}
      {...lock}
      style={[row, height > 0 && { height: ROOM + height + ShadowBleed }]}
    >
      <ScrollView
        ref={scroll}
        horizontal
        nestedScrollEnabled
        showsHorizontalScrollIndicator={false}
        snapToInterval={width + GAP}
        disableIntervalMomentum
        decelerationRate="fast"
        scrollEventThrottle={16}
        style={[snapRow, { flexGrow: 0, flexShrink: 0 }]}
        contentContainerStyle={{
          alignItems: 'flex-start',
          gap: GAP,
          paddingHorizontal: side,
          paddingTop: ROOM,
          paddingBottom: ShadowBleed,
        }}
        onContentSizeChange={paging.place}
        {...scrollDrag({ begin: paging.grab, end: () => {} })}
        onScroll={({ nativeEvent }) => paging.move(nativeEvent.contentOffset.x)}
      >
        {days.map((day) => (
          <View
            key={day.date}
            style={snapStop}
            onLayout={({ nativeEvent }) => {
              const { height: own } = nativeEvent.layout;
              setHeights((known) => ({ ...known, [day.date]: own }));
            }}
          >
            <DayCard {...card} day={day} width={width} />
          </View>
        ))}
      </ScrollView>
      <View style={foot}>
        <Gradient color={ground} stops={[0, 1]} />
      </View>
    </Animated.View>
  );
}

function useSidewaysLock(lock: (locked: boolean) => void) {
  const start = useRef<{ x: number; y: number } | null>(null);
  const free = useHandler(() => {
    start.current = null;
    lock(false);
  });
  return {
    onTouchStart: useHandler(({ nativeEvent }: GestureResponderEvent) => {
      start.current = { x: nativeEvent.pageX, y: nativeEvent.pageY };
    }),
    onTouchMove: useHandler(({ nativeEvent }: GestureResponderEvent) => {
      if (!start.current) return;
      const dx = Math.abs(nativeEvent.pageX - start.current.x);
      const dy = Math.abs(nativeEvent.pageY - start.current.y);
      if (dx + dy < DECIDES) return;
      start.current = null;
      if (dx > 0.8 * dy) lock(true);
    }),
    onTouchEnd: free,
    onTouchCancel: free,
  };
}
