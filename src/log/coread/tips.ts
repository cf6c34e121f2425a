import { type ReadingMode } from '@/store/reading-logs';

import {
  COREAD_TIPS,
  type CoreadTip,
  QAR_PROMPTS,
  SOLO_PROMPTS,
  type TipPart,
  WORDLESS_TIPS,
} from './tip-texts';

export { COREAD_TIPS, QAR_PROMPTS, SOLO_PROMPTS, WORDLESS_TIPS };

export const SOLO_DECK = [...SOLO_PROMPTS, ...QAR_PROMPTS];
/** From this age on, a child gets the cards for reading alone, even if somebody reads with it. */
export const SOLO_FROM_MONTHS = 72;

export type TipDeck =
  | { kind: 'none' }
  | { kind: 'wordless' | 'solo'; items: CoreadTip[] }
  | { kind: 'blank'; level: number; items: CoreadTip[] };

/** The ages in months at which a level ends and the next one begins. */
const LEVELS_UNTIL = [24, 36, 48];
const LEVEL_WITHOUT_AGE = 3;

export function levelForAgeMonths(months: number | null): number {
  if (months === null || !Number.isFinite(months)) return LEVEL_WITHOUT_AGE;
  return 1 + LEVELS_UNTIL.filter((until) => months >= until).length;
}

export const tipsForLevel = (level: number): CoreadTip[] =>
  COREAD_TIPS.filter((tip) => tip.level === level);

export function pickTip(level: number, n: number): CoreadTip | undefined {
  const tips = tipsForLevel(level);
  return tips.at(n % tips.length);
}

/** What to talk about with this child over this book. */
export function tipDeckFor(
  ageMonths: number | null,
  wordless: boolean,
  hasChild: boolean,
  mode: ReadingMode | null = null,
): TipDeck {
  if (!hasChild) return { kind: 'none' };
  if (wordless) return { kind: 'wordless', items: WORDLESS_TIPS };
  if (mode === 'solo' || (ageMonths !== null && ageMonths >= SOLO_FROM_MONTHS))
    return { kind: 'solo', items: SOLO_DECK };
  const level = levelForAgeMonths(ageMonths);
  return { kind: 'blank', level, items: tipsForLevel(level) };
}

type Lang = 'zh' | 'en';

const textIn = ({ zh, en }: TipPart, lang: Lang) => (lang === 'en' ? (en ?? zh) : zh);

/** Joins the parts: instructions in `uiLang`, and the words to say to the child in `quoteLang`. */
export function assembleTip(parts: TipPart[], uiLang: Lang, quoteLang: Lang): string {
  const pieces = parts.map((part) => {
    if (!part.quote) return textIn(part, uiLang);
    const said = textIn(part, quoteLang);
    return uiLang === 'en' ? `"${said}"` : `「${said}」`;
  });
  if (uiLang !== 'en') return pieces.join('');
  return pieces.reduce((text, piece) => {
    const joins = /\s$/.test(text) || /^[\s,.;:!?)—–-]/.test(piece);
    return joins ? text + piece : `${text} ${piece}`;
  });
}

export const tipText = ({ parts }: CoreadTip, lang: Lang): string => assembleTip(parts, lang, lang);
