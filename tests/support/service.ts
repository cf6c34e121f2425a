import { type RunningService, type ServiceOptions, startService } from '../../service/start';
import { ask } from './ask';

export interface TestService extends RunningService {
  /** What the service says to the next requests, or does with them, before or after it answers. */
  between:
    | ((request: { path: string; body: any }, answer: () => Promise<Response>) => Promise<Response>)
    | null;
  /** Every request so far, as `POST /sync`. */
  heard: string[];
  /** Once every request has its answer. */
  idle: () => Promise<void>;
  /** Once a request that the app sends by itself has come and is answered. */
  answered: (request: string, times?: number) => Promise<void>;
}

/** A failed assertion skips a test's own end, and a service left open keeps the run from ending. */
const left = new Set<TestService>();
afterAll(async () => {
  for (const service of left) await service.close();
});

/**
 * The real service in this process. The app's requests reach it without a network, so that a test
 * can lose, repeat and delay them.
 */
export async function serviceForTest(options: Partial<ServiceOptions> = {}): Promise<TestService> {
  const running = await startService({ data: ':memory:', dev: true, ...options });
  const open = new Set<Promise<unknown>>();
  let closed = false;
  const service: TestService = {
    ...running,
    between: null,
    heard: [],
    async idle() {
      while (open.size > 0) await Promise.allSettled(open);
    },
    async answered(request, times = 1) {
      while (service.heard.filter((one) => one === request).length < times) await null;
      await service.idle();
    },
    async close() {
      if (!left.delete(service)) return;
      await service.idle();
      closed = true;
      await running.close();
    },
  };
  left.add(service);
  globalThis.fetch = (async (url: string, init: RequestInit = {}) => {
    const path = url.replace(/^\w+:\/\/[^/]*/, '');
    // What the app does by itself may still go on when the test has ended.
    if (closed) return new Promise<never>(() => {});
    service.heard.push(`${init.method ?? 'GET'} ${path.replace(/^\/api/, '')}`);
    const answer = () => ask(running, url, init);
    const body = init.body ? JSON.parse(init.body as string) : null;
    const answered = service.between
      ? service.between({ path: path.replace(/^\/api/, ''), body }, answer)
      : answer();
    open.add(answered);
    return answered.finally(() => open.delete(answered));
  }) as typeof fetch;
  return service;
}

const saying = (status: number, text: string): Response =>
  ({ status, text: async () => text, headers: { get: () => null } }) as unknown as Response;

/** An answer that a test puts in the service's place; a refusal says why. */
export const answerOf = (
  status: number,
  body: object = status < 400 ? {} : { code: 'refused' },
): Response => saying(status, JSON.stringify(body));

/** What a hotspot or a proxy says instead of the service. */
export const strangersAnswer = (status: number) => saying(status, '<html>Sign in here</html>');
