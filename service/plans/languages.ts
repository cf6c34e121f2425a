import { type PlanLang, type PlanLangSetting, planSplitCounts } from '@/lib/plan-lang';

import { type HomeBook } from './reader';

type InLanguage = Pick<HomeBook, 'lang'>;

/** Bilingual books count as Chinese and as English; wordless ones can be read in any language. */
export function isIn({ lang: of }: InLanguage, lang: PlanLang, first: boolean): boolean {
  if (of === 'bilingual') return lang === 'zh' || lang === 'en';
  return of === 'wordless' ? first : of === lang;
}

const allows =
  ({ langs }: PlanLangSetting) =>
  (book: HomeBook): boolean =>
    langs.some((lang) => isIn(book, lang, true));

/** How many free sessions are left to each language: what is planned already counts, too. */
function sessionsLeft(sessions: number, setting: PlanLangSetting, planned: InLanguage[]) {
  const left = planSplitCounts(sessions + planned.length, setting);
  const most = () => setting.langs.reduce((a, b) => ((left[b] ?? 0) > (left[a] ?? 0) ? b : a));
  for (const book of planned) {
    const own = setting.langs.find((lang, at) => left[lang] && isIn(book, lang, at === 0));
    const lang = own ?? most();
    left[lang] = (left[lang] ?? 0) - 1;
  }
  return left;
}

/**
 * Which books may fill the free sessions: a share of the whole week for each language, or all alike.
 */
export function languageShares<T extends HomeBook>(
  books: T[],
  sessions: number,
  setting: PlanLangSetting,
  planned: InLanguage[] = [],
): { books: T[]; sessions: number }[] {
  if (setting.mode === 'any') return [{ books, sessions }];
  if (setting.mode === 'only') return [{ books: books.filter(allows(setting)), sessions }];
  const counts = sessionsLeft(sessions, setting, planned);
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
