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
