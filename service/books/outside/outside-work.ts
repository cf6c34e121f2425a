import { type OpenLibrary, type Service } from '../../core/service';

type Run = (service: Service, library: OpenLibrary) => Promise<void>;

/**
 * Work that goes on in the background, one run at a time. If `begin` is called during a run,
 * another one follows at once. After a failure there are more tries: `soon` of them after short
 * waits, each twice as long as the last, and then one every `againMs`.
 */
export function outsideWork(againMs: number, run: Run, soon = 0) {
  const running = new WeakSet<Service>();
  const missed = new WeakSet<Service>();
  const timers = new WeakMap<Service, NodeJS.Timeout>();
  const begin = async (service: Service, failures = 0): Promise<void> => {
    const { openLibrary: library } = service;
    if (!library) return;
    if (running.has(service)) return void missed.add(service);
    running.add(service);
    clearTimeout(timers.get(service));
    // The caller may be in the middle of a transaction, which has to end first.
    await null;
    let isDone = true;
    do {
      if (missed.delete(service)) failures = 0;
      if (library.closing.aborted) return;
      isDone = await run(service, library).then(
        () => true,
        () => false,
      );
    } while (missed.has(service));
    running.delete(service);
    if (isDone) return;
    const wait = failures < soon ? library.pause * 2 ** (failures + 1) : againMs;
    timers.set(service, setTimeout(() => void begin(service, failures + 1), wait).unref());
  };
  return { begin };
}
