import { SECOND_TAP_MS } from './second-tap';

/** Two taps that are no further apart than this, in pixels, were meant for the same spot. */
const SAME_SPOT = 30;
/** A dialog has a `tabindex`, too, but only to take the focus: it is no button. */
const BUTTONS = 'button, a, input, [tabindex]:not([role="dialog"])';

/** The button that a tap hits, and the list around it as it is at this moment. */
function meet(button: Element) {
  const list = button.parentElement!.parentElement!;
  const { x, y } = list.getBoundingClientRect();
  return {
    button,
    name: button.getAttribute('aria-label') ?? button.textContent,
    layer: button.closest('[role="dialog"]'),
    list,
    // When a chip is chosen, its row may scroll and bring another one under the thumb. Such a row
    // counts as one that has moved.
    place: { x: x - list.scrollLeft, y },
    others: new Set(list.querySelectorAll(BUTTONS)),
  };
}
type Met = ReturnType<typeof meet>;

function isMeant({ button, name, layer, list, place }: Met, first: Met): boolean {
  // The page may have drawn the same button anew between the two taps.
  if (button === first.button || (name === first.name && layer === first.layer)) return true;
  // A wheel may have turned, or the entries of a list have moved up. Then the tap is meant for the
  // button that is now under the thumb, as long as the list itself has stayed in place. The list in
  // a closing sheet hasn't: it moves along with the sheet.
  const stays = Math.hypot(place.x - first.place.x, place.y - first.place.y) < 1;
  return list === first.list && stays && first.others.has(button);
}

let last: (Met & { x: number; y: number; at: number }) | null = null;

/**
 * Drops the second of two quick taps if it hits something that only the first one has brought to
 * this spot, in a sheet or on a page. Browsers say when a tap was made, so this also works when
 * they handle it late.
 */
function dropSecondTap(event: MouseEvent): void {
  const button = (event.target as Element).closest(BUTTONS);
  // `detail` is 0 when a key or a screen reader presses a button: that one was chosen on purpose.
  // Somebody who has tapped beside a button may try again at once.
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
