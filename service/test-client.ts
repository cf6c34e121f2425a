import { randomUUID } from 'node:crypto';

import { type RunningService, type ServiceOptions, startService } from './start';

type Json = Record<string, any>;
export type Answer = { status: number; reason: string | null; body: Json };

/** A service with its data in memory and a clock that the test moves. */
export async function testService(options: Partial<ServiceOptions> = {}) {
  const clock = { now: new Date(2026, 2, 2, 10).getTime() };
  const data = ':memory:';
  const running = await startService({ data, dev: true, now: () => clock.now, ...options });
  const call = (path: string, body?: Json, token?: string, method = 'POST') =>
    request(running, path, body, token, method);
  const signInLater = (phone: string) => {
    clock.now += 61_000;
    return signIn(running, phone);
  };
  return { ...running, clock, call, signIn: signInLater };
}

async function request(
  { api }: RunningService,
  path: string,
  body: Json | undefined,
  token: string | undefined,
  method: string,
): Promise<Answer> {
  const answer = await fetch(api + path, {
    method,
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: body && JSON.stringify(body),
  });
  const type = answer.headers.get('content-type') ?? '';
  return {
    status: answer.status,
    reason: answer.headers.get('x-auth-reason'),
    body: type.includes('json') ? ((await answer.json()) as Json) : {},
  };
}

type Call = (path: string, body?: Json, token?: string, method?: string) => Promise<Answer>;

/** Somebody whose phone syncs as the app does: it sends rows, and asks for what is new to it. */
export class Person {
  private since = 0;

  constructor(
    private readonly call: Call,
    public token: string,
    readonly userId: string,
  ) {}

  post = (path: string, body: Json = {}) => this.call(path, body, this.token);
  get = (path: string) => this.call(path, undefined, this.token, 'GET');

  async sync(changes: Record<string, Json[]> = {}, more: Json = {}): Promise<Json> {
    const push = { push_id: randomUUID(), unacked: [], changes, ...more };
    const { status, body } = await this.post('/sync', { since: this.since, ...push });
    if (status !== 200) throw new Error(`${status} ${JSON.stringify(body)}`);
    this.since = body.cursor;
    return body;
  }

  async scope(path: string, body: Json = {}): Promise<Json> {
    const answer = await this.post(path, body);
    if (answer.body.token) {
      this.token = answer.body.token;
      this.since = 0;
    }
    return answer.body;
  }
}

/**
 * Signs somebody in on a phone of their own. If a code for this number is still unused, a new one is
 * only sent after a minute.
 */
export async function signIn(running: RunningService, phone: string): Promise<Person> {
  const call: Call = (path, body, token, method = 'POST') =>
    request(running, path, body, token, method);
  const { body: sent } = await call('/auth/sms/code', { phone, purpose: 'login' });
  const { body } = await call('/auth/sms/login', { phone, code: sent.dev_code });
  return new Person(call, body.token, body.user_id);
}
