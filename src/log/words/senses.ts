import { plainForm } from '@/lib/search-tokens';
import { type VocabWord, type WordSense as StoredSense } from '@/store/vocabulary';

type Lang = 'zh' | 'en';

/** One meaning of a word. From a dictionary or another phone, it may lack some of its parts. */
export type WordSense = { [Key in keyof StoredSense]?: StoredSense[Key] | null };

/** A word that was marked, looked up, or marked by others. */
interface Explained {
  senses?: WordSense[] | null;
  meaning_zh?: string | null;
}

/** A line of a photographed page. */
export interface PageLine {
  text: string;
  trans: string | null;
}

const HAN = /[\u3400-\u9fff]/;
const LONGEST_CHINESE = 16;
const ENGLISH = /^[A-Za-z][A-Za-z'’\- ]{0,40}$/;

/** The language of a word; null if the text can't be looked up. */
export function detectWordLang(text: string): Lang | null {
  const word = text.trim();
  if (HAN.test(word)) return word.length <= LONGEST_CHINESE ? 'zh' : null;
  return ENGLISH.test(word) ? 'en' : null;
}

/**
 * Phones end a dictated word with a full stop. It stays in the field, since keyboards repeat letters
 * when a text changes under them, and is left out wherever the word is used.
 */
export const withoutFullStop = (text: string): string => text.replace(/[.。]\s*$/, '');

/** The form in which a word is kept and compared. */
export function normalizeWord(text: string, lang: string | null = detectWordLang(text)): string {
  const word = text.trim().replace(/\s+/g, ' ');
  return lang === 'en' ? word.toLowerCase() : word;
}

/** Equal for the same word, however it was typed. */
export const wordKey = (text: string): string => plainForm(normalizeWord(text));

export const needsLookup = ({ senses }: Pick<VocabWord, 'senses'>): boolean => !senses?.length;

/** The meanings of a word. Older words have only one, in `meaning_zh`. */
export function sensesOf({ senses, meaning_zh: zh }: Explained): WordSense[] {
  if (senses?.length) return senses;
  return zh ? [{ pos: null, zh, en: null }] : [];
}

/** The meanings. The picked one, which fits the sentence, comes first. */
export function orderedSenses<T>(senses: T[], pick: number | null | undefined): T[] {
  const picked = pick && pick > 0 ? senses[pick] : undefined;
  return picked === undefined ? senses : [picked, ...senses.filter((_, at) => at !== pick)];
}

export const hasGloss = (sense: WordSense, uiLang: string): boolean =>
  !!(uiLang === 'en' ? sense.en : sense.zh);

/** The meanings in the user's language, or all of them if none is in it. */
export function displaySenses(senses: WordSense[], uiLang: string): WordSense[] {
  const own = senses.filter((sense) => hasGloss(sense, uiLang));
  return own.length > 0 ? own : senses;
}

export const senseGloss = ({ zh, en }: WordSense, uiLang: string): string | null =>
  (uiLang === 'en' ? en || zh : zh || en) || null;

const keyed = (text: string) =>
  Object.fromEntries(text.split(' ').map((entry) => entry.split(':') as [string, string]));

const OF_ENGLISH = keyed(
  'n:n. v:v. adj:adj. adv:adv. prep:prep. conj:conj. pron:pron. int:int. num:num. det:det. phr:phr. abbr:abbr.',
);
const OF_CHINESE: Record<Lang, Record<string, string>> = {
  zh: keyed('noun:名 verb:动 adj:形 adv:副 idiom:成语 char:字 lit:本义 fig:比喻 n:名 v:动'),
  en: keyed(
    'noun:noun verb:verb adj:adj. adv:adv. idiom:idiom char:character lit:lit. fig:fig. n:noun v:verb',
  ),
};

/** What kind of word it is, short enough to stand before its meaning. */
export function posLabel(
  pos: string | null | undefined,
  uiLang: string,
  wordLang: string | null,
): string | null {
  const labels = wordLang === 'zh' ? OF_CHINESE[uiLang === 'en' ? 'en' : 'zh'] : OF_ENGLISH;
  return pos && Object.hasOwn(labels, pos) ? labels[pos]! : null;
}

/** One meaning with its kind; null where there is nothing to tell. */
export function senseText(sense: WordSense, uiLang: string, wordLang: string | null) {
  const gloss = senseGloss(sense, uiLang);
  return gloss && [posLabel(sense.pos, uiLang, wordLang), gloss].filter(Boolean).join(' ');
}

/** The first meanings on one line. */
export function compactSenses(
  word: Explained,
  uiLang: string,
  wordLang: string | null,
  max = 2,
): string | null {
  const texts = displaySenses(sensesOf(word), uiLang)
    .slice(0, max)
    .flatMap((sense) => senseText(sense, uiLang, wordLang) ?? []);
  return texts.join(' · ') || null;
}

export function phoneticText(text: string | null | undefined, wordLang: string | null) {
  const phonetic = text?.trim();
  if (!phonetic) return null;
  if (wordLang === 'zh') return phonetic.replace(/^\/|\/$/g, '');
  return phonetic.startsWith('/') ? phonetic : `/${phonetic}/`;
}

/** The first line with the word in it, even as a part of a longer word. */
export function matchLine<T extends Pick<PageLine, 'text'>>(lines: T[], word: string): T | null {
  const wanted = plainForm(word.trim());
  return (wanted && lines.find(({ text }) => plainForm(text).includes(wanted))) || null;
}
