/**
 * The app keeps timers that nobody waits for, such as the next sync's. Node would stay for them
 * after the last test.
 */
for (const name of ['setTimeout', 'setInterval'] as const) {
  const start = globalThis[name] as (...args: unknown[]) => { unref?: () => void };
  Object.assign(globalThis, {
    [name]: (...args: unknown[]) => {
      const timer = start(...args);
      timer.unref?.();
      return timer;
    },
  });
}
