import { appVersion, deviceModel, system } from '@/platform/device';
import { exchange } from '@/platform/exchange';
import { currentStrings, currentUiLang } from '@/strings';

import { ApiError, connectionLost, networkError, refusal, timedOut, unreachable } from './errors';
import { isGuestNow } from './guest';
import { currentServerUrl, getServerUrl } from './server';
import { getToken, renewToken } from './token';
import { introduceBooks } from './unknown-books';

const TIMEOUT_MS = 180_000;
const RENEWAL_MS = 86_400_000;
const RENEWAL_RETRY_MS = 3_600_000;
const RENEWAL_PATH = '/auth/renew';

const DEVICE = {
  'X-Device-Name': encodeURIComponent(deviceModel),
  'X-Device-Platform': encodeURIComponent(system),
  'X-App-Version': encodeURIComponent(appVersion),
};

interface RequestOptions {
  method?: 'GET' | 'POST' | 'DELETE';
  body?: object;
  /** False for requests that also work while signed out. */
  auth?: boolean;
  /** Only with `auth: false`: the token to send, even if the phone uses another one by now. */
  token?: string;
  /** How long to wait while nothing of the request or its answer moves. */
  timeoutMs?: number;
}

/** What can't be an id: an empty text, a step to another folder, or half a character. */
const NO_ID = /^\.{0,2}$|[\ud800-\udfff]/u;

/**
 * Puts ids into a path. They may come from links and other people's phones, so none of them can
 * lead to another address; one that tries gives no path, and the request is refused.
 */
export const path = (texts: TemplateStringsArray, ...ids: string[]): string =>
  ids.some((id) => NO_ID.test(id)) ? '' : String.raw(texts, ...ids.map(encodeURIComponent));

/** The service's address and the headers for a request. Throws if it can't be sent at all. */
export async function prepareRequest(
  to: string,
  {
    auth = true,
    body = {},
    token: other,
    timeoutMs = TIMEOUT_MS,
  }: Omit<RequestOptions, 'method'> = {},
): Promise<{ server: string; headers: Record<string, string> }> {
  const { errors, guest } = currentStrings();
  if (auth && isGuestNow()) throw new ApiError(401, guest.needAccount);
  const server = await getServerUrl();
  if (!server) throw new ApiError(0, errors.noServer);
  const token = auth ? await getToken() : other;
  if (auth && !token) throw new ApiError(401, errors.notSignedIn);
  if (auth) await introduceBooks(to, body, timeoutMs);
  return {
    server,
    headers: {
      'Content-Type': 'application/json',
      'X-UI-Lang': currentUiLang(),
      ...DEVICE,
      ...(token && { Authorization: `Bearer ${token}` }),
    },
  };
}

/** `undefined` if the text isn't JSON. */
function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The content of an answer. Throws if it is a refusal, or doesn't come from the service. */
export function readAnswer<T>(status: number, text: string, reason: string | null): T {
  const body = parse(text);
  if (status < 200 || status > 299) throw refusal(status, body, reason);
  // Android reports no error for an answer that broke off. An empty text has broken off, too, since
  // the service always sends something.
  if (body === undefined && /^([[{]|$)/.test(text)) throw connectionLost();
  // Any other text comes from somebody else, such as a hotspot with its sign-in page.
  if (body === undefined) throw unreachable(currentServerUrl() ?? '');
  return body as T;
}

/** Characters that even a very thin connection carries in a millisecond: 24 kbit/s. */
const FEWEST = 3;
/**
 * The service ends a request after eleven minutes (`service/start.ts`). If nothing has moved for so
 * long, the line has died.
 */
const LONGEST_MS = 660_000;

/**
 * How long to wait for the answer once a part of the request has left. Many systems take a whole
 * photo at once, and then nothing seems to move until all of it has arrived.
 */
export const answerMs = (timeoutMs: number, request = ''): number =>
  Math.min(LONGEST_MS, timeoutMs + request.length / FEWEST);

/** One exchange with the service. */
export async function request<T = unknown>(to: string, options: RequestOptions = {}): Promise<T> {
  const { method = 'GET', body, auth = true, token, timeoutMs = TIMEOUT_MS } = options;
  if (!to.startsWith('/')) throw new ApiError(404, currentStrings().errors.requestFailed(404));
  const { server, headers } = await prepareRequest(to, { auth, body, token, timeoutMs });

  const abort = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let giveUp: (why: ApiError) => void;
  // Aborting the request isn't enough: it may still take long to end, or never end. So this promise
  // ends the wait.
  const tooLate = new Promise<never>((_, reject) => (giveUp = reject));
  const wait = (ms: number) => {
    clearTimeout(timer);
    if (abort.signal.aborted) return;
    timer = setTimeout(() => {
      giveUp(timedOut());
      abort.abort();
    }, ms);
  };
  const sent = body && JSON.stringify(body);
  wait(timeoutMs);
  try {
    const asked = exchange(server + to, {
      method,
      headers,
      body: sent,
      signal: abort.signal,
      // On a thin connection, a large answer may take minutes. So the time begins anew with each part.
      onMove: () => wait(answerMs(timeoutMs, sent)),
    });
    const answer = await Promise.race([asked, tooLate]);
    const result = readAnswer<T>(answer.status, answer.text, answer.header('X-Auth-Reason'));
    if (auth && to !== RENEWAL_PATH) void maybeRenewToken();
    return result;
  } catch (error) {
    throw error instanceof ApiError ? error : await networkError(server, error);
  } finally {
    clearTimeout(timer);
  }
}

export const get = <T>(to: string, timeoutMs?: number): Promise<T> => request<T>(to, { timeoutMs });

export const post = <T = unknown>(to: string, body?: object, timeoutMs?: number): Promise<T> =>
  request<T>(to, { method: 'POST', body, timeoutMs });

export const remove = <T = unknown>(to: string, timeoutMs?: number): Promise<T> =>
  request<T>(to, { method: 'DELETE', timeoutMs });

let lastRenewal = 0;

/** Once a day, and after each start, the session gets a new token. */
async function maybeRenewToken(): Promise<void> {
  const now = Date.now();
  if (now - lastRenewal < RENEWAL_MS) return;
  lastRenewal = now;
  try {
    const before = await getToken();
    const answer = await post<{ token?: string } | null>(RENEWAL_PATH, {}, 15_000);
    if (answer?.token) await renewToken(before, answer.token);
  } catch {
    lastRenewal = Date.now() - RENEWAL_MS + RENEWAL_RETRY_MS;
  }
}
