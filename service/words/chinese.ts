import { type WordSense } from '@/api/wire/words';
import { addTo } from '@/lib/groups';

import { once, readLiteral } from './data-files';
import { forChildren } from './for-children';
import { pinyinWithTones } from './pinyin';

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

export const chineseEntries = once((): ChineseEntry[] =>
  readLiteral<{ all: Stored[] }>('cc-cedict/data/all.js').all.map(
    ([traditional, simplified, pinyin, meanings, , measureWords]) => ({
      traditional,
      simplified,
      pinyin,
      meanings: [meanings].flat(),
      isCounted: measureWords.length > 0,
    }),
  ),
);

const byWord = once(() => {
  const words = new Map<string, ChineseEntry[]>();
  for (const entry of chineseEntries()) {
    for (const form of new Set([entry.simplified, entry.traditional])) addTo(words, form, entry);
  }
  return words;
});

/** Explanations that only point to another entry, or say how things are counted. */
const REFERENCE =
  /^(CL:|(old |Japanese )?variant of|see (also )?[^a-z]|abbr\. for|used in |(also|Taiwan) pr\. )/;

function senseOf(text: string): WordSense {
  const literal = /^(lit|fig)\. /.exec(text)?.[1];
  const en = text
    .replace(/^(lit|fig)\. /, '')
    .replace(/\s*\((idiom|old|literary|coll\.|bound form|(CL:|Taiwan pr)[^)]*)\)/g, '')
    .trim();
  const pos = literal ?? (/\(idiom\)/.test(text) ? 'idiom' : /^to /.test(en) ? 'verb' : null);
  return { pos, zh: null, en };
}

/**
 * The pinyin of names begins with a capital. Names come last, since a child's book seldom means a
 * family name.
 */
export const isName = ({ pinyin }: ChineseEntry) => /^[A-Z]/.test(pinyin);

/** What picture books mean by words that can be said in several ways. */
const USUAL = new Set([
  '长 chang2',
  '胖 pang4',
  '重 zhong4',
  '空 kong1',
  '切 qie1',
  '肚 du4',
  '号 hao4',
  '妻子 qi1 zi5',
  '老公 lao3 gong1',
  '便便 bian4 bian5',
]);

/** The higher, the sooner a child meets the word in this sense. Usual things have a measure word. */
const familiarity = (entry: ChineseEntry) =>
  entry.meanings.filter((text) => !REFERENCE.test(text)).length +
  (isName(entry) ? -1000 : 0) +
  (entry.isCounted ? 100 : 0) +
  (USUAL.has(`${entry.simplified} ${entry.pinyin}`) ? 1000 : 0);

const MOST_SENSES = 5;

export function lookupChinese(word: string) {
  const entries = [...(byWord().get(word) ?? [])].sort((a, b) => familiarity(b) - familiarity(a));
  const [first] = entries;
  if (!first) return null;
  const said = entries
    .filter((entry) => isName(entry) === isName(first))
    .flatMap(({ meanings }) => meanings)
    .filter((text) => !REFERENCE.test(text));
  const senses = forChildren(said, (text) => text)
    .flatMap((text) => (/(lit|fig)\. /.test(text) ? text.split(/;\s*(?=(?:lit|fig)\. )/) : text))
    .map(senseOf);
  return { phonetic: pinyinWithTones(first.pinyin), senses: senses.slice(0, MOST_SENSES) };
}

/**
 * Splits a text into words, always taking the longest one that the dictionary knows. Single
 * characters are left out.
 */
export function chineseWordsIn(text: string): string[] {
  const words: string[] = [];
  for (let at = 0; at < text.length;) {
    let length = Math.min(6, text.length - at);
    while (length > 1 && !byWord().has(text.slice(at, at + length))) length -= 1;
    if (length > 1) words.push(text.slice(at, at + length));
    at += length;
  }
  return words;
}
