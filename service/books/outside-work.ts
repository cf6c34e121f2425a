import { type OpenLibrary, type Service } from '../core/service';

type Run = (service: Service, library: OpenLibrary) => Promise<void>;

/**
 * Work that goes on by itself, one run at a time: what comes in meanwhile gets another one, and what
 * has failed begins again later.
 */
export function outsideWork(againMs: number, run: Run) {
  const running = new WeakSet<Service>();
  const missed = new WeakSet<Service>();
  const timers = new WeakMap<Service, NodeJS.Timeout>();
  const begin = async (service: Service): Promise<void> => {
    const { openLibrary: library } = service;
    if (!library) return;
    if (running.has(service)) return void missed.add(service);
    running.add(service);
    clearTimeout(timers.get(service));
    // Whoever begins it may be in the middle of a transaction.
    await null;
    let isDone = true;
    do {
      missed.delete(service);
      if (library.closing.aborted) return;
      isDone = await run(service, library).then(
        () => true,
        () => false,
      );
    } while (missed.has(service));
    if (!isDone) timers.set(service, setTimeout(() => void begin(service), againMs).unref());
    running.delete(service);
  };
  return { begin, isUnderWay: (service: Service) => running.has(service) };
}
