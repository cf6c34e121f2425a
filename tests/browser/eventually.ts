import { setTimeout as wait } from 'node:timers/promises';

const PATIENCE_MS = 60_000;

/** Repeats a check until it passes, for things that playwright itself can't wait for. */
export async function eventually(check: () => Promise<void>): Promise<void> {
  const until = Date.now() + PATIENCE_MS;
  for (;;) {
    try {
      return await check();
    } catch (error) {
      if (Date.now() > until) throw error;
      await wait(100);
    }
  }
}
