/*
 * Sends a word to the Chinese or the English dictionary; a single Han character is enough for
 * Chinese. A word that isn't found still gets an answer, with no senses and with null as phonetic
 * and pick.
 */
import { type WordLookup } from '@/api/wire/words';

import { lookupEnglish } from './english/explain';
import { lookupChinese } from './chinese/explain';

const HAN = /[\u3400-\u9fff]/;

/** What the dictionaries know of a word, and which meaning fits its sentence. */
export function lookUpWord(typed: string, sentence: string | null): WordLookup {
  const word = typed.trim().replace(/\s+/g, ' ');
  const lang = HAN.test(word) ? 'zh' : 'en';
  const found =
    lang === 'zh'
      ? lookupChinese(word.replace(/ /g, ''), sentence)
      : lookupEnglish(word.toLowerCase().replace(/’/g, "'"), sentence);
  const { phonetic = null, senses = [] } = found ?? {};
  const pick = found && 'pick' in found ? found.pick : null;
  return { word, lang, phonetic, senses, pick, source: 'dict' };
}
