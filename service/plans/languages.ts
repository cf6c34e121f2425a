import { type PlanLang, type PlanLangSetting, planSplitCounts } from '@/lib/plan-lang';

import { type HomeBook } from './reader';

/** Bilingual books count as Chinese and as English; wordless ones can be read in any language. */
export function isIn({ lang: of }: HomeBook, lang: PlanLang, first: boolean): boolean {
  if (of === 'bilingual') return lang === 'zh' || lang === 'en';
  return of === 'wordless' ? first : of === lang;
}

const allows =
  ({ langs }: PlanLangSetting) =>
  (book: HomeBook): boolean =>
    langs.some((lang) => isIn(book, lang, true));

/** Which books may fill the sessions: a share of them for each language, or all alike. */
export function languageShares<T extends HomeBook>(
  books: T[],
  sessions: number,
  setting: PlanLangSetting,
): { books: T[]; sessions: number }[] {
  if (setting.mode === 'any') return [{ books, sessions }];
  if (setting.mode === 'only') return [{ books: books.filter(allows(setting)), sessions }];
  const counts = planSplitCounts(sessions, setting);
  const shares = setting.langs.map((lang, at) => ({
    books: books.filter((book) => isIn(book, lang, at === 0)),
    sessions: counts[lang] ?? 0,
  }));
  // Of a language that the shelf doesn't have, the first one takes the place.
  const [first, ...others] = shares;
  const lost = others.filter((share) => share.books.length === 0);
  return [
    { ...first!, sessions: lost.reduce((sum, share) => sum + share.sessions, first!.sessions) },
    ...others.filter((share) => share.books.length > 0),
  ];
}
