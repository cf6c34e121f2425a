import { SECOND_TAP_MS } from './second-tap';

/** A thumb comes down about where it was. */
const SAME_SPOT = 30;

/** What a tap meets; a page may have drawn the same button anew since the last one. */
function metBy({ target }: MouseEvent) {
  const button = (target as Element).closest('button, a, input, [tabindex]');
  return {
    button,
    name: button?.ariaLabel ?? button?.textContent,
    layer: button?.closest('[role="dialog"]'),
  };
}

let last: (ReturnType<typeof metBy> & { x: number; y: number; at: number }) | null = null;

/**
 * A browser knows when a tap was made, however late it comes to it. So the second of two quick ones
 * presses no other button at the same spot, wherever that has come up: also on a page.
 */
function dropSecondTap(event: MouseEvent): void {
  // Keys and screen readers press what they have chosen.
  if (event.detail === 0) return;
  const { clientX: x, clientY: y, timeStamp: at } = event;
  const met = metBy(event);
  const isSecond =
    last && at - last.at < SECOND_TAP_MS && Math.hypot(x - last.x, y - last.y) < SAME_SPOT;
  const isSame =
    met.button === last?.button || (met.name === last?.name && met.layer === last?.layer);
  if (!last || !isSecond || isSame) {
    last = { ...met, x, y, at };
    return;
  }
  last.at = at;
  event.preventDefault();
  event.stopPropagation();
}
window.addEventListener('click', dropSecondTap, true);

/** Here nothing has to lie over what opens. */
export const SecondTapShield = () => null;
