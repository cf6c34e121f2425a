import { runInThisContext } from 'node:vm';

const REAL = [
  'hrtime',
  'nextTick',
  'performance',
  'queueMicrotask',
  'requestAnimationFrame',
  'cancelAnimationFrame',
  'requestIdleCallback',
  'cancelIdleCallback',
  'setImmediate',
  'clearImmediate',
] as const;
const TIMERS = ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] as const;

/** Sets the phone's date and time, in its own time zone. Timers run as usual. */
export const setClock = (now: string): void =>
  void jest.useFakeTimers({ now: new Date(now), doNotFake: [...REAL, ...TIMERS] });

/**
 * Runs `act` while the phone is in another time zone. This takes Node's own `process`, since Jest
 * gives tests only a copy, which can't change the zone.
 */
export async function abroad(zone: string, act: () => Promise<void>): Promise<void> {
  const { env } = runInThisContext('process') as typeof process;
  const home = Intl.DateTimeFormat().resolvedOptions().timeZone;
  env.TZ = zone;
  await act().finally(() => (env.TZ = home));
}

const { setTimeout: wait } = globalThis;

/**
 * Lets made-up time pass until `isOver`, second by second, and runs the timers that are due. Each
 * second begins once `idle` has ended, since answers take real time.
 */
export async function passTimeUntil(
  isOver: () => boolean,
  { idle }: { idle: () => Promise<void> },
): Promise<void> {
  // If timers were faked a second time, those that are running would be lost.
  if (!('clock' in setTimeout)) jest.useFakeTimers({ now: Date.now(), doNotFake: [...REAL] });
  for (let seconds = 0; !isOver(); seconds += 1) {
    if (seconds > 1800) throw new Error('Half an hour has passed in vain');
    await idle();
    await new Promise((resolve) => wait(resolve, 2));
    jest.advanceTimersByTime(1000);
  }
}
