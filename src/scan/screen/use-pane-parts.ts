import { useLayoutEffect, useRef, useState } from 'react';
import { type View } from 'react-native';

import { type VisitState } from '../visit/state';

type Part = 'modes' | 'result' | 'strip' | 'entry' | 'place';

/** What is left out where not all fits: one after the other is tried. */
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
 * What stands under the camera while barcodes are read. What is told or offered for a moment takes the
 * room of what stays, so that the lowest button is never cut off. `content` measures that, before
 * anything is drawn.
 */
export function usePaneParts(state: VisitState, room: number) {
  const { banner, last, pending, shots, doneCount } = state;
  const isStock = state.mode === 'inventory';
  const offer = isStock ? state.offer : null;
  // On a very small phone the user scrolls.
  const stays = !banner && !offer;
  const content = useRef<View>(null);
  const [tried, setTried] = useState({ state, count: 0 });
  const count = stays || tried.state !== state ? 0 : tried.count;
  useLayoutEffect(() => {
    if (stays || count === LEFT_OUT.length - 1) return;
    // It fills the room, which on phones may end within a point, while heights are rounded.
    if (content.current!.offsetHeight > room + 1) setTried({ state, count: count + 1 });
  }, [state, stays, count, room]);

  const fits = (part: Part) => !LEFT_OUT[count]!.includes(part);
  // The offer tells of its own book.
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
