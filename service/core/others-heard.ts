import { setImmediate as nextRound } from 'node:timers/promises';

import { fairTurns } from './fair-turns';

/** What a page asks for at once. Each answer may keep everybody waiting for a while. */
const MOST_AT_ONCE = 10;

const inTurn = fairTurns();
const asked = new Map<string, number>();

/** Ends at once, but where a household asks for much at a time: there others are heard before each answer. */
export async function othersHeard(household: string): Promise<void> {
  const ahead = asked.get(household) ?? 0;
  asked.set(household, ahead + 1);
  if (ahead >= MOST_AT_ONCE) await inTurn(household, nextRound);
  void nextRound().then(() => {
    const left = asked.get(household)! - 1;
    if (left > 0) asked.set(household, left);
    else asked.delete(household);
  });
}
