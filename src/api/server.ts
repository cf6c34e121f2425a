import { parseJson } from '@/lib/json';
import { readSecret, writeSecret } from '@/platform/secure-store';
import { serviceAddress } from '@/platform/service-address';
import { kvGet, kvSet } from '@/store/kv';

import { type CoverCdn } from './wire/sync';

const SERVER_URL = 'server_url';
const COVER_CDN = 'cover_cdn';
/**
 * The service's address is also kept beside the token. The token outlives a damaged database, and
 * is of no use without the address.
 */
const BESIDE_TOKEN = 'quarlo_server';

const tidy = (url: string) => url.trim().replace(/\/+$/, '');

/** The service's address, if the build has fixed one. Otherwise the sign-in page asks for it. */
export const envDefaults = { serverUrl: tidy(serviceAddress) };

let current: string | null = envDefaults.serverUrl || null;
let coverServer: CoverCdn | null = null;
let coverServerLoad: Promise<void> | null = null;

/** The service's address for code that can't wait, such as image sources; null until known. */
export const currentServerUrl = (): string | null => current;
export const currentCoverServer = (): CoverCdn | null => coverServer;

/** An address that is still being stored: the next request may come before that is done. */
let justChosen: string | null = null;

async function chosenUrl(): Promise<string> {
  const chosen = justChosen ?? (await kvGet(SERVER_URL));
  if (chosen !== null) return tidy(chosen);
  const kept = await readSecret(BESIDE_TOKEN).catch(() => null);
  if (kept) await setServerUrl(kept);
  return kept ?? '';
}

/** Where the service is, or the empty text. */
export async function getServerUrl(): Promise<string> {
  const url = envDefaults.serverUrl || (await chosenUrl());
  current = url || null;
  coverServerLoad ??= loadCoverCdn(url).catch(() => undefined);
  await coverServerLoad;
  return url;
}

export async function setServerUrl(url: string): Promise<void> {
  const chosen = tidy(url);
  justChosen = chosen;
  await kvSet(SERVER_URL, chosen);
  if (justChosen === chosen) justChosen = null;
}

/** Keeps the address beside a token that was stored, or removes it along with the token. */
export async function keepServerWithToken(isSignedIn: boolean): Promise<void> {
  if (envDefaults.serverUrl) return;
  const url = isSignedIn && (await getServerUrl());
  await writeSecret(BESIDE_TOKEN, url || null);
}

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

/** Keeps the server for covers that a sync has named; `undefined` leaves it as it is. */
export async function adoptCoverCdn(value: unknown): Promise<void> {
  if (value === undefined) return;
  const cdn = readCoverCdn(value);
  const server = await getServerUrl();
  if (JSON.stringify(cdn) === JSON.stringify(coverServer)) return;
  coverServer = cdn;
  await kvSet(COVER_CDN, JSON.stringify({ server, cdn }));
}
