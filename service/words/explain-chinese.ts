import { type WordSense } from '@/api/wire/words';

import { isIdle } from '../books/search/spoken-of';
import {
  type ChineseEntry,
  charactersOf,
  endsInR,
  entriesOf,
  explanationsOf,
  isParticle,
  splitChinese,
  type Place,
  wordAround,
} from './chinese';
import { forChildren } from './for-children';
import { pinyinWithTones } from './pinyin';
import { isUsual } from './usual-chinese';

type Explained = { phonetic: string; senses: WordSense[] };

function senseOf(text: string): WordSense {
  const literal = /^(lit|fig)\. /.exec(text)?.[1];
  const en = text
    .replace(/^(lit|fig)\. /, '')
    .replace(/\s*\((idiom|old|literary|coll\.|bound form|(CL:|Taiwan pr)[^)]*)\)/g, '')
    .trim();
  const pos = literal ?? (/\(idiom\)/.test(text) ? 'idiom' : /^to /.test(en) ? 'verb' : null);
  return { pos, zh: null, en };
}

/** What an explanation is about. */
const wordsOf = (text: string) => (text.match(/[a-z]{4,}/g) ?? []).filter((word) => !isIdle(word));

/** One way to read a character, and which of its explanations fit the sentence. */
type Reading = { entry: ChineseEntry; fits?: (explanation: string) => boolean };

const NUMBER = /[一二三四五六七八九十两几半每这那哪\d]$/;
const isMeasure = (explanation: string) => /classifier/.test(explanation);

/** No particle stands at the beginning of a clause. */
const BEGINNING = /(^|[^\p{L}\p{N}])$/u;
/** These particles follow verbs. After a person or an adverb, they are verbs themselves: 我得走了. */
const AFTER_VERB = /[得地过]/;
const NO_VERB = /[我你您他她它们谁也都就还又总]$/;

/** A longer word tells how its characters are said, and what they mean in it. */
function asPartOf({ entry: word, at }: Place, entries: ChineseEntry[]): Reading | null {
  const said = charactersOf(word)[at] ?? '';
  // The last character of a word often loses its tone.
  const entry = [said, said.replace(/5$/, '')]
    .map((start) => entries.find((one) => charactersOf(one)[0]!.startsWith(start)))
    .find(Boolean);
  const told = new Set(wordsOf(word.meanings.join(' ')));
  return entry ? { entry, fits: (text) => wordsOf(text).some((one) => told.has(one)) } : null;
}

/** What the sentence tells about one of its characters. */
function inSentence(character: string, sentence: string, entries: ChineseEntry[]): Reading | null {
  const place = sentence.indexOf(character);
  if (place < 0) return null;
  const before = sentence.slice(0, place);
  const around = wordAround(sentence, place);
  // In 这种花, "this kind of flower", 种 counts, although 种花 is a word. In 一起, the number is
  // part of the word.
  const measure =
    NUMBER.test(before) && !around?.at && entries.find(({ meanings }) => meanings.some(isMeasure));
  if (measure) return { entry: measure, fits: isMeasure };
  const part = around && asPartOf(around, entries);
  if (part) return part;
  const isParticleHere =
    !BEGINNING.test(before) && !(AFTER_VERB.test(character) && NO_VERB.test(before));
  const entry = entries.find((one) => isParticleHere || !isParticle(one));
  return entry ? { entry } : null;
}

const MOST_SENSES = 5;

function explain(word: string, sentence: string): Explained | null {
  const entries = entriesOf(word);
  const reading = word.length === 1 ? inSentence(word, sentence, entries) : null;
  const { entry = entries[0], fits } = reading ?? {};
  if (!entry) return null;
  const said = [entry, ...entries.filter((one) => one !== entry)]
    .filter(({ pinyin }) => pinyin === entry.pinyin)
    .flatMap(explanationsOf);
  const phonetic = pinyinWithTones(entry.pinyin);
  if (said.length === 0 && endsInR(entry))
    return { phonetic, senses: explain(word.slice(0, -1), '')?.senses ?? [] };
  const rank = (text: string) => (fits?.(text) ? 2 : 0) + (isUsual(word, text) ? 1 : 0);
  const senses = forChildren(said, (text) => text)
    .sort((a, b) => rank(b) - rank(a))
    .flatMap((text) => (/(lit|fig)\. /.test(text) ? text.split(/;\s*(?=(?:lit|fig)\. )/) : text))
    .map(senseOf);
  return { phonetic, senses: senses.slice(0, MOST_SENSES) };
}

/** The beginning of an explanation, such as "big/large". */
const inShort = ({ en }: WordSense): string =>
  en!
    .replace(/\s*\([^)]*\)/g, '')
    .split(/;\s*/)
    .slice(0, 2)
    .join('/')
    .replace(/,.*/, '') || en!;

/** "Little pig" is no word of the dictionary, but "little" and "pig" are. */
function explainParts(text: string): Explained | null {
  const parts = splitChinese(text).map((part) => explain(part, text));
  if (!parts.every((part) => part !== null)) return null;
  const meanings = parts.flatMap(({ senses }) => senses.slice(0, 1).map(inShort));
  const en = meanings.length === parts.length ? meanings.join(' + ') : null;
  return {
    phonetic: parts.map(({ phonetic }) => phonetic).join(' '),
    senses: en ? [{ pos: null, zh: null, en }] : [],
  };
}

export const lookupChinese = (word: string, sentence: string | null): Explained | null =>
  explain(word, sentence ?? '') ?? explainParts(word);
