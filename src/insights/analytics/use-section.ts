/*
 * Keeps the chosen section apart from the one on show, so that the old content can fade out before
 * the new one replaces it. While the two differ the opacity is 0; once the timer has made them
 * equal, it goes back to 1.
 */
import { useEffect, useState } from 'react';
import { cubicBezier } from 'react-native-reanimated';

import { type Section } from './compare-cards';

const OUT_MS = 90;
const IN_MS = 180;
const EASE_IN = cubicBezier(0.55, 0.085, 0.68, 0.53);
const EASE_OUT = cubicBezier(0.25, 0.46, 0.45, 0.94);

/** The section that was chosen, and the one on show until it has faded out. */
export function useSection(offered: Section[]) {
  const [selected, select] = useState<Section>('rhythm');
  const [displayed, setDisplayed] = useState<Section>('rhythm');
  const isGone = !offered.includes(selected);
  // Setting state during rendering makes React render again at once, so a withdrawn section is not
  // painted. Both states change together, which skips the fade. The test for 'rhythm' prevents an
  // endless loop when that section isn't offered either.
  if (isGone && selected !== 'rhythm') {
    select('rhythm');
    setDisplayed('rhythm');
  }
  const fadesOut = selected !== displayed;
  useEffect(() => {
    if (!fadesOut) return;
    // A new choice during the fade clears this timer and starts another. Going back to the section
    // on show just cancels the fade.
    const timer = setTimeout(() => setDisplayed(selected), OUT_MS);
    return () => clearTimeout(timer);
  }, [fadesOut, selected]);

  const at = offered.indexOf(selected);
  // Beyond either end the index gives undefined, and the choice stays as it is.
  const go = (to: Section | undefined) => to && select(to);
  return {
    selected,
    displayed,
    select,
    isFirst: at <= 0,
    next: () => go(offered[at + 1]),
    previous: () => go(offered[at - 1]),
    fade: {
      opacity: fadesOut ? 0 : 1,
      transitionProperty: 'opacity' as const,
      transitionDuration: fadesOut ? OUT_MS : IN_MS,
      transitionTimingFunction: fadesOut ? EASE_IN : EASE_OUT,
    },
  };
}
