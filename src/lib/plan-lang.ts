import { FOREIGN_LANGS } from '@/constants/text-languages';

import { parseJson } from './json';

/** The languages that a plan can ask for. */
export const PLAN_LANGS = ['zh', 'en', ...FOREIGN_LANGS] as const;
export type PlanLang = (typeof PLAN_LANGS)[number];

/** Shares of a mix are multiples of this percentage. */
export const PLAN_MIX_STEP = 10;

/** How many books a week come from followed lists, unless the child's goals say otherwise. */
export const LIST_PER_WEEK_DEFAULT = 2;

export const PLAN_SWAP_REASONS = [
  'not_interested',
  'too_hard',
  'too_easy',
  'read_recently',
  'missing',
] as const;
export type PlanSwapReason = (typeof PLAN_SWAP_REASONS)[number];

/**
 * The choice of a plan's languages as it is stored. The first language of a mix is the leading one.
 */
export type PlanLangMix = { only: PlanLang[] } | { mix: [PlanLang, number][] };

/** The choice of a plan's languages as screens work with it. */
export interface PlanLangSetting {
  mode: 'only' | 'mix' | 'any';
  langs: PlanLang[];
  shares: Partial<Record<PlanLang, number>>;
}

const isPlanLang = (value: unknown): value is PlanLang =>
  (PLAN_LANGS as readonly unknown[]).includes(value);

const isShare = (value: unknown): value is number =>
  Number.isInteger(value) && (value as number) >= 10 && (value as number) % PLAN_MIX_STEP === 0;

const isPair = (value: unknown): value is [PlanLang, number] =>
  Array.isArray(value) && value.length === 2 && isPlanLang(value[0]) && isShare(value[1]);

/** Reads a mix from a stored text or a received object; null if it isn't valid. */
export function cleanLangMix(value: unknown): PlanLangMix | null {
  const raw = typeof value === 'string' ? parseJson(value) : value;
  if (typeof raw !== 'object' || raw === null) return null;
  const { only, mix } = raw as { only?: unknown; mix?: unknown };

  if (Array.isArray(only)) {
    const langs = [...new Set(only.filter(isPlanLang))];
    return langs.length > 0 ? { only: langs } : null;
  }
  if (!Array.isArray(mix) || mix.length < 2 || !mix.every(isPair)) return null;
  const distinct = new Set(mix.map(([lang]) => lang)).size === mix.length;
  const sum = mix.reduce((total, [, share]) => total + share, 0);
  return distinct && sum === 100 ? { mix } : null;
}

/** The older setting: the percentage of English books, Chinese being the rest. */
export function planLangMode(enShare?: number | null): 'any' | 'zh' | 'en' | 'mix' {
  if (enShare === null || enShare === undefined || Number.isNaN(enShare)) return 'any';
  if (enShare <= 0) return 'zh';
  return enShare >= 100 ? 'en' : 'mix';
}

export function planLangOf(enShare: number | null, langMix: unknown): PlanLangSetting {
  const stored = cleanLangMix(langMix);
  if (stored && 'only' in stored) return { mode: 'only', langs: stored.only, shares: {} };
  if (stored) {
    return {
      mode: 'mix',
      langs: stored.mix.map(([lang]) => lang),
      shares: Object.fromEntries(stored.mix),
    };
  }
  const mode = planLangMode(enShare);
  if (mode === 'any') return { mode, langs: [], shares: {} };
  if (mode !== 'mix') return { mode: 'only', langs: [mode], shares: {} };
  const en = enShare ?? 0;
  return { mode, langs: ['zh', 'en'], shares: { zh: 100 - en, en } };
}

/**
 * The two stored settings. `en_share` is the older one, which knows only Chinese and English; it is
 * null if it can't express the choice.
 */
export function planLangToGoals({ mode, langs, shares }: PlanLangSetting): {
  lang_mix: PlanLangMix | null;
  en_share: number | null;
} {
  if (mode === 'any' || langs.length === 0) return { lang_mix: null, en_share: null };
  if (mode === 'mix') {
    const twoOfOld = langs.length === 2 && langs.includes('zh') && langs.includes('en');
    return {
      lang_mix: { mix: langs.map((lang) => [lang, shares[lang] ?? 0]) },
      en_share: twoOfOld ? (shares.en ?? 0) : null,
    };
  }
  const single = langs.length === 1 ? langs[0] : null;
  return {
    lang_mix: { only: langs },
    en_share: single === 'en' ? 100 : single === 'zh' ? 0 : null,
  };
}

/**
 * Divides a week's sessions by the languages' shares. What rounding down leaves over goes to the
 * largest remainders; between equal ones, the leading language comes last.
 */
export function planSplitCounts(
  total: number,
  { langs, shares }: PlanLangSetting,
): Partial<Record<PlanLang, number>> {
  const parts = langs.map((lang, at) => {
    const exact = (total * (shares[lang] ?? 0)) / 100;
    const base = Math.floor(exact + 1e-9);
    return { lang, at, base, rest: exact - base };
  });
  const left = total - parts.reduce((sum, part) => sum + part.base, 0);
  const lucky = new Set(
    [...parts]
      .sort((a, b) => b.rest - a.rest || Number(a.at === 0) - Number(b.at === 0) || a.at - b.at)
      .slice(0, Math.max(0, left)),
  );
  return Object.fromEntries(
    parts.map((part) => [part.lang, part.base + (lucky.has(part) ? 1 : 0)]),
  );
}
