/*
 * Computes the next book-language setting after each edit and words it for display. The edits are
 * pure: each takes a setting and returns one, and the caller stores the result. In a mix the order
 * of the languages matters, as the first one absorbs what the others gain or lose. Edits of shares
 * first round the old shares to steps.
 */
import { FOREIGN_LANGS, type TextLanguage } from '@/constants/text-languages';
import { clamp } from '@/lib/clamp';
import { PLAN_MIX_STEP, type PlanLang, planLangOf, type PlanLangSetting } from '@/lib/plan-lang';
import { type Goals } from '@/store/goals';
import { type UiStrings } from '@/strings';

const STEP = PLAN_MIX_STEP;
const ANY: PlanLangSetting = { mode: 'any', langs: [], shares: {} };

/**
 * An empty choice means any language, so unchecking the last one never leaves an empty "only".
 */
const only = (langs: PlanLang[]): PlanLangSetting =>
  langs.length > 0 ? { mode: 'only', langs, shares: {} } : ANY;

export const shareOf = ({ shares }: PlanLangSetting, lang: PlanLang): number => shares[lang] ?? 0;

/** A mix in which the first language gets the percentage that the others leave. */
function mixOf(langs: PlanLang[], share: (lang: PlanLang) => number): PlanLangSetting {
  // `share` is not asked about the first language. With English 30 and French 10, the first gets
  // 100 - 40 = 60. The others must add up to less than 100.
  const [first, ...others] = langs;
  const shares = Object.fromEntries(others.map((lang) => [lang, share(lang)]));
  const taken = others.reduce((sum, lang) => sum + share(lang), 0);
  return { mode: 'mix', langs, shares: { ...shares, ...(first && { [first]: 100 - taken }) } };
}

/** Rounds the shares to steps. An older setting may hold any percentage. */
const inSteps = (setting: PlanLangSetting): PlanLangSetting =>
  mixOf(setting.langs, (lang) =>
    clamp(Math.round(shareOf(setting, lang) / STEP) * STEP, STEP, 100 - STEP),
  );

export function withMode(
  { langs: present }: PlanLangSetting,
  mode: PlanLangSetting['mode'],
): PlanLangSetting {
  if (mode === 'any') return ANY;
  if (mode === 'only') return only(present.length > 0 ? present : ['zh']);
  const [single] = present;
  // The cut leaves at least one step for each language.
  const langs: PlanLang[] =
    present.length > 1
      ? present.slice(0, 100 / STEP)
      : single && single !== 'zh'
        ? ['zh', single]
        : ['zh', 'en'];
  // Three languages: 33.3 rounds down to 30 each, and the first ends up with 40.
  const each = Math.floor(100 / langs.length / STEP) * STEP;
  return mixOf(langs, () => each);
}

export const withChecked = ({ langs }: PlanLangSetting, lang: PlanLang): PlanLangSetting =>
  only(langs.includes(lang) ? langs.filter((other) => other !== lang) : [...langs, lang]);

/** Whether another language can get a step of the first one's share. */
export function canGive(setting: PlanLangSetting): boolean {
  const { langs } = setting;
  // Two steps are needed because the first language must keep one after giving.
  return langs[0] !== undefined && shareOf(inSteps(setting), langs[0]) >= 2 * STEP;
}

export function withShare(
  setting: PlanLangSetting,
  lang: PlanLang,
  direction: 1 | -1,
): PlanLangSetting {
  if (direction === 1 && !canGive(setting)) return setting;
  const from = inSteps(setting);
  const share = shareOf(from, lang) + direction * STEP;
  // Below one step the language leaves the mix, and its share falls to the first one left. A
  // single remaining language becomes an "only" setting.
  if (share >= STEP)
    return mixOf(from.langs, (other) => (other === lang ? share : shareOf(from, other)));
  const rest = from.langs.filter((other) => other !== lang);
  return rest.length < 2 ? only(rest) : mixOf(rest, (other) => shareOf(from, other));
}

export function withAdded(setting: PlanLangSetting, lang: PlanLang): PlanLangSetting {
  if (!canGive(setting)) return setting;
  const from = inSteps(setting);
  // `lang` must not be in the mix yet, or it would be listed twice.
  return mixOf([...from.langs, lang], (other) => (other === lang ? STEP : shareOf(from, other)));
}

export type ShelfCounts = ReadonlyMap<TextLanguage, number>;

/** Chinese and English, and what else is on the shelf or already chosen. */
export function offeredLangs({ langs }: PlanLangSetting, counts: ShelfCounts): PlanLang[] {
  const count = (lang: PlanLang) => counts.get(lang) ?? 0;
  // `filter` makes a new array, so the sort below leaves the constant alone. It puts "other" last,
  // whatever its count, and the rest by falling count.
  const foreign = FOREIGN_LANGS.filter((lang) => count(lang) > 0 || langs.includes(lang));
  return [
    'zh',
    'en',
    ...foreign.sort((a, b) => Number(a === 'other') - Number(b === 'other') || count(b) - count(a)),
  ];
}

/** The setting on one line. */
export function planLangSummary(
  { en_share, lang_mix }: Pick<Goals, 'en_share' | 'lang_mix'>,
  { planPage: t, langBadge }: UiStrings,
): string {
  const setting = planLangOf(en_share, lang_mix);
  const { mode, langs } = setting;
  if (mode === 'any') return t.langModes.any;
  return mode === 'only'
    ? t.langSummaryOnly(langs.map((lang) => langBadge[lang]).join(t.langSummaryJoin))
    : langs.map((lang) => t.langSharePart(langBadge[lang], shareOf(setting, lang))).join(' · ');
}
