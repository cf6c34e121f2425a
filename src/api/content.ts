import { path, post, request } from './request';
import { type Article, type FaqItem } from './wire/content';

export type * from './wire/content';

type Lang = 'zh' | 'en';

const read = <T>(to: string, lang: Lang) =>
  request<T | null>(to && `${to}?lang=${lang}`, { auth: false, timeoutMs: 15_000 });

export const fetchFaq = async (lang: Lang): Promise<FaqItem[]> =>
  (await read<{ items?: FaqItem[] }>('/app-content/faq', lang))?.items ?? [];

export const fetchArticle = async (articleId: string, lang: Lang): Promise<Article | null> =>
  (await read<{ article?: Article }>(path`/app-content/article/${articleId}`, lang))?.article ??
  null;

export const fetchAbout = async (lang: Lang): Promise<Article | null> =>
  (await read<{ about?: Article }>('/app-content/about', lang))?.about ?? null;

/** 1 for helpful, -1 for not, 0 takes the vote back. */
export const voteFaq = (lang: Lang, itemId: string, vote: 1 | -1 | 0) =>
  post(path`/app-content/faq/${itemId}/vote`, { lang, vote }, 10_000);

export const reportDecorTap = (decorId: string, layer: string) =>
  post(path`/home-decor/${decorId}/tap`, { layer });
