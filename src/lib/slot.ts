/**
 * A place that a lower module declares and the root layout fills, where the lower one has to call
 * upward. An empty slot answers with its fallback.
 */
export interface Slot<F extends (...args: never[]) => unknown> {
  call: F;
  fill: (with_: F) => void;
}

export function slot<F extends (...args: never[]) => unknown>(fallback: F): Slot<F> {
  let filled = fallback;
  return {
    call: ((...args: never[]) => filled(...args)) as F,
    fill: (next) => void (filled = next),
  };
}
