import { isCN } from '@/constants/edition';
import { paletteFor } from '@/constants/palette';
import { parseJson } from '@/lib/json';
import { currentScheme } from '@/lib/scheme';
import { openInAppBrowser } from '@/platform/in-app-browser';
import { kvGet, kvSet } from '@/store/kv';
import { currentUiLang } from '@/strings';

import { request } from './request';
import { getServerUrl } from './server';
import { type AuthConfig } from './wire/auth';

export type { AuthConfig } from './wire/auth';

const CACHE = 'auth_config_cache';

/** How people may sign in to this service, and where its legal pages are. */
export async function authConfig(): Promise<AuthConfig> {
  const cfg = await request<AuthConfig>('/auth/config', { auth: false, timeoutMs: 15_000 });
  const server = await getServerUrl();
  await kvSet(CACHE, JSON.stringify({ server, cfg })).catch(() => undefined);
  return cfg;
}

/** What this service said last time, to draw the sign-in page at once. */
export async function cachedAuthConfig(): Promise<AuthConfig | null> {
  const kept = parseJson(await kvGet(CACHE)) as { server?: string; cfg?: AuthConfig } | null;
  return kept?.server && kept.server === (await getServerUrl()) ? (kept.cfg ?? null) : null;
}

/**
 * The address of a legal page. Find it before the tap that opens it: browsers block a page that is
 * opened after a wait.
 */
export async function legalUrl(
  kind: 'terms' | 'privacy',
  base?: string | null,
  anchor?: string,
): Promise<string | null> {
  const server = (base ?? (await getServerUrl())).trim().replace(/\/+$/, '');
  if (!server) return null;
  const config = await cachedAuthConfig().catch(() => null);
  const page =
    (kind === 'terms' ? config?.terms_url : config?.privacy_url) ||
    `/legal/${isCN ? 'cn' : 'global'}/${kind}.html`;
  return `${server}${page}?lang=${currentUiLang()}${anchor ? `#${anchor}` : ''}`;
}

export const openInAppPage = (url: string): Promise<void> =>
  openInAppBrowser(url, paletteFor(currentScheme()).accentText);
