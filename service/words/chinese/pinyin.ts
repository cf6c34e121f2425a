import { once } from '../data-files';
import { chineseEntries } from './dictionary';

const MARKED: Record<string, string> = {
  a: 'āáǎà',
  e: 'ēéěè',
  i: 'īíǐì',
  o: 'ōóǒò',
  u: 'ūúǔù',
  ü: 'ǖǘǚǜ',
};

/** The mark stands on a or e, on the o of ou, else on the last vowel. */
function markedAt(syllable: string): number {
  const lower = syllable.toLowerCase();
  const strong = lower.search(/[ae]|o(?=u)/);
  return strong >= 0 ? strong : Math.max(...[...'iouü'].map((vowel) => lower.lastIndexOf(vowel)));
}

function syllable(text: string): string {
  const [, letters = text, tone = '5'] = /^(.*?)([1-5])$/.exec(text.replace(/u:/g, 'ü')) ?? [];
  const at = markedAt(letters);
  const mark = MARKED[letters[at]?.toLowerCase() ?? '']?.[Number(tone) - 1];
  return mark ? letters.slice(0, at) + mark + letters.slice(at + 1) : letters;
}

/** From `hu2 die2` to `hú dié`. An r by itself ends the syllable before it: `huār`. */
export const pinyinWithTones = (pinyin: string): string =>
  pinyin
    .replace(/(\d) r5/g, 'r$1')
    .split(' ')
    .map(syllable)
    .join(' ');

const syllables = once(() => {
  const said = chineseEntries().flatMap(({ pinyin }) => pinyin.toLowerCase().split(' '));
  const plain = new Set(said.map((one) => one.replace(/u:/g, 'v').replace(/\d$/, '')));
  // The dictionary also spells single letters, as in "K歌".
  return new Set([...plain].filter((one) => one.length > 1 || /[aeo]/.test(one)));
});

/** Whether letters can be Chinese typed by its sound, such as "hudie" or, on the way there, "hud". */
export function isPinyin(text: string): boolean {
  const letters = text.toLowerCase().replace(/[ ']/g, '');
  const ends = new Set([0]);
  for (const from of ends)
    for (let to = from + 1; to <= from + 6; to += 1)
      if (syllables().has(letters.slice(from, to))) ends.add(to);
  // The last one may be unfinished.
  return [...ends].some((from) =>
    [...syllables()].some((one) => one.startsWith(letters.slice(from))),
  );
}
