/**
 * Lets a module call code in a folder that it must not import. The module declares the slot, and
 * the app fills it when it starts (`shell/fill-slots.ts`). Until then, the fallback answers.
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
