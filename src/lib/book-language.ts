import { ISBN_BEGINNINGS, type TextLanguage } from '@/constants/text-languages';

import { isUnidentified } from './book-title';
import { effectiveLanguage, type TextBook } from './text-form';

const languageByIsbn = new Map(
  Object.entries(ISBN_BEGINNINGS).flatMap(([language, beginnings]) =>
    beginnings.split(' ').map((beginning) => [beginning, language as TextLanguage]),
  ),
);
const languageOfCountry = (isbn: string): TextLanguage | undefined =>
  languageByIsbn.get(isbn.slice(0, 4)) ??
  languageByIsbn.get(isbn.slice(0, 5)) ??
  languageByIsbn.get(isbn.slice(0, 6));

const CHINESE_SIGN = /[\u3400-\u9fff]/;
/** Without the dot between names, which Chinese titles have, too. */
const JAPANESE_SIGN = /[\u3041-\u3096\u30a1-\u30fa]/;
const KOREAN_SIGN = /[\uac00-\ud7a3]/;
const RUSSIAN_LETTER = /[\u0400-\u04ff]/;
/** Few English titles have such letters. */
const ACCENT = /[ß-öø-ÿœ]/i;
/** Words that no title in another language has. They tell English books that were printed abroad. */
const ENGLISH_WORD = /\b(the|your|with|what|where)\b/i;
/** Finds a consonant without the vowel that would always follow it in pinyin. */
const NO_PINYIN = /[bdfjklmpqtvwxy](?![aeiou])|[csz](?!h?[aeiou])/i;
const SYLLABLE = /\b[^\saeiou]{0,2}[aeiou]{1,3}(?:ng?)?\b/gi;
/**
 * Whether a title seems to be Chinese in Latin letters. Libraries abroad write these syllable by
 * syllable: "Wo ba ba".
 */
const isPinyin = (title: string) =>
  !NO_PINYIN.test(title) && (title.match(SYLLABLE) ?? []).length > 1;

interface Titled {
  title: string;
  isbn: string | null;
}

/** Guesses a book's language from its title and from the country where it was published. */
export function languageOfTitle(book: Titled): TextLanguage | null {
  const { title, isbn } = book;
  if (isUnidentified(book)) return null;
  const country = isbn ? languageOfCountry(isbn) : undefined;
  const isJapanese = JAPANESE_SIGN.test(title);
  if (isJapanese || CHINESE_SIGN.test(title)) {
    // Japanese titles may have Chinese signs alone, and Chinese ones a Japanese sign as a decoration.
    return country === 'ja' || country === 'zh' ? country : isJapanese ? 'ja' : 'zh';
  }
  if (KOREAN_SIGN.test(title)) return 'ko';
  if (RUSSIAN_LETTER.test(title)) return country === 'other' ? 'other' : 'ru';
  if (!/[a-z]/i.test(title)) return country ?? null;
  if (country === 'en' || ENGLISH_WORD.test(title)) return 'en';
  // Chinese publishers also print English books.
  if (country === 'zh') return isPinyin(title.normalize('NFD')) ? 'zh' : 'en';
  if (isbn) return country ?? null;
  return ACCENT.test(title) ? null : 'en';
}

/**
 * The language of a book's text, for all that counts or chooses books. Of most books, nobody has said
 * it, so that only the title and the ISBN tell.
 */
export const bookLanguage = (book: TextBook & Titled): TextLanguage | null =>
  effectiveLanguage(book) ?? languageOfTitle(book);
