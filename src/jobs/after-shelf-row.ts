import { currentScopeEpoch } from '@/lib/scope';
import { isOnShelf } from '@/store/shelf';
import { bookIdNow, subscribeSync, sync } from '@/sync';

const MOST_CHECKS = 5;

/**
 * Calls `act` once a book that the service has shelved has reached this phone's shelf, even if its
 * id has changed by then. Waits for at most five syncs, of which it starts no more than one itself.
 * Ends when `act` has ended, or when it gives up.
 */
export function afterShelfRowLands(bookId: string, act: () => Promise<unknown>): Promise<void> {
  let end = () => {};
  const ended = new Promise<void>((resolve) => (end = resolve));
  const epoch = currentScopeEpoch();
  let checks = 0;
  let isRunning = false;
  let hasStarted = false;
  let isDone = false;

  const finish = async (last?: () => Promise<unknown>) => {
    isDone = true;
    leave();
    await last?.().catch(() => undefined);
    end();
  };
  const startOnce = () => {
    if (hasStarted) return;
    hasStarted = true;
    void sync();
  };
  const check = async () => {
    if (epoch !== currentScopeEpoch()) return finish();
    const hasLanded = await isOnShelf(bookIdNow(bookId)).catch(() => false);
    if (isDone) return;
    if (epoch !== currentScopeEpoch()) return finish();
    if (hasLanded) return finish(act);
    if (++checks === MOST_CHECKS) return finish();
    startOnce();
  };

  const leave = subscribeSync(({ running }) => {
    const hasEnded = isRunning && !running;
    isRunning = running;
    if (hasEnded && !isDone) void check();
  });
  if (!isRunning) startOnce();
  return ended;
}
