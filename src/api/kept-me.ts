import { type MeRecord } from './wire/family';

let kept: MeRecord | null = null;
/** Moves on with every sign-in and sign-out, so that a late answer is known for what it is. */
let generation = 0;

export const meGeneration = (): number => generation;

/** The signed-in user as last heard, for screens that draw before they ask. */
export const peekMe = (): MeRecord | null => kept;

export const keepMe = (me: MeRecord): void => void (kept = me);

export function patchPeekedMe(change: (me: MeRecord) => MeRecord): void {
  if (kept) kept = change(kept);
}

export function forgetMe(): void {
  kept = null;
  generation += 1;
}
