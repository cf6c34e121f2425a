import { addTo } from '@/lib/groups';

import { once, readLiteral } from '../data-files';
import { isSlang } from '../for-children';
import { isUsual } from './corrections';

/** One word of the Chinese-English dictionary. */
export type ChineseEntry = {
  simplified: string;
  traditional: string;
  pinyin: string;
  meanings: string[];
  /** Whether the dictionary knows a measure word for it. It names these for usual things only. */
  isCounted: boolean;
};

type Stored = [
  traditional: string,
  simplified: string,
  pinyin: string,
  meanings: string | string[],
  variantOf: number[],
  measureWords: number[],
];

/** What picture books say, and the dictionary lacks. */
const LACKING: Stored[] = [['化', '化', 'hua4', 'to melt', [], []]];

export const chineseEntries = once((): ChineseEntry[] =>
  [...readLiteral<{ all: Stored[] }>('cc-cedict/data/all.js').all, ...LACKING].map(
    ([traditional, simplified, pinyin, meanings, , measureWords]) => ({
      traditional,
      simplified,
      pinyin,
      meanings: [meanings].flat(),
      isCounted: measureWords.length > 0,
    }),
  ),
);

/**
 * The pinyin of names begins with a capital. Names come last, since a child's book seldom means a
 * family name.
 */
const isName = ({ pinyin }: ChineseEntry) => /^[A-Z]/.test(pinyin);

/** Explanations that only point to another entry, or say how things are counted. */
const REFERENCE =
  /^(CL:|(old |Japanese |unofficial |erhua )?variant of|see (also )?[^a-z]|abbr\. for|used in |replaces |(also|Taiwan|colloquial) pr\. )/;

/** What an entry says about its word itself. */
export const explanationsOf = ({ meanings }: ChineseEntry): string[] =>
  meanings.filter((text) => !REFERENCE.test(text));

/** A word with 儿 as its last sound, as people in the north say it: `huār`. */
const endsInR = ({ pinyin }: ChineseEntry) => pinyin.endsWith(' r5');

/** The moon is 弯弯, "curved", but the dictionary only knows a cartoonist of this name. */
const isNickname = (entry: ChineseEntry) => isName(entry) && /^(.)\1$/.test(entry.simplified);

/**
 * Whether the entry explains its word. A little mouse is slang for the sign @, but a book means the
 * mouse: words that are only slang, or only point to others, are explained by their parts.
 */
const isWord = (entry: ChineseEntry) =>
  entry.simplified.length === 1 ||
  endsInR(entry) ||
  (!isNickname(entry) && explanationsOf(entry).some((text) => !isSlang(text)));

const byWord = once(() => {
  const words = new Map<string, ChineseEntry[]>();
  for (const entry of chineseEntries().filter(isWord)) {
    for (const form of new Set([entry.simplified, entry.traditional])) addTo(words, form, entry);
  }
  return words;
});

/**
 * A character of a word as it is said there. Its traditional form tells apart what has become one
 * character: hair (髮) and to send (發).
 */
const asSaid = (character: string, syllable: string) => `${character} ${syllable.toLowerCase()}`;

/** All characters of a word as they are said there. */
export const charactersOf = ({ traditional, pinyin }: ChineseEntry): string[] =>
  pinyin.split(' ').map((syllable, at) => asSaid(traditional[at] ?? '', syllable));

/** How many words have a character that is said so. */
const wordsWith = once(() => {
  const counts = new Map<string, number>();
  for (const entry of chineseEntries())
    for (const character of charactersOf(entry))
      counts.set(character, (counts.get(character) ?? 0) + 1);
  return counts;
});

/** Little words that tell how others belong together. They are said without a tone. */
export const isParticle = (entry: ChineseEntry): boolean =>
  /^[a-z]+5$/.test(entry.pinyin) &&
  explanationsOf(entry).some(
    (text) => !/suffix|retroflex|sentence-final|equivalent to 的/.test(text),
  );

/** The higher, the sooner a child meets the word in this sense. Usual things have a measure word. */
const familiarity = (entry: ChineseEntry) =>
  Math.log2(1 + (wordsWith().get(charactersOf(entry).join()) ?? 0)) +
  (isName(entry) ? -1000 : 0) +
  (endsInR(entry) ? 50 : explanationsOf(entry).length > 0 ? 0 : -500) +
  (entry.isCounted ? 3 : 0) +
  // What people say every day has lost its last tone: "cheap" (pian2 yi5), not "convenient".
  (entry.pinyin.endsWith('5') ? 2 : 0) +
  (isParticle(entry) ? 200 : 0) +
  (explanationsOf(entry).some((text) => isUsual(entry.simplified, text)) ? 100 : 0);

/** What the dictionary has for a word, the most familiar first. */
export const entriesOf = (word: string): ChineseEntry[] =>
  [...(byWord().get(word) ?? [])].sort((a, b) => familiarity(b) - familiarity(a));

/**
 * Some entries only point to others: 蝴 means nothing without 蝴蝶, and 花儿 is 花. This is what the
 * dictionary says about these words, or about the one that the sentence has.
 */
export function explanationsElsewhere({ meanings }: ChineseEntry, sentence: string): string[] {
  const words = meanings.flatMap((text) => / (?:[^ |]+\|)?([^ |[]+)\[/.exec(text)?.[1] ?? []);
  const said = words.filter((word) => sentence.includes(word));
  return (said.length > 0 ? said : words)
    .flatMap((word) => entriesOf(word).slice(0, 1))
    .flatMap(explanationsOf);
}

const LONGEST = 6;

/** Splits a text into words, always taking the longest one that the dictionary knows. */
export function splitChinese(text: string): string[] {
  const words: string[] = [];
  for (let at = 0; at < text.length; at += words.at(-1)!.length) {
    let length = Math.min(LONGEST, text.length - at);
    while (length > 1 && !byWord().has(text.slice(at, at + length))) length -= 1;
    words.push(text.slice(at, at + length));
  }
  return words;
}

/** A word with one of its characters. */
export type Place = { entry: ChineseEntry; at: number };

/** Names, and words that are said in Taiwan only: 在地 would be found in 掉在地上. */
const isElsewhere = (entry: ChineseEntry) =>
  isName(entry) || entry.meanings.every((text) => text.startsWith('(Tw)'));

/** How many words of the dictionary contain this one: the more, the more usual it is. */
const usualness = (word: string) =>
  chineseEntries().filter(({ simplified }) => simplified.includes(word)).length;

/**
 * The longest word of the dictionary around a character of a text. In 头发白了, both 头发 and 发白 are
 * words: then the more usual one counts.
 */
export function wordAround(text: string, place: number): Place | null {
  for (let length = LONGEST; length > 1; length -= 1) {
    const found = Array.from({ length }, (_, at) => at).flatMap((at): Place[] => {
      const word = at > place ? '' : text.slice(place - at, place - at + length);
      const entry = word.length === length && entriesOf(word).find((one) => !isElsewhere(one));
      return entry ? [{ entry, at }] : [];
    });
    const [first, ...others] = found;
    if (!first) continue;
    const usual = ({ entry }: Place) => usualness(entry.simplified);
    return others.reduce((best, one) => (usual(one) > usual(best) ? one : best), first);
  }
  return null;
}
