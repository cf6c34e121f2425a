import { once, readLiteral } from './data-files';

const SOUNDS: Record<string, string> = {
  AA: 'ɑː',
  AE: 'æ',
  AH: 'ʌ',
  AO: 'ɔː',
  AW: 'aʊ',
  AY: 'aɪ',
  B: 'b',
  CH: 'tʃ',
  D: 'd',
  DH: 'ð',
  EH: 'e',
  ER: 'ɜːr',
  EY: 'eɪ',
  F: 'f',
  G: 'ɡ',
  HH: 'h',
  IH: 'ɪ',
  IY: 'iː',
  JH: 'dʒ',
  K: 'k',
  L: 'l',
  M: 'm',
  N: 'n',
  NG: 'ŋ',
  OW: 'oʊ',
  OY: 'ɔɪ',
  P: 'p',
  R: 'r',
  S: 's',
  SH: 'ʃ',
  T: 't',
  TH: 'θ',
  UH: 'ʊ',
  UW: 'uː',
  V: 'v',
  W: 'w',
  Y: 'j',
  Z: 'z',
  ZH: 'ʒ',
};
/** Vowels that nobody stresses are weaker. */
const WEAK: Record<string, string> = { AH: 'ə', ER: 'ər', IY: 'i' };
/** The consonants that a syllable may begin with. The stress mark stands before all of them. */
const ONSETS = /(?:S (?:[PTK](?: [RLWY])?|[LMNW])|[PBTDKGF] [RLWY]|TH R|SH R|HH Y|\b[A-Z]{1,2})$/;

const pronounced = once(() => {
  const words = readLiteral<Record<string, string>>('cmu-pronouncing-dictionary/index.js');
  return new Map(Object.entries(words));
});

const toIpa = (sound: string): string => {
  const name = sound.replace(/\d/, '');
  return (sound.endsWith('0') && WEAK[name]) || SOUNDS[name] || '';
};

/** How an English word is pronounced, in phonetic signs without slashes around them. */
export function phoneticOf(word: string): string | null {
  const sounds = pronounced().get(word)?.split(' ');
  if (!sounds) return null;
  const vowels = sounds.filter((sound) => /\d/.test(sound)).length;
  const at = sounds.findIndex((sound) => sound.endsWith('1'));
  if (vowels < 2 || at < 0) return sounds.map(toIpa).join('');
  const before = sounds.slice(0, at);
  const lastVowel = before.findLastIndex((sound) => /\d/.test(sound));
  const between = before.slice(lastVowel + 1).join(' ');
  // The stressed syllable begins with as many of the consonants before its vowel as it may.
  const onset = lastVowel < 0 ? between : (ONSETS.exec(between)?.[0] ?? '');
  const start = at - (onset ? onset.split(' ').length : 0);
  return [...sounds.slice(0, start).map(toIpa), 'ˈ', ...sounds.slice(start).map(toIpa)].join('');
}
