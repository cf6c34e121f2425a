import { readFileSync } from 'node:fs';
import { join } from 'node:path';

import { linesOf, once } from '../data-files';
import { saidToChildren } from './corrections';

/** Written by scripts/make-english-chinese.ts. */
const chineseWords = once(() => readFileSync(join(__dirname, 'ecdict/words.txt'), 'utf8'));

/** The Chinese words for an English one. Some are for any kind of word: their `pos` is empty. */
export function chineseFor(word: string): { pos: string; zh: string }[] {
  const [line = ''] = linesOf(chineseWords(), `${word}\t`);
  const words = line.split('\t').slice(1);
  return words.map((one) => {
    const [pos] = /^[a-z]*/.exec(one)!;
    return { pos, zh: one.slice(pos.length) };
  });
}

/** The usual Chinese word for an English one of this kind. */
export function usualChinese(word: string, pos: string): string | null {
  const said = saidToChildren.get(`${word} ${pos}`);
  if (said) return said;
  const words = chineseFor(word);
  return (words.find((one) => one.pos === pos) ?? words.find((one) => !one.pos))?.zh ?? null;
}
