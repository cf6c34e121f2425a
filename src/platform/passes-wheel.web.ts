import { type WheelEvent as ReactWheel } from 'react';

export function scrollerAround(element: Element | null): Element | null {
  let at = element;
  while (at && (at.scrollHeight <= at.clientHeight || getComputedStyle(at).overflowY !== 'auto'))
    at = at.parentElement;
  return at;
}

/** What scrolls in the middle of the window: the page, or the sheet that is open. */
export const mainScroller = () =>
  scrollerAround(document.elementFromPoint(innerWidth / 2, innerHeight / 2));

/** Otherwise a wheel does nothing while the mouse rests on the bar, as it does after each click. */
export const passesWheel = {
  onWheel({ currentTarget: bar, nativeEvent: wheel }: ReactWheel) {
    const below = document
      .elementsFromPoint(wheel.clientX, wheel.clientY)
      .find((element) => !bar.contains(element));
    // False if the page has its own use for the wheel.
    if (!below?.dispatchEvent(new WheelEvent('wheel', wheel))) return;
    // A sheet's button lies over the sheet's lower edge, which doesn't scroll.
    const scroller = scrollerAround(below) ?? mainScroller();
    scroller?.scrollBy(0, wheel.deltaY);
  },
};
