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
