import { setImmediate as nextRound } from 'node:timers/promises';

import { fairTurns } from './fair-turns';

/** No page of the app sends more requests than this at once. */
const MOST_AT_ONCE = 10;

const inTurn = fairTurns();
const asked = new Map<string, number>();

/**
 * Returns at once, unless this household has already sent ten requests at the same moment. Then it
 * waits, so that other families get their answers in between.
 */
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
