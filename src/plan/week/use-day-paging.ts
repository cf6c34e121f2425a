import { useIsFocused } from 'expo-router';
import { type RefObject, useLayoutEffect, useState } from 'react';
import { type ScrollView } from 'react-native';

import { clamp } from '@/lib/clamp';

interface DayPagingOptions {
  scroll: RefObject<ScrollView | null>;
  dates: string[];
  selected: string | null;
  /** From one card to the next. */
  interval: number;
  onSelect: (date: string) => void;
}

const AT_REST = 1;
/** A movement of which nothing was heard for so long is over. */
const REST_MS = 200;

/** Keeps the card in the middle and the selected day the same, whichever of the two moves. */
export function useDayPaging(options: DayPagingOptions) {
  const { scroll, dates, selected, interval, onSelect } = options;
  const [paging] = useState(dayPaging);
  const isInFront = useIsFocused();
  const index = Math.max(0, selected === null ? 0 : dates.indexOf(selected));
  useLayoutEffect(() => {
    paging.show(selected, index * interval, scroll.current, isInFront);
  }, [paging, scroll, selected, index, interval, isInFront]);

  return {
    atEnd: (direction: 'prev' | 'next') =>
      direction === 'prev'
        ? paging.offset() <= AT_REST
        : paging.offset() >= Math.max(0, (dates.length - 1) * interval) - AT_REST,
    place: (width: number) => paging.place(width, index * interval, scroll.current),
    grab: paging.grab,
    move(offset: number) {
      if (!paging.move(offset)) return;
      const date = dates[clamp(Math.round(offset / interval), 0, dates.length - 1)];
      if (date === undefined || date === selected) return;
      paging.tell(date);
      onSelect(date);
    },
  };
}

type Scroller = Pick<ScrollView, 'scrollTo'> | null;

/** Tells the user's movements from the pager's own, which must not choose the days on their way. */
function dayPaging() {
  let placed = false;
  let offset = 0;
  let told: string | null = null;
  let heading: number | null = null;
  let resting: ReturnType<typeof setTimeout> | undefined;
  const arrive = () => void (heading = null);
  const rest = () => {
    clearTimeout(resting);
    resting = setTimeout(arrive, REST_MS);
  };
  const go = (to: number, scroller: Scroller, animated: boolean) => {
    told = null;
    heading = to;
    rest();
    scroller?.scrollTo({ x: to, animated });
  };
  return {
    offset: () => offset,
    /** A browser gives the cards no width while another page covers them: they can't scroll until it goes. */
    place(width: number, to: number, scroller: Scroller) {
      const isSeen = width > 0;
      if (isSeen && !placed) go(to, scroller, false);
      placed = isSeen;
    },
    /** Nobody sees how the cards move behind another page, and a phone may not move them to the end. */
    show(date: string | null, to: number, scroller: Scroller, isInFront: boolean) {
      if (placed && date !== told) go(to, scroller, isInFront);
    },
    /** A finger or a wheel takes over. */
    grab: arrive,
    tell: (date: string) => void (told = date),
    /** Whether the user moved it. */
    move(to: number): boolean {
      offset = to;
      if (heading === null) return placed;
      rest();
      if (Math.abs(to - heading) <= AT_REST) arrive();
      return false;
    },
  };
}
