import { type RunningService, type ServiceOptions, startService } from '../../service/start';
import { ask } from './ask';

export interface TestService extends RunningService {
  /**
   * Stands between the app and the service. It can delay, lose, repeat or replace the answers to
   * requests. Null lets everything through.
   */
  between:
    | ((request: { path: string; body: any }, answer: () => Promise<Response>) => Promise<Response>)
    | null;
  /** Every request so far, as `POST /sync`. */
  heard: string[];
  /** Resolves once every request has its answer. */
  idle: () => Promise<void>;
  /**
   * Resolves once the app has sent this request `times` times in all, and has the answers. Fails if
   * it doesn't come within some ten seconds.
   */
  answered: (request: string, times?: number) => Promise<void>;
}

/** The timer of the machine, also where a test has set its own clock. */
const { setTimeout: wait } = globalThis;

/**
 * The services that are still open. A test with a failed assertion doesn't get as far as closing its
 * service, and then Jest would never end.
 */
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
      const isHeard = () => service.heard.filter((one) => one === request).length >= times;
      for (let waits = 0; !isHeard(); waits += 1) {
        if (waits === 2000) throw new Error(`Waited in vain: ${request}, ${times}×`);
        await new Promise((resolve) => wait(resolve, 5));
      }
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
    // The app's background work may go on after the test. Its requests then get no answer.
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

/** An answer that a test gives instead of the service. A refusal has a `code`. */
export const answerOf = (
  status: number,
  body: object = status < 400 ? {} : { code: 'refused' },
): Response => saying(status, JSON.stringify(body));

/** What a hotspot or a proxy says instead of the service. */
export const strangersAnswer = (status: number) => saying(status, '<html>Sign in here</html>');
