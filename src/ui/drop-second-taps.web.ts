import { SECOND_TAP_MS } from './second-tap';

/** A thumb comes down about where it was. */
const SAME_SPOT = 30;
/** A dialog only takes the focus. */
const BUTTONS = 'button, a, input, [tabindex]:not([role="dialog"])';

/** What a tap meets, and the list around it as it is by then. */
function meet(button: Element) {
  const list = button.parentElement!.parentElement!;
  const { x, y } = list.getBoundingClientRect();
  return {
    button,
    name: button.ariaLabel ?? button.textContent,
    layer: button.closest('[role="dialog"]'),
    list,
    // A row of chips scrolls until all of the chosen one can be seen.
    place: { x: x - list.scrollLeft, y },
    others: new Set(list.querySelectorAll(BUTTONS)),
  };
}
type Met = ReturnType<typeof meet>;

function isMeant({ button, name, layer, list, place }: Met, first: Met): boolean {
  // A page may have drawn the same button anew.
  if (button === first.button || (name === first.name && layer === first.layer)) return true;
  // A wheel turns, and entries move up, in a list that stays; a sheet that closes takes its own along.
  const stays = Math.hypot(place.x - first.place.x, place.y - first.place.y) < 1;
  return list === first.list && stays && first.others.has(button);
}

let last: (Met & { x: number; y: number; at: number }) | null = null;

/**
 * A browser knows when a tap was made, however late it comes to it. So the second of two quick ones
 * presses nothing at the same spot that the first has brought there: also on a page.
 */
function dropSecondTap(event: MouseEvent): void {
  const button = (event.target as Element).closest(BUTTONS);
  // Keys and screen readers press what they have chosen, and who taps beside a button tries again.
  if (event.detail === 0 || !button) return;
  const { clientX: x, clientY: y, timeStamp: at } = event;
  const met = meet(button);
  const isSecond =
    last && at - last.at < SECOND_TAP_MS && Math.hypot(x - last.x, y - last.y) < SAME_SPOT;
  if (last && isSecond && !isMeant(met, last)) {
    event.preventDefault();
    event.stopPropagation();
    last.at = at;
    return;
  }
  last = { ...met, x, y, at };
}
export const dropSecondTaps = (): void => window.addEventListener('click', dropSecondTap, true);
