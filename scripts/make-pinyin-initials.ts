import { writeFileSync } from 'node:fs';

/**
 * Writes src/lib/pinyin-initials.ts: the first letter of each Chinese character's pinyin, by which
 * Chinese and Latin titles share one order.
 * npx tsx scripts/make-pinyin-initials.ts
 */
const FIRST = 0x4e00;
const LAST = 0x9fff;

/** No syllable begins with I, U or V. */
const LETTERS = [...'ABCDEFGHJKLMNOPQRSTWXYZ'];

/** Characters with two readings, of which titles use this one: 长 as in 长颈鹿, not as in 长老. */
const IN_TITLES: Record<string, string> = { 长: 'C', 長: 'C' };

const { compare } = new Intl.Collator('zh-u-co-pinyin');

// The collation marks where each letter begins, for the index tabs of address books. The hundred
// characters without a reading sort behind the last mark and stay with Z.
const begins = (letter: string) => `\uFDD0${letter}`;
if (compare(begins('A'), '啊') >= 0 || compare(begins('B'), '啊') <= 0) {
  throw new Error('This Node was built without the pinyin order');
}

const initials = Array.from({ length: LAST - FIRST + 1 }, (_, at) => {
  const sign = String.fromCharCode(FIRST + at);
  return IN_TITLES[sign] ?? LETTERS.findLast((letter) => compare(sign, begins(letter)) >= 0);
});

writeFileSync(
  'src/lib/pinyin-initials.ts',
  `// Written by scripts/make-pinyin-initials.ts.
export const CJK_START = 0x${FIRST.toString(16)};
export const CJK_END = 0x${LAST.toString(16)};

/** The pinyin initial of every character from the first to the last, in their order. */
export const CJK_INITIALS =
  '${initials.join('')}';
`,
);
