import { type PlanLang, type PlanLangSetting, planSplitCounts } from '@/lib/plan-lang';

import { type HomeBook } from './reader';

type InLanguage = Pick<HomeBook, 'lang'>;

/** Bilingual books count as Chinese and as English; wordless ones can be read in any language. */
export function isIn({ lang: of }: InLanguage, lang: PlanLang, first: boolean): boolean {
  if (of === 'bilingual') return lang === 'zh' || lang === 'en';
  return of === 'wordless' ? first : of === lang;
}

/** What is in one of the languages that the plan asks for. */
export const inLanguages = <T extends InLanguage>(books: T[], { mode, langs }: PlanLangSetting) =>
  mode === 'any' ? books : books.filter((book) => langs.some((lang) => isIn(book, lang, true)));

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

interface ShareOptions {
  planned?: InLanguage[];
  /** How often one book may come. */
  times?: number;
}

/** Which books may fill the free sessions: a share of the whole week for each language of a mix. */
export function languageShares<T extends InLanguage>(
  books: T[],
  sessions: number,
  setting: PlanLangSetting,
  { planned = [], times = 1 }: ShareOptions = {},
): { books: T[]; sessions: number }[] {
  if (setting.mode !== 'mix') return [{ books, sessions }];
  const counts = sessionsLeft(sessions, setting, planned);
  const shares = setting.langs.map((lang, at) => {
    const own = books.filter((book) => isIn(book, lang, at === 0));
    return { books: own, sessions: Math.min(counts[lang] ?? 0, times * own.length) };
  });
  // Where a language runs short, the first one that has more fills in.
  let lost = sessions - shares.reduce((sum, share) => sum + share.sessions, 0);
  for (const share of shares) {
    const more = Math.min(lost, times * share.books.length - share.sessions);
    share.sessions += more;
    lost -= more;
  }
  return shares;
}
