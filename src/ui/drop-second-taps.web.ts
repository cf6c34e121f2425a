import { SECOND_TAP_MS } from './second-tap';

/** A thumb comes down about where it was. */
const SAME_SPOT = 30;
/** A dialog only takes the focus. */
const BUTTONS = 'button, a, input, [tabindex]:not([role="dialog"])';

interface Tap {
  x: number;
  y: number;
  at: number;
  name: string | null;
  layer: Element | null;
  /** What stood in the button's list by then: a wheel turns, and entries move up, under the finger. */
  list: Set<Element>;
}

let last: Tap | null = null;

/**
 * A browser knows when a tap was made, however late it comes to it. So the second of two quick ones
 * presses nothing at the same spot that the first has brought there: also on a page.
 */
function dropSecondTap(event: MouseEvent): void {
  const button = (event.target as Element).closest(BUTTONS);
  // Keys and screen readers press what they have chosen, and who taps beside a button tries again.
  if (event.detail === 0 || !button) return;
  const { clientX: x, clientY: y, timeStamp: at } = event;
  const name = button.ariaLabel ?? button.textContent;
  const layer = button.closest('[role="dialog"]');
  const isSecond =
    last && at - last.at < SECOND_TAP_MS && Math.hypot(x - last.x, y - last.y) < SAME_SPOT;
  // A page may have drawn the same button anew.
  const isMeant = last?.list.has(button) || (name === last?.name && layer === last?.layer);
  if (isSecond && !isMeant) {
    event.preventDefault();
    event.stopPropagation();
    return;
  }
  const list = new Set(button.parentElement?.parentElement?.querySelectorAll(BUTTONS));
  last = { x, y, at, name, layer, list };
}
export const dropSecondTaps = (): void => window.addEventListener('click', dropSecondTap, true);
