import { type WordSense } from '@/api/wire/words';

import { isIdle } from '../books/search/spoken-of';
import { type Meaning, meaningsInText, meaningsOf, RARE } from './english-meanings';
import { forChildren } from './for-children';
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

/**
 * The Chinese word for each meaning, or null. There is one for each kind of word: it goes to the
 * meaning that the sentence has picked, or to the first one.
 */
const inChinese = (of: Meaning[], pick: number) =>
  of.map(({ zh, pos, lemma }, at) => {
    const isAlike = (one?: Meaning) => one?.pos === pos && one.lemma === lemma;
    const explained = isAlike(of[pick]) ? pick : of.findIndex(isAlike);
    return at === explained ? (zh ?? usualChinese(lemma, pos)) : null;
  });

const MOST_SENSES = 4;

const BEFORE_NOUN =
  /^(a|an|the|my|your|his|her|its|our|their|this|that|these|some|one|two|three|in|on|of|with)$|'s$/;
/** Also before "like" in "it looks like a cat". */
const BEFORE_ADJECTIVE =
  /^(as|very|so|too|is|are|was|were|feels|felt|looks|looked|sounds|sounded)$/;
const BEFORE_VERB =
  /^(to|i|you|we|they|he|she|it|who|can|could|will|would|should|must|didn't|don't|can't|let's)$/;
const AFTER_VERB = /^(a|an|the|my|your|his|her|our|their|me|him|it|us|them)$/;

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

/** The meanings to show: of each kind the first, then the others. */
function shownOf(word: string, kinds: string[]): Meaning[] {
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
  const isAsked = kinds.includes('adj') && usual.every(({ pos }) => pos !== 'adj');
  const asked = isAsked ? fit.find(({ pos }) => pos === 'adj') : null;
  const all = asked ? [...usual, asked] : usual;
  const isFirst = (one: Meaning, at: number) => all.findIndex(({ pos }) => pos === one.pos) === at;
  return [...new Set([...all.filter(isFirst), ...all])].slice(0, MOST_SENSES);
}

export function lookupEnglish(word: string, sentence: string | null) {
  const kinds = sentence ? kindsIn(sentence, word) : [];
  const shown = shownOf(word, kinds);
  const pick = sentence ? pickBy(sentence, word, kinds, shown) : null;
  const said = shown[pick ?? 0];
  const phonetic = phoneticOf(word, said?.pos, said?.lemma);
  if (!said) {
    const senses =
      baseForms(word)
        .map(chineseFor)
        .find((words) => words.length > 0) ?? [];
    if (senses.length === 0 && !phonetic) return null;
    return { phonetic, senses: senses.map((one) => ({ ...one, en: null })), pick: null };
  }
  const chinese = inChinese(shown, pick ?? 0);
  const senses = shown.map(({ pos, text }, at): WordSense => ({ pos, zh: chinese[at]!, en: text }));
  return { phonetic, senses, pick };
}
