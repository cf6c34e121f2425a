import { type VisitState } from '../visit/state';

type Shown = Pick<
  VisitState,
  'mode' | 'banner' | 'offer' | 'last' | 'pending' | 'shots' | 'doneCount'
>;

export const PANE_GAP = 12;
export const PANE_TOP = 14;
/** How high the parts are; a text may take two lines. */
const HEIGHTS = {
  modes: 40,
  banner: 62,
  bannerButton: 44,
  offer: 128,
  offerRow: 64,
  result: 38,
  strip: 66,
  entry: 48,
  place: 74,
};

/**
 * What stands under the camera while barcodes are read. What is told or offered for a moment takes the
 * room of what stays, so that the lowest button is never cut off.
 */
export function paneParts(state: Shown, room: number) {
  const { mode, banner, last, pending, shots, doneCount } = state;
  const isStock = mode === 'inventory';
  const offer = isStock ? state.offer : null;
  // The offer tells of its own book.
  const hasResult = offer
    ? last !== null && last.bookId !== offer.volumeId
    : last !== null || pending > 0;

  let left = room - PANE_TOP + PANE_GAP;
  const take = (height: number) => void (left -= height + PANE_GAP);
  // On a very small phone the user scrolls.
  const stays = !banner && !offer;
  const fits = (height: number) => {
    const does = stays || height + PANE_GAP <= left;
    if (does) take(height);
    return does;
  };
  if (banner) take(HEIGHTS.banner + (banner.action ? HEIGHTS.bannerButton : 0));
  // The place for news keeps its gap.
  else if (!hasResult) take(0);
  if (offer) take(HEIGHTS.offer + HEIGHTS.offerRow * Math.min(offer.rows.length, 2));
  return {
    modes: fits(HEIGHTS.modes),
    result: hasResult && fits(HEIGHTS.result),
    strip: (shots.length > 0 || doneCount > 0) && fits(HEIGHTS.strip),
    entry: fits(HEIGHTS.entry),
    place: isStock && fits(HEIGHTS.place),
  };
}
