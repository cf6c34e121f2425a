import { CJK_END, CJK_INITIALS, CJK_START } from './pinyin-initials';

/** The sections of the A–Z shelf. Titles that fit no letter stand under `#`, at the end. */
export const SECTION_LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#'];

const OPENING_SIGNS = /^[\s"'“”‘’《〈「『【（([\-—·.,，。:：!！?？]+/;
const ARTICLE = /^(?:the|an?)\s+/i;
const LETTER = /^\p{L}$/u;
const MARKS = /\p{M}/gu;
const ASCII_LETTER = /^[A-Za-z]$/;

function keyOf(sign: string): string {
  const code = sign.codePointAt(0)!;
  if (code >= CJK_START && code <= CJK_END) return CJK_INITIALS[code - CJK_START];
  if (code < 128) return /^[A-Za-z0-9]$/.test(sign) ? sign.toUpperCase() : '';
  if (!LETTER.test(sign)) return '';
  const base = sign.normalize('NFD').replace(MARKS, '');
  return ASCII_LETTER.test(base) ? base.toUpperCase() : '#';
}

const nameIn = (title: string) =>
  title.normalize('NFKC').replace(OPENING_SIGNS, '').replace(ARTICLE, '');

/** The key to sort a title by. Chinese characters are replaced by their pinyin initials. */
export function titleKey(title: string): string {
  let key = '';
  for (const sign of nameIn(title)) key += keyOf(sign);
  return key;
}

export interface TitlePlace {
  key: string;
  /** The key up to its first "#". */
  known: string;
  /** The title itself if the key has a "#". */
  name: string;
}

/**
 * Where a title stands among others. In its key, all Japanese, Korean or Russian letters are "#", so
 * from the first of them on, the title itself has to tell the order.
 */
export function titlePlace(title: string): TitlePlace {
  const key = titleKey(title);
  const at = key.indexOf('#');
  return at < 0
    ? { key, known: key, name: '' }
    : { key, known: key.slice(0, at + 1), name: nameIn(title) };
}

export const compareText = (a: string, b: string): number => Number(a > b) - Number(a < b);

/** Compares two titles by their places. */
export function titleOrder(): (a: TitlePlace, b: TitlePlace) => number {
  // On phones, `localeCompare` is much slower than a collator.
  const { compare } = new Intl.Collator();
  return (a, b) =>
    compareText(a.known, b.known) ||
    (a.name && compare(a.name, b.name)) ||
    compareText(a.key, b.key);
}

export function sectionOf(key: string): string {
  const first = key.charAt(0);
  return first >= 'A' && first <= 'Z' ? first : '#';
}

/** Where a book stands in the shuffled shelf: FNV-1a, begun from the seed. */
export function shuffleRank(id: string, seed: number): number {
  let hash = 0x811c9dc5 ^ seed;
  for (let at = 0; at < id.length; at += 1) {
    hash = Math.imul(hash ^ id.charCodeAt(at), 0x01000193);
  }
  return hash >>> 0;
}

/** The next seed of a linear congruential sequence, exact in 32-bit steps. */
export const nextSeed = (seed: number): number =>
  (Math.imul(seed, 1_103_515_245) + 12_345) & 0x7fffffff;
