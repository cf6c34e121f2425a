import { fetchAbout, fetchFaq } from '@/api/content';
import { coverUri } from '@/api/covers';
import { getServerUrl } from '@/api/server';
import { type Article, type FaqItem } from '@/api/wire/content';
import { parseJson } from '@/lib/json';
import { prefetchImages } from '@/platform/image-cache';
import { kvGet, kvSet } from '@/store/kv';

type Lang = 'zh' | 'en';

interface Source<T> {
  kind: 'faq' | 'about';
  fetch: (lang: Lang) => Promise<T>;
}

const keyOf = (kind: string, lang: Lang) => `app_content_${kind}_${lang}`;

/** Null if the stored content comes from another service than the one that the phone uses. */
async function readCache<T>(kind: string, lang: Lang): Promise<T | null> {
  const stored = parseJson(await kvGet(keyOf(kind, lang)).catch(() => null)) as {
    server?: string;
    data?: T;
  } | null;
  return stored?.server === (await getServerUrl()) ? (stored?.data ?? null) : null;
}

async function writeCache(kind: string, lang: Lang, data: unknown): Promise<void> {
  const server = await getServerUrl();
  await kvSet(keyOf(kind, lang), JSON.stringify({ server, data })).catch(() => undefined);
}

/**
 * Hands over the content that the phone has stored, then what the service sends. Fails only if
 * there is neither.
 */
async function load<T>({ kind, fetch }: Source<T>, lang: Lang, receive: (value: T) => void) {
  const cached = await readCache<T>(kind, lang);
  if (cached) receive(cached);
  try {
    const fresh = await fetch(lang);
    await writeCache(kind, lang, fresh);
    receive(fresh);
  } catch (error) {
    if (!cached) throw error;
  }
}

export const loadFaq = (lang: Lang, receive: (items: FaqItem[]) => void): Promise<void> =>
  load({ kind: 'faq', fetch: fetchFaq }, lang, receive);

export const loadAbout = (lang: Lang, receive: (about: Article | null) => void): Promise<void> =>
  load<Article | null>({ kind: 'about', fetch: fetchAbout }, lang, receive);

/** Loads the about page and its picture ahead, so that both are there when the page opens. */
export function warmAbout(lang: Lang): void {
  loadAbout(lang, (about) => {
    const hero = about?.hero && coverUri(about.hero);
    if (hero) prefetchImages([hero]).catch(() => undefined);
  }).catch(() => undefined);
}
