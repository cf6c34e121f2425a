import { type RunningService, type ServiceOptions, startService } from '../../service/start';

export interface TestService extends RunningService {
  /** What the service says to the next requests, or does with them, before or after it answers. */
  between:
    | ((request: { path: string; body: any }, answer: () => Promise<Response>) => Promise<Response>)
    | null;
  /** Every request so far, as `POST /sync`. */
  heard: string[];
  /** Once every request has its answer. */
  idle: () => Promise<void>;
}

/** As `fetch`, to a service in this process and without a network. */
export async function ask(
  { inject }: RunningService,
  url: string,
  { method = 'GET', headers, body }: RequestInit = {},
): Promise<Response> {
  const answer = await inject({
    method: method as 'GET',
    url: url.replace(/^\w+:\/\/[^/]*/, ''),
    headers: headers as Record<string, string>,
    payload: body as string | undefined,
  });
  return {
    status: answer.statusCode,
    text: async () => answer.payload,
    headers: { get: (name: string) => answer.headers[name.toLowerCase()] ?? null },
  } as unknown as Response;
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
    async close() {
      left.delete(service);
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

/** An answer that a test puts in the service's place. */
export const answerOf = (status: number, body: object = {}): Response =>
  ({
    status,
    text: async () => JSON.stringify(body),
    headers: { get: () => null },
  }) as unknown as Response;
