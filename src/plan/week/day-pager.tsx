import { useRef } from 'react';
import { type GestureResponderEvent, ScrollView, useWindowDimensions, View } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { scrollDrag } from '@/platform/scroll-drag';
import { snapRow, snapStop } from '@/platform/browser-styles';
import { type PlanDay } from '@/store/plan-days';
import { type PickedBook } from '@/store/plan-picks';
import { type UiStrings } from '@/strings';
import { useKeepSwipe } from '@/ui/swipes';
import { Space } from '@/ui/theme';

import { DAY_CARD_MAX } from '../card-sizes';
import { DayCard, type DayCardActions } from './day-card';
import { useDayPaging } from './use-day-paging';

const GAP = 12;
/** What stays beside the card, so that its neighbours can be seen. */
const BESIDE = 88;
const NARROWEST = 240;
/** How far a finger moves before it is clear whether it swipes sideways. */
const DECIDES = 6;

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
  const paging = useDayPaging({
    scroll,
    dates: days.map(({ date }) => date),
    selected,
    interval: width + GAP,
    onSelect,
  });
  const keep = useKeepSwipe({ atEnd: paging.atEnd });
  const lock = useSidewaysLock(onLockOuterScroll);
  return (
    <View {...keep} {...lock}>
      <ScrollView
        ref={scroll}
        horizontal
        nestedScrollEnabled
        showsHorizontalScrollIndicator={false}
        snapToInterval={width + GAP}
        disableIntervalMomentum
        decelerationRate="fast"
        scrollEventThrottle={16}
        style={snapRow}
        contentContainerStyle={{
          alignItems: 'flex-start',
          gap: GAP,
          paddingHorizontal: side,
          paddingVertical: 6,
        }}
        onContentSizeChange={paging.place}
        {...scrollDrag({ begin: paging.grab, end: () => {} })}
        onScroll={({ nativeEvent }) => paging.move(nativeEvent.contentOffset.x)}
      >
        {days.map((day) => (
          <View key={day.date} style={snapStop}>
            <DayCard {...card} day={day} width={width} />
          </View>
        ))}
      </ScrollView>
    </View>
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
