import { type WordSense } from '@/api/wire/words';

import { isIdle } from '../../books/search/spoken-of';
import { type Meaning, meaningsInText, RARE } from './dictionary';
import { forChildren } from '../for-children';
import { chineseFor, usualChinese } from './in-chinese';
import { kindIn } from './kind-in-sentence';
import { phoneticOf } from './pronunciation';
import { baseForms } from './word-forms';

const stem = (word: string) => word.replace(/s$/, '').replace(/(?<=..)(e|ed|ing|y)$/, '');
/** What a text is about. Nearly all sentences and explanations have words such as "for" in common. */
const wordsOf = (text: string) => {
  const words = text.toLowerCase().match(/[a-z]{3,}/g) ?? [];
  return new Set(words.filter((word) => !isIdle(word)).map(stem));
};

function common(a: Set<string>, b: Set<string>): number {
  let count = 0;
  for (const word of a) if (b.has(word)) count += 1;
  return count;
}

/** A meaning is worth knowing beside the first one if the dictionary has counted it so often. */
const OFTEN = 7;

/** The meanings that a child may read, without those that are rare for a word of their kind. */
function usualOf(word: string): Meaning[] {
  const fit = forChildren(meaningsInText(word), ({ zh, text }) => (zh ? '' : text));
  // Who is "swinging" swings and doesn't swinge.
  const isAlike = (one: Meaning, other: Meaning) =>
    one.pos === other.pos && (one.lemma === word) === (other.lemma === word);
  return fit.filter(
    (one) => !fit.some((other) => isAlike(one, other) && other.met > one.met * RARE),
  );
}

/** Among so many meanings of one kind, the sentence picks one. */
const MOST_TRIED = 4;

/** The meaning of the likely kind that has the most in common with the sentence. */
function pickBy(sentence: string, word: string, usual: Meaning[]): Meaning | undefined {
  const kind = kindIn(sentence, word);
  const likely = usual.filter(({ pos }) => pos === kind);
  const tried = (likely.length > 0 ? likely : usual).slice(0, MOST_TRIED);
  const around = wordsOf(sentence);
  around.delete(stem(word));
  const scores = tried.map(({ text, examples, synonyms }) =>
    common(around, wordsOf([text, examples, ...synonyms].join(' '))),
  );
  return tried[scores.indexOf(Math.max(...scores))];
}

/**
 * A child needs one meaning, and another only if it is as usual: there is rain, and it rains. But
 * hardly anybody socks a person.
 */
function shownOf(usual: Meaning[], picked: Meaning): Meaning[] {
  const isUsual = ({ pos, counted }: Meaning) =>
    pos !== picked.pos && counted >= Math.max(OFTEN, picked.counted / 2);
  const others = usual.filter((one) => one !== picked);
  const other = others.find(({ zh }) => zh) ?? others.find(isUsual);
  return usual.filter((one) => one === picked || one === other);
}

/** What only the English–Chinese dictionary has; of words that no dictionary has as one, the parts. */
function inChinese(word: string): WordSense[] {
  const known = baseForms(word)
    .map(chineseFor)
    .find((words) => words.length > 0);
  if (known) return known.map((one) => ({ ...one, en: null }));
  const parts = word.split(/[ -]+/);
  const zh = parts.map((part) => parts.length > 1 && lookupEnglish(part, null)?.senses[0]?.zh);
  return zh.every(Boolean) ? [{ pos: null, zh: zh.join(''), en: null }] : [];
}

type Explained = { phonetic: string | null; senses: WordSense[]; pick: number | null };

export function lookupEnglish(word: string, sentence: string | null): Explained | null {
  const usual = usualOf(word);
  const picked = sentence ? pickBy(sentence, word, usual) : usual[0];
  const phonetic = phoneticOf(word, picked?.pos, picked?.lemma);
  if (!picked) {
    const senses = inChinese(word);
    return senses.length > 0 || phonetic ? { phonetic, senses, pick: null } : null;
  }
  const shown = shownOf(usual, picked);
  const senses = shown.map(({ pos, lemma, zh = usualChinese(lemma, pos), inShort }) => ({
    pos,
    zh,
    en: inShort,
  }));
  return { phonetic, senses, pick: sentence ? shown.indexOf(picked) : null };
}
