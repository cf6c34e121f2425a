/*
 * Explains a Chinese word for a child, with its pinyin in tone marks and a few short English
 * senses. A word is tried as a whole first, then as a sound whose last character is repeated, then
 * as the sum of its parts, and the first result that isn't null counts. The sentence decides the
 * reading of single characters only; longer words take their most familiar entry.
 */
import { type WordSense } from '@/api/wire/words';

import {
  entriesOf,
  explanationsElsewhere,
  explanationsOf,
  isParticle,
  splitChinese,
} from './dictionary';
import { forChildren } from '../for-children';
import { pinyinWithTones } from './pinyin';
import { readingIn } from './reading-in-sentence';
import { isUsual } from './corrections';

type Explained = { phonetic: string; senses: WordSense[] };

function senseOf(text: string): WordSense {
  const literal = /^(lit|fig)\. /.exec(text)?.[1];
  const en = text
    .replace(/^((lit|fig)\.|equivalent to \S+:) /, '')
    .replace(/\s*\((idiom|old|literary|coll\.|bound form|(CL:|Taiwan pr)[^)]*)\)/g, '')
    .trim();
  // The idiom mark is sought in the full text, since it has already been cut from the English.
  const pos = literal ?? (/\(idiom\)/.test(text) ? 'idiom' : /^to /.test(en) ? 'verb' : null);
  return { pos, zh: null, en };
}

const MOST_SENSES = 3;

function explain(word: string, sentence: string): Explained | null {
  const entries = entriesOf(word);
  const reading = word.length === 1 ? readingIn(sentence, word, entries) : null;
  const { entry = entries[0], fits, word: whole } = reading ?? {};
  if (!entry) return null;
  // Other entries add their meanings only if they are said alike: 长 as zhǎng must not bring in
  // "long", which is cháng.
  const own = [entry, ...entries.filter((one) => one !== entry)]
    .filter(({ pinyin }) => pinyin === entry.pinyin)
    .flatMap(explanationsOf);
  const said = own.length > 0 ? own : explanationsElsewhere(entry, sentence);
  // 生 is "life", but whoever asks about it in 生气 wants to hear of anger.
  if (whole && own.length > 0 && !isParticle(entry) && !own.some((text) => fits?.(text)))
    said.unshift(`${whole.simplified}: ${explanationsOf(whole)[0]}`);
  // Fitting the sentence (2) outweighs being usual (1). Equal ranks keep the dictionary's order,
  // as the sort is stable.
  const rank = (text: string) => (fits?.(text) ? 2 : 0) + (isUsual(word, text) ? 1 : 0);
  const senses = forChildren([...new Set(said)], (text) => text)
    .sort((a, b) => rank(b) - rank(a))
    .flatMap((text) => (/(lit|fig)\. /.test(text) ? text.split(/;\s*(?=(?:lit|fig)\. )/) : text))
    .map(senseOf);
  return { phonetic: pinyinWithTones(entry.pinyin), senses: senses.slice(0, MOST_SENSES) };
}

/** The beginning of an explanation, such as "big/large". */
const inShort = ({ en }: WordSense): string =>
  en!
    .replace(/\s*\([^)]*\)/g, '')
    .trim()
    .split(/;\s*/)
    .slice(0, 2)
    .join('/')
    .replace(/,.*/, '') || en!;

/** "Little pig" is no word of the dictionary, but "little" and "pig" are. */
function explainParts(text: string): Explained | null {
  // The whole text serves as the sentence, so that 只 in 一只 is read as zhī, the classifier.
  const parts = splitChinese(text).map((part) => explain(part, text));
  if (!parts.every((part) => part !== null)) return null;
  // A part without senses makes this list shorter than the parts. Then only the pinyin is given,
  // not half a meaning.
  const meanings = parts.flatMap(({ senses }) => senses.slice(0, 1).map(inShort));
  // "Toot toot" is explained once.
  const en = meanings.length === parts.length ? [...new Set(meanings)].join(' + ') : null;
  return {
    phonetic: parts.map(({ phonetic }) => phonetic).join(' '),
    senses: en ? [{ pos: null, zh: null, en }] : [],
  };
}

/** Dogs say 汪汪汪 as well as 汪汪, and trains 轰隆隆 as well as 轰隆, which the dictionary has. */
function explainSound(text: string): Explained | null {
  if (text.length < 3 || text.at(-1) !== text.at(-2)) return null;
  const shorter = text.slice(0, -1);
  // 汪汪汪汪 is shortened twice until 汪汪 is found, and each step back repeats the last syllable.
  const found = explain(shorter, '') ?? explainSound(shorter);
  return found && { ...found, phonetic: `${found.phonetic} ${found.phonetic.split(' ').at(-1)}` };
}

export const lookupChinese = (word: string, sentence: string | null): Explained | null =>
  explain(word, sentence ?? '') ?? explainSound(word) ?? explainParts(word);
