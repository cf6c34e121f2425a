import { isIdle } from '../../books/search/spoken-of';
import {
  type ChineseEntry,
  charactersOf,
  entriesOf,
  isParticle,
  type Place,
  wordAround,
} from './dictionary';
import { isToldBeside } from './corrections';

/** What an explanation is about. */
const wordsOf = (text: string) => (text.match(/[a-z]{3,}/g) ?? []).filter((word) => !isIdle(word));

/**
 * One way to read a character, which of its explanations fit the sentence, and the word that it is a
 * part of there.
 */
type Reading = {
  entry: ChineseEntry;
  fits?: (explanation: string) => boolean;
  word?: ChineseEntry;
};

const NUMBER = /[一二三四五六七八九十两几半每这那哪\d]$/;
const isMeasure = (explanation: string) => /classifier/.test(explanation);

/** No particle stands at the beginning of a clause. */
const BEGINNING = /(^|[^\p{L}\p{N}])$/u;
const NO_VERB = /[我你您他她它们谁也都就还又总别要想会能]$/;

const lastWordOf = (text: string) =>
  [2, 1].flatMap((length) => entriesOf(text.slice(-length)).slice(0, 1))[0];

/**
 * Whether 得 or 过 is a particle after this text. It belongs to a verb; after anything else, somebody
 * "must" or "crosses".
 */
const followsVerb = (text: string) =>
  !NO_VERB.test(text) && /^to /.test(lastWordOf(text)?.meanings[0] ?? '');

/** A longer word tells how its characters are said, and what they mean in it. */
function asPartOf({ entry: word, at }: Place, entries: ChineseEntry[]): Reading {
  const said = charactersOf(word)[at] ?? '';
  // The last character of a word often loses its tone.
  const entry = [said, said.replace(/5$/, '')]
    .map((start) => entries.find((one) => charactersOf(one)[0]!.startsWith(start)))
    .find(Boolean);
  const told = new Set(wordsOf(word.meanings.join(' ')));
  return {
    // Some are only said so in this word: 钥 is yào in 钥匙.
    entry: entry ?? { ...entries[0]!, pinyin: word.pinyin.split(' ')[at]! },
    fits: (text) => wordsOf(text).some((one) => told.has(one)),
    word,
  };
}

/** How a character is said in a sentence, and what it means there, as far as the sentence tells. */
export function readingIn(
  sentence: string,
  character: string,
  entries: ChineseEntry[],
): Reading | null {
  const place = sentence.indexOf(character);
  if (place < 0) return null;
  const fits = (text: string) => isToldBeside(character, sentence, text);
  const told = entries.find(({ meanings }) => meanings.some(fits));
  if (told) return { entry: told, fits };
  const before = sentence.slice(0, place);
  const around = wordAround(sentence, place);
  // In 这种花, "this kind of flower", 种 counts, although 种花 is a word. In 一起, the number is
  // part of the word.
  const measure =
    NUMBER.test(before) && !around?.at && entries.find(({ meanings }) => meanings.some(isMeasure));
  if (measure) return { entry: measure, fits: isMeasure };
  // In 吹得到处都是, "blown everywhere", 得 belongs to the verb, although 得到 is a word. So does 着.
  const isOfVerb = /[得着]/.test(character) && !around?.at && followsVerb(before);
  const part = around && !isOfVerb && asPartOf(around, entries);
  if (part) return part;
  const isParticleHere =
    !BEGINNING.test(before) && (!/[得过]/.test(character) || followsVerb(before));
  const entry = entries.find((one) => isParticleHere || !isParticle(one));
  return entry ? { entry } : null;
}
