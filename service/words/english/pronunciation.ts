import { readFileSync } from 'node:fs';
import { join } from 'node:path';

import { linesOf, once, readData } from '../data-files';
import { baseForms } from './word-forms';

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

/** How American words sound, and British ones that scripts/make-english-chinese.ts has found. */
const pronounced = once(() => {
  const american = readData('cmu-pronouncing-dictionary/index.js').toString('latin1');
  const british = readFileSync(join(__dirname, 'ecdict/sounds.txt'), 'latin1');
  // As one text, they need a fifth of the memory that a map of them takes.
  const lines = [...american.matchAll(/^ {2}"(.+)": "(.+)"/gm)].map(
    ([, word, sounds]) => `${word}\t${sounds}`,
  );
  return `${[...lines, ...british.trim().split('\n')].sort().join('\n')}\n`;
});

/** The stressed vowel where it tells a verb from another word, or whose form this is. */
const VOWELS: Record<string, [verb: string, other: string]> = {
  live: ['IH', 'AY'],
  life: ['', 'AY'],
  lead: ['IY', 'IY'],
  wind: ['AY', 'IH'],
  wound: ['UW', 'UW'],
  tear: ['EH', 'IH'],
  bow: ['AW', 'OW'],
  sow: ['OW', 'AW'],
  dive: ['OW', ''],
  perfect: ['EH', 'ER'],
  content: ['EH', 'EH'],
};

const vowelsOf = (sounds: string[]) => sounds.filter((sound) => /\d/.test(sound));
const stressOf = (sounds: string[]) => vowelsOf(sounds).findIndex((sound) => sound.endsWith('1'));
const softness = (sounds: string[]) => sounds.filter((sound) => /^(Z|V|DH)$/.test(sound)).length;

/** Verbs are stressed later than nouns (to record, a record), and end softly (to use). */
function fits(sounds: string[], kind?: string): number {
  if (kind === 'n') return -stressOf(sounds);
  return kind === 'v' ? 2 * stressOf(sounds) + softness(sounds) : 0;
}

/** The sounds of a word that the dictionary has. It is `lemma`, or a form of it. */
function knownSounds(word: string, lemma: string, kind?: string): string[] | null {
  const ways = ['', '(2)', '(3)', '(4)'].flatMap((way) => linesOf(pronounced(), `${word}${way}\t`));
  const [first, ...others] = ways.map((line) => line.split('\t')[1]!.split(' '));
  if (!first) return null;
  const vowel = VOWELS[lemma]?.[kind === 'v' ? 0 : 1];
  const said = vowel && [first, ...others].find((way) => way.includes(`${vowel}1`));
  if (said) return said;
  // Little words also have a way that nobody stresses, and some longer ones lose a syllable.
  const alike = others.filter(
    (way) => stressOf(way) >= 0 && vowelsOf(way).length === vowelsOf(first).length,
  );
  if (vowelsOf(first).length > 2) return first;
  return alike.reduce((best, way) => (fits(way, kind) > fits(best, kind) ? way : best), first);
}

/** How the ending of a form sounds after the last sound of its word. */
function endingSounds(form: string, last: string): string[] {
  if (form.endsWith('ing')) return ['IH0', 'NG'];
  if (form.endsWith('er')) return ['ER0'];
  if (form.endsWith('est')) return ['IH0', 'S', 'T'];
  const isHard = /^(P|T|K|F|TH|S|SH|CH)$/.test(last);
  if (form.endsWith('ed')) return /^[TD]$/.test(last) ? ['IH0', 'D'] : [isHard ? 'T' : 'D'];
  return /^(S|Z|SH|ZH|CH|JH)$/.test(last) ? ['IH0', 'Z'] : [isHard ? 'S' : 'Z'];
}

/** The dictionary lacks many forms ("waddled") and compounds ("treehouse"): their parts tell. */
function soundsOf(word: string, lemma: string, kind?: string): string[] | null {
  const known = knownSounds(word, lemma, kind);
  if (known) return known;
  for (const base of /(s'?|ed|ing|er|est)$/.test(word) ? baseForms(word) : []) {
    const sounds = knownSounds(base, lemma, kind);
    if (sounds) return [...sounds, ...endingSounds(word, sounds.at(-1)!)];
  }
  // From the front, a "beanstalk" is a bean's stalk, and not what beans talk.
  for (let at = 3; at <= word.length - 3; at += 1) {
    const [first, second] = [word.slice(0, at), word.slice(at)].map((part) =>
      knownSounds(part, part),
    );
    if (first && second) return [...first, ...second.map((sound) => sound.replace('1', '2'))];
  }
  return null;
}

const toIpa = (sound: string): string => {
  const name = sound.replace(/\d/, '');
  return (sound.endsWith('0') && WEAK[name]) || SOUNDS[name] || '';
};

function inIpa(sounds: string[]): string {
  const vowels = sounds.filter((sound) => /\d/.test(sound)).length;
  const at = sounds.findIndex((sound) => sound.endsWith('1'));
  if (vowels < 2 || at < 0) return sounds.map(toIpa).join('');
  const before = sounds.slice(0, at);
  const lastVowel = before.findLastIndex((sound) => /\d/.test(sound));
  const between = before.slice(lastVowel + 1).join(' ');
  // The stressed syllable begins with as many of the consonants before its vowel as it may.
  const onset = lastVowel < 0 ? between : (ONSETS.exec(between)?.[0] ?? '');
  const start = at - (onset ? onset.split(' ').length : 0);
  const ipa = [...sounds.slice(0, start).map(toIpa), 'ˈ', ...sounds.slice(start).map(toIpa)].join(
    '',
  );
  // The dictionary takes the r of "around" for a part of the first vowel.
  return start === at ? ipa.replace('rˈ', 'ˈr') : ipa;
}

/**
 * How an English word is pronounced, in phonetic signs without slashes around them. Its kind and the
 * word of which it is a form decide where there are several ways.
 */
export function phoneticOf(word: string, kind?: string, lemma = word): string | null {
  // Written alike, whether somebody reads now or has read.
  if (word === 'read') return 'riːd, red';
  const parts = word.split(/[ -]+/);
  const said = parts.map((part) => soundsOf(part, parts.length > 1 ? part : lemma, kind));
  return said.every((sounds) => sounds !== null) ? said.map(inIpa).join(' ') : null;
}
