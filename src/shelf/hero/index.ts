export {
  type FirstSyncFacts,
  type NoChildFacts,
  useAwaitingFirstSync,
  useFirstSyncFacts,
  useLogsKnown,
  useNoChild,
} from './first-sync';
export { heroGeometry, type HeroGeometry } from './geometry';
export { LenderLane } from './lender-lane';
export {
  type KnownShelfCount,
  refreshShelfCount,
  STOCK_FIRST_BELOW,
  useKnownShelfCount,
  useShelfCount,
} from './shelf-count';
export { ShelfHero, type ShelfHeroProps } from './shelf-hero';
export {
  stockDockWidth,
  STOCK_DOCK_H,
  StockFlyButton,
  stockHeroWidth,
  StockLabelProbe,
  type StockPlace,
} from './stock-fly-button';
