import { parseJson } from '@/lib/json';
import { serviceAddress } from '@/platform/service-address';
import { kvGet, kvSet } from '@/store/kv';

import { type CoverCdn } from './wire/sync';

const SERVER_URL = 'server_url';
const COVER_CDN = 'cover_cdn';

const tidy = (url: string) => url.trim().replace(/\/+$/, '');

/** What the build has fixed. Without an address the sign-in page asks for one. */
export const envDefaults = { serverUrl: tidy(serviceAddress) };

let current: string | null = envDefaults.serverUrl || null;
let coverServer: CoverCdn | null = null;
let coverServerLoad: Promise<void> | null = null;

/** The service's address for those who cannot wait, such as image addresses. */
export const currentServerUrl = (): string | null => current;
export const currentCoverServer = (): CoverCdn | null => coverServer;

/** Where the service is, or the empty text. */
export async function getServerUrl(): Promise<string> {
  const url = envDefaults.serverUrl || tidy((await kvGet(SERVER_URL)) ?? '');
  current = url || null;
  coverServerLoad ??= loadCoverCdn(url).catch(() => undefined);
  await coverServerLoad;
  return url;
}

export const setServerUrl = (url: string): Promise<void> => kvSet(SERVER_URL, tidy(url));

function readCoverCdn(value: unknown): CoverCdn | null {
  const { base, thumb } = (value ?? {}) as Partial<CoverCdn>;
  const valid =
    typeof base === 'string' && base.startsWith('https://') && typeof thumb === 'string';
  return valid ? { base: tidy(base), thumb } : null;
}

async function loadCoverCdn(server: string): Promise<void> {
  const stored = parseJson(await kvGet(COVER_CDN)) as { server?: string; cdn?: unknown } | null;
  if (stored?.server === server) coverServer = readCoverCdn(stored.cdn);
}

/** Takes over where covers come from now; `undefined` leaves it as it is. */
export async function adoptCoverCdn(value: unknown): Promise<void> {
  if (value === undefined) return;
  const cdn = readCoverCdn(value);
  const server = await getServerUrl();
  if (JSON.stringify(cdn) === JSON.stringify(coverServer)) return;
  coverServer = cdn;
  await kvSet(COVER_CDN, JSON.stringify({ server, cdn }));
}
