import { useLayoutEffect, useRef, useState } from 'react';
import { type View } from 'react-native';

import { type VisitState } from '../visit/state';

type Part = 'modes' | 'result' | 'strip' | 'entry' | 'place';

/** The parts to leave out when not all of them fit, tried in this order. */
const LEFT_OUT: Part[][] = [
  [],
  ['place'],
  ['place', 'entry'],
  ['place', 'strip'],
  ['place', 'strip', 'entry'],
  ['place', 'strip', 'entry', 'result'],
  ['place', 'strip', 'entry', 'result', 'modes'],
];

/**
 * Decides what stands under the camera while barcodes are read. A banner or an offer takes the room
 * of the permanent parts, so that the lowest button is never cut off. `content` is measured for
 * that before anything is drawn.
 */
export function usePaneParts(state: VisitState, room: number) {
  const { banner, last, pending, shots, doneCount } = state;
  const isStock = state.mode === 'inventory';
  const offer = isStock ? state.offer : null;
  // Without a banner or an offer nothing is left out; on a very small phone the user scrolls.
  const stays = !banner && !offer;
  const content = useRef<View>(null);
  const [tried, setTried] = useState({ state, count: 0 });
  const count = stays || tried.state !== state ? 0 : tried.count;
  useLayoutEffect(() => {
    if (stays || count === LEFT_OUT.length - 1) return;
    // The content is at least as high as the room. Its height is rounded and `room` is not, so the
    // content still fits if it seems up to one point too high.
    if (content.current!.offsetHeight > room + 1) setTried({ state, count: count + 1 });
  }, [state, stays, count, room]);

  const fits = (part: Part) => !LEFT_OUT[count]!.includes(part);
  // An offer already names the book that it came with, which needs no result line then.
  const hasResult = offer
    ? last !== null && last.bookId !== offer.volumeId
    : last !== null || pending > 0;
  return {
    content,
    modes: fits('modes'),
    result: hasResult && fits('result'),
    strip: (shots.length > 0 || doneCount > 0) && fits('strip'),
    entry: fits('entry'),
    place: isStock && fits('place'),
  };
}
