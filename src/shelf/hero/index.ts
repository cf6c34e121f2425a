import { type ComponentType, type ReactNode, type Ref } from 'react';
import { type View } from 'react-native';
import { type SharedValue } from 'react-native-reanimated';

import { type AwayBook } from '@/store/away';
import { type UiStrings } from '@/strings';

import { type Decor, type DecorFrame } from '../decor';

/*
 * What the shelf tab takes from this folder. The functions and components below only hold the place of
 * the ones to come; their types are what the tab passes.
 */

export interface HeroGeometry {
  headerTop: number;
  pillsTop: number;
  ringD: number;
  /** How far the book pane travels between its rest and its open place. */
  shift: number;
  decorFrame: DecorFrame;
  ringOrigin: { x: number; y: number };
}

export interface PageSize {
  pageH: number;
  winW: number;
  insets: { top: number; bottom: number };
}

export const heroGeometry = ({ pageH, winW, insets }: PageSize, _decor: Decor): HeroGeometry => ({
  headerTop: insets.top + 56,
  pillsTop: insets.top + 56 + 132 + 240,
  ringD: 240,
  shift: pageH - (Math.max(insets.bottom, 8) + 70) - 58 - insets.top,
  decorFrame: { winW, pageH },
  ringOrigin: { x: (winW - 240) / 2, y: insets.top + 56 + 116 },
});

export interface ShelfHeroProps {
  top: number;
  pillsTop: number;
  ringD: number;
  dateLine: string;
  greeting: string;
  subline: string;
  main: { title: string; hint: string; onPress: () => void };
  weekLine: string | null;
  weekDone: number;
  weekTarget: number;
  left: { icon: 'plus' | 'check'; label: string; onPress: () => void } | null;
  extra: { label: string; onPress: () => void } | null;
  stockSlotWidth: number;
  stockSlotRef: Ref<View>;
  onStockSlotLayout: () => void;
  settled: boolean;
  preparing: string;
  ringUnder?: ReactNode;
  ringOver?: ReactNode;
}

export const ShelfHero: ComponentType<ShelfHeroProps> = () => null;

export const STOCK_DOCK_H = 40;
export const stockHeroWidth = (short: number, rest: number): number => 52 + short + rest;
export const stockDockWidth = (short: number): number => 52 + short;

/** Where the pill stands in the tab's page. */
export interface StockPlace {
  top: number;
  right: number;
}

export interface StockFlyButtonProps {
  /** The book pane: 0 at rest, 1 open. */
  progress: SharedValue<number>;
  from: StockPlace;
  to: StockPlace;
  shortLabel: string;
  restLabel: string;
  shortW: number;
  restW: number;
  collapse: SharedValue<number>;
  collapsed: boolean;
  onPress: () => void;
}

export const StockFlyButton: ComponentType<StockFlyButtonProps> = () => null;

export const StockLabelProbe: ComponentType<{
  text: string;
  onWidth: (width: number) => void;
}> = () => null;

export const STOCK_FIRST_BELOW = 5;

export const useNoChild = () => ({ noChild: false, childUnknown: false, awaitingSync: false });
export const useLogsKnown = (): boolean => true;
export const useKnownShelfCount = (
  _threshold: number,
): { count: number | null; unknown: boolean } => ({
  count: null,
  unknown: false,
});
export const refreshShelfCount = (): void => {};

export interface LenderLaneProps {
  t: UiStrings;
  name: string;
  count: number;
  lastDate: string | null;
  /** How many of its books are still at home. */
  owe: number;
  books: AwayBook[];
  onOpen: () => void;
  onBook: (id: string) => void;
}

export const LenderLane: ComponentType<LenderLaneProps> = () => null;
