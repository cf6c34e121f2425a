/**
 * A browser under load may tell a finger's last move only when the next finger is down, and a swipe
 * would then be measured from where the one before it had ended.
 */
export function dropLateMoves(): void {
  let downAt = 0;
  const options = { capture: true, passive: true };
  window.addEventListener('touchstart', ({ timeStamp }) => (downAt = timeStamp), options);
  window.addEventListener(
    'touchmove',
    (event) => {
      if (event.timeStamp < downAt) event.stopImmediatePropagation();
    },
    options,
  );
}

const HELD_MS = 300;

/**
 * What a long press has brought up may lie under the finger. Lifting the finger must not press it, as
 * it does in some browsers: it may be the answer that something is to be deleted.
 */
export function dropStrayTaps(): void {
  const pressable = (at: Element | null) => at?.closest('[tabindex]');
  let downAt = 0;
  window.addEventListener('touchstart', ({ timeStamp }) => (downAt = timeStamp), {
    capture: true,
    passive: true,
  });
  window.addEventListener(
    'touchend',
    (event) => {
      const { clientX, clientY } = event.changedTouches[0]!;
      const isHeld = event.timeStamp - downAt > HELD_MS;
      const under = isHeld && document.elementFromPoint(clientX, clientY);
      // A touch belongs to what it has begun on.
      const isStray = under && pressable(under) !== pressable(event.target as Element);
      if (isStray && event.cancelable) event.preventDefault();
    },
    { capture: true, passive: false },
  );
}

/** A mouse moves things in the app; browsers would drag their pictures out of the page instead. */
export function keepPictures(): void {
  const keep = (event: DragEvent) => {
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('dragstart', keep, true);
}
