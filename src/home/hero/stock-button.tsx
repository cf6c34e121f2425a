/*
 * Works out where the stock button stands at both ends of its flight, and draws it there. Two
 * probes report the widths of the label's pieces; these give the two empty slots their sizes, and
 * the slots are then measured against the page. The places found are kept as state and passed to
 * the flying pill.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { useWindowDimensions, type View } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { useStrings } from '@/ui/use-strings';

import { type Pane } from '../pane/use-pane';
import { type Search } from '../search/use-search';
import {
  stockDockWidth,
  StockFlyButton,
  stockHeroWidth,
  StockLabelProbe,
  type StockPlace,
} from './stock-fly-button';

/**
 * Rounds to half points, so that tiny differences between two measurements vanish: 100.26 and
 * 100.4 both become 100.5.
 */
const toHalf = (points: number) => Math.round(points * 2) / 2;

interface StockButtonInput {
  /** Whether this family is offered the button. */
  offered: boolean;
  page: RefObject<View | null>;
  /** Changes whenever one of the button's two places may have moved. */
  layoutKey: string;
  settled: boolean;
  pane: Pane;
  search: Search;
  onPress: () => void;
}

/** The stock button flies between the first page and the search row: it keeps a place in both. */
export function useStockButton(input: StockButtonInput) {
  const { offered, page, layoutKey, settled, pane, search, onPress } = input;
  const { stockShort, stockRest } = useStrings().home;
  const { width: windowWidth } = useWindowDimensions();
  const [shortW, setShortW] = useState(0);
  const [restW, setRestW] = useState(0);
  const [from, setFrom] = useState<StockPlace | null>(null);
  const [to, setTo] = useState<StockPlace | null>(null);
  const heroSlot = useRef<View>(null);
  const dock = useRef<View>(null);
  const isMeasured = offered && shortW > 0 && restW > 0;

  const measure = useHandler(
    (
      of: RefObject<View | null>,
      keep: (change: (was: StockPlace | null) => StockPlace) => void,
    ) => {
      if (!page.current) return;
      of.current?.measureLayout(page.current, (x, y, width) => {
        // Counted from the right, as the pill's style is: in a window of 390, a slot at 200 that
        // is 150 wide has 40. The page has to end at the window's right edge for this.
        const place = { right: toHalf(windowWidth - x - width), top: toHalf(y) };
        // Keeping the old object when nothing has moved spares a render.
        keep((was) => (was?.right === place.right && was.top === place.top ? was : place));
      });
    },
  );
  const measureFrom = () => measure(heroSlot, setFrom);
  const measureTo = () => measure(dock, setTo);

  // A slot can move within the page without a layout event of its own, so both are measured again,
  // one frame later. The cleanup drops a frame that a newer change has overtaken.
  useEffect(() => {
    if (!isMeasured) return;
    const frame = requestAnimationFrame(() => {
      measure(heroSlot, setFrom);
      measure(dock, setTo);
    });
    return () => cancelAnimationFrame(frame);
  }, [isMeasured, layoutKey, shortW, restW, windowWidth, measure]);

  // With label pieces of 40 and 60 points, the first slot is 152 wide and the dock 92: padding,
  // icon and gap take 52.
  return {
    heroSlot: {
      stockSlotWidth: isMeasured ? stockHeroWidth(shortW, restW) : 0,
      stockSlotRef: heroSlot,
      onStockSlotLayout: measureFrom,
    },
    dock: {
      dockWidth: offered && shortW > 0 ? stockDockWidth(shortW) : 0,
      dockRef: dock,
      onDockLayout: measureTo,
    },
    element: offered && (
      <>
        <StockLabelProbe text={stockShort} onWidth={setShortW} />
        <StockLabelProbe text={stockRest} onWidth={setRestW} />
        {settled && from && to && isMeasured && (
          <StockFlyButton
            progress={pane.progress}
            from={from}
            to={to}
            shortLabel={stockShort}
            restLabel={stockRest}
            shortW={shortW}
            restW={restW}
            onShortW={setShortW}
            onRestW={setRestW}
            collapse={search.collapse}
            collapsed={search.focused}
            onPress={onPress}
          />
        )}
      </>
    ),
  };
}
