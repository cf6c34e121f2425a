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
/** After this long without a scroll event, a movement is over. */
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
    /** Which day is in the middle. */
    index,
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

/**
 * Distinguishes the user's movements from the pager's own. While the pager scrolls to a day, the
 * days that it passes must not be chosen.
 */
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
    /**
     * Scrolls to the selected day as soon as the cards have a width. In a browser they have none,
     * and can't scroll, while another page covers them.
     */
    place(width: number, to: number, scroller: Scroller) {
      const isSeen = width > 0;
      if (isSeen && !placed) go(to, scroller, false);
      placed = isSeen;
    },
    /**
     * Scrolls to a day that was chosen elsewhere. Behind another page the cards jump there: nobody
     * would see them move, and a phone might not move them all the way.
     */
    show(date: string | null, to: number, scroller: Scroller, isInFront: boolean) {
      if (placed && date !== told) go(to, scroller, isInFront);
    },
    /** A finger or a wheel takes over. */
    grab: arrive,
    tell: (date: string) => void (told = date),
    /** Notes where the cards are. Answers whether the user has moved them. */
    move(to: number): boolean {
      offset = to;
      if (heading === null) return placed;
      rest();
      if (Math.abs(to - heading) <= AT_REST) arrive();
      return false;
    },
  };
}
