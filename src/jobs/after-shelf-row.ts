import { currentScopeEpoch } from '@/lib/scope';
import { isOnShelf } from '@/store/shelf';
import { subscribeSync, sync } from '@/sync';

const MOST_CHECKS = 5;

/**
 * Acts once a book that the service has shelved stands on this phone's shelf too. Waits for at most
 * five syncs, of which it starts no more than one itself.
 */
export function afterShelfRowLands(bookId: string, act: () => Promise<unknown>): void {
  const epoch = currentScopeEpoch();
  let checks = 0;
  let isRunning = false;
  let hasStarted = false;
  let isDone = false;

  const finish = () => {
    isDone = true;
    leave();
  };
  const startOnce = () => {
    if (hasStarted) return;
    hasStarted = true;
    void sync();
  };
  const check = async () => {
    if (epoch !== currentScopeEpoch()) return finish();
    const hasLanded = await isOnShelf(bookId).catch(() => false);
    if (isDone) return;
    if (epoch !== currentScopeEpoch()) return finish();
    if (hasLanded) {
      finish();
      await act().catch(() => undefined);
    } else if (++checks === MOST_CHECKS) finish();
    else startOnce();
  };

  const leave = subscribeSync(({ running }) => {
    const hasEnded = isRunning && !running;
    isRunning = running;
    if (hasEnded && !isDone) void check();
  });
  if (!isRunning) startOnce();
}
