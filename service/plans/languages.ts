import { type PlanLang, type PlanLangSetting, planSplitCounts } from '@/lib/plan-lang';

import { type HomeBook } from './home-books';

type InLanguage = Pick<HomeBook, 'lang'>;

/**
 * Bilingual books count as Chinese and as English. Wordless ones can be read in any language, but
 * in a mix they count only for the first one (`first`).
 */
export function isIn({ lang: of }: InLanguage, lang: PlanLang, first: boolean): boolean {
  if (of === 'bilingual') return lang === 'zh' || lang === 'en';
  return of === 'wordless' ? first : of === lang;
}

/** What is in one of the languages that the plan asks for. */
export const inLanguages = <T extends InLanguage>(books: T[], { mode, langs }: PlanLangSetting) =>
  mode === 'any' ? books : books.filter((book) => langs.some((lang) => isIn(book, lang, true)));

/**
 * How many of the free sessions each language gets. Books that are planned already count towards
 * their language's share of the week.
 */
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

/**
 * Which books may fill how many of the free sessions. In a mix, each language gets its share of the
 * whole week.
 */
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
  // If a language has too few books, the first one that has more takes over its sessions.
  let lost = sessions - shares.reduce((sum, share) => sum + share.sessions, 0);
  for (const share of shares) {
    const more = Math.min(lost, times * share.books.length - share.sessions);
    share.sessions += more;
    lost -= more;
  }
  return shares;
}
