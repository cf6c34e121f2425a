import { setTimeout as wait } from 'node:timers/promises';

const PATIENCE_MS = 30_000;

/** For what playwright can't wait for: a busy browser gets there later, so the check looks again. */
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
