import { type WordSense } from '@/api/wire/words';

import { isIdle } from '../../books/search/spoken-of';
import { type Meaning, meaningsInText, meaningsOf, RARE } from './dictionary';
import { forChildren } from '../for-children';
import { chineseFor, usualChinese } from './in-chinese';
import { phoneticOf } from './pronunciation';
import { baseForms, isPast } from './word-forms';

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

/** Among so many meanings, the sentence picks one. */
const MOST_TRIED = 4;

const BEFORE_NOUN =
  /^(a|an|the|my|your|his|her|its|our|their|this|that|these|some|one|two|three|in|on|of|with)$|'s$/;
/** Also before "like" in "it looks like a cat". */
const BEFORE_ADJECTIVE =
  /^(as|very|so|too|is|are|was|were|feels|felt|looks|looked|sounds|sounded|stay|stayed|keep|kept)$/;
const BEFORE_VERB =
  /^(to|i|you|we|they|he|she|it|who|can|could|will|would|should|must|didn't|don't|can't|let's)$/;
const AFTER_VERB = /^(a|an|the|my|your|his|her|our|their|me|him|it|us|them|up|away)$/;

/** The kinds of word that the words beside it make likely. */
function kindsIn(sentence: string, word: string): string[] {
  const words: string[] =
    sentence
      .toLowerCase()
      .replace(/’/g, "'")
      .match(/[a-z'-]+/g) ?? [];
  const at = words.indexOf(word);
  if (at < 0) return [];
  const [before = '', after = ''] = [words[at - 1], words[at + 1]];
  const kindOf = (one: string) => meaningsOf(one)[0]?.pos;
  // "Her hand", but "her left hand".
  if (BEFORE_NOUN.test(before)) return [kindOf(after) === 'n' ? 'adj' : 'n'];
  if (BEFORE_ADJECTIVE.test(before)) return word.endsWith('ing') ? ['v'] : ['adj', 'prep'];
  if (BEFORE_VERB.test(before) || AFTER_VERB.test(after)) return ['v'];
  if (after === 'of' || kindOf(before) === 'adj') return ['n'];
  // "The sun rose" and "the cat stretched", but "the flower bed".
  const isDone = isPast(word) || (word.endsWith('ed') && kindOf(word) !== 'n');
  return isDone && kindOf(before) === 'n' ? ['v'] : [];
}

/** Picks the meaning that has the most in common with the sentence, best of a likely kind. */
function pickBy(sentence: string, word: string, kinds: string[], of: Meaning[]): number {
  const around = wordsOf(sentence);
  around.delete(stem(word));
  const scores = of.map(
    ({ pos, text, examples, synonyms }) =>
      common(around, wordsOf([text, examples, ...synonyms].join(' '))) +
      (kinds.includes(pos) ? 1.5 : 0),
  );
  return scores.indexOf(Math.max(...scores));
}

/** The meanings that a sentence may have: of each kind the first, then the others. */
function likelyOf(word: string, kinds: string[]): Meaning[] {
  const fit = forChildren(meaningsInText(word), (one) => (one.isPictured ? '' : one.text));
  // Hardly anybody dogs a person, and who is "swinging" swings and doesn't swinge.
  const isOwn = ({ lemma }: Meaning) => lemma === word;
  const usual = fit.filter(
    (one) =>
      one.isPictured ||
      one.zh ||
      !fit.some((other) => isOwn(other) === isOwn(one) && other.met > one.met * RARE),
  );
  // "Cross" is mostly a verb, but a bear that is "very cross" is angry.
  const isMissing = kinds.length > 0 && usual.every(({ pos }) => !kinds.includes(pos));
  const asked = isMissing ? fit.find(({ pos }) => kinds.includes(pos)) : null;
  const all = asked ? [...usual, asked] : usual;
  const isFirst = (one: Meaning, at: number) => all.findIndex(({ pos }) => pos === one.pos) === at;
  return [...new Set([...all.filter(isFirst), ...all])].slice(0, MOST_TRIED);
}

/** How often the dictionary has counted what is worth knowing beside the first meaning. */
const OFTEN = 7;

/**
 * A child needs one meaning, and another only if it is as usual: there is rain, and it rains. But
 * hardly anybody socks a person.
 */
function shownOf(likely: Meaning[], picked: Meaning): Meaning[] {
  const isUsual = ({ pos, counted }: Meaning) =>
    pos !== picked.pos && counted >= Math.max(OFTEN, picked.counted / 2);
  const others = likely.filter((one) => one !== picked);
  const other = others.find(({ zh }) => zh) ?? others.find(isUsual);
  return likely.filter((one) => one === picked || one === other);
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
  const kinds = sentence ? kindsIn(sentence, word) : [];
  const likely = likelyOf(word, kinds);
  const picked = likely[sentence ? pickBy(sentence, word, kinds, likely) : 0];
  const phonetic = phoneticOf(word, picked?.pos, picked?.lemma);
  if (!picked) {
    const senses = inChinese(word);
    return senses.length > 0 || phonetic ? { phonetic, senses, pick: null } : null;
  }
  const shown = shownOf(likely, picked);
  const senses = shown.map(({ pos, lemma, zh = usualChinese(lemma, pos), inShort }) => ({
    pos,
    zh,
    en: inShort,
  }));
  return { phonetic, senses, pick: sentence ? shown.indexOf(picked) : null };
}
