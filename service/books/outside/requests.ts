import { setTimeout as sleep } from 'node:timers/promises';

import { fairTurns } from '../../core/fair-turns';
import { readUpTo } from '../../core/read-up-to';
import { type OpenLibrary } from '../../core/service';

const MOST_JSON = 5_000_000;
const LONGEST_MS = 30_000;
const MOST_REDIRECTS = 5;
const HEADERS = { 'User-Agent': 'Wrenfold (library of a family, self-hosted)' };

const oneByOne = fairTurns();

/** One request at a time, and the next one a while later: Open Library asks for that. */
export const inTurn = <T>({ pause }: OpenLibrary, who: string, ask: () => Promise<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    void oneByOne(who, async () => {
      await ask().then(resolve, reject);
      await sleep(pause, undefined, { ref: false });
    });
  });

/**
 * Open Library redirects to its pictures, which lie on other machines of its own or in the Internet
 * Archive. No other address is followed.
 */
const isTrusted = ({ protocol, hostname, origin }: URL, { url }: OpenLibrary) =>
  origin === new URL(url).origin ||
  (protocol === 'https:' && /(^|\.)(openlibrary|archive)\.org$/.test(hostname));

/**
 * Fetches a file. Null when there is none, or none that can be used; throws when the server fails
 * or can't be reached.
 */
export async function getBytes(
  library: OpenLibrary,
  address: string,
  most: number,
  signal = AbortSignal.timeout(LONGEST_MS),
): Promise<Buffer | null> {
  const options: RequestInit = {
    headers: HEADERS,
    redirect: 'manual',
    signal: AbortSignal.any([signal, library.closing]),
  };
  let next = new URL(address);
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects += 1) {
    const { status, headers, body } = await fetch(next, options);
    const location = headers.get('location');
    if (status === 429 || status >= 500) throw new Error(`${next.host} answers ${status}`);
    // The `await` matters: once this function has ended, nothing refers to the signal any more.
    // Node.js would forget it, and an answer that never ends would never be given up.
    if (status === 200 && body) return await readUpTo(most, body);
    await body?.cancel();
    if (!location || !URL.canParse(location, next)) return null;
    next = new URL(location, next);
    if (!isTrusted(next, library)) return null;
  }
  return null;
}

export type Json = Record<string, unknown>;

export async function getJson(
  library: OpenLibrary,
  path: string,
  signal?: AbortSignal,
): Promise<Json> {
  const answer = await getBytes(library, library.url + path, MOST_JSON, signal);
  const told: unknown = answer && JSON.parse(String(answer));
  if (typeof told !== 'object' || told === null) throw new Error('No answer');
  return told as Json;
}
