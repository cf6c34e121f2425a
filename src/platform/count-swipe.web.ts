const mayScroll = (element: Element | null): boolean =>
  !!element &&
  (getComputedStyle(element).overflow.includes('auto') || mayScroll(element.parentElement));

/** Tells the browser that the finger is the app's own, where it can't scroll anything anyway. */
function claim(event: TouchEvent): void {
  const isZoomed = event.touches.length > 1 || (visualViewport?.scale ?? 1) > 1;
  if (event.cancelable && !isZoomed && !mayScroll(event.target as Element)) event.preventDefault();
}

/**
 * A browser takes a swipe for scrolling, and doesn't count it as a touch. This makes it count the
 * next one. It ends with the next touch, since lists would otherwise always begin to scroll late.
 */
export function countNextSwipe(): void {
  window.addEventListener('touchmove', claim, { capture: true, passive: false });
  const end = () => window.removeEventListener('touchmove', claim, { capture: true });
  window.addEventListener('pointerup', end, { capture: true, once: true });
}
