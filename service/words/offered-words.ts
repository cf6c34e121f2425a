import { entriesOf, explanationsOf } from './chinese/dictionary';
import { meaningsInText } from './english/dictionary';
import { isForAdults } from './for-children';
import { baseForms } from './english/word-forms';

const HAN = /\p{Script=Han}/u;

/** Coarse words that the dictionaries explain as if they were harmless. */
const COARSE =
  /^(arse|bloody|bollock|gook|hell$|murder|negro|piss|retard|shit|slag$|spastic)|^[操贱]$|[逼骚]|杀人|谋杀|去死|流氓|草泥马|智障|乳头/;

/** Words of picture books that adults use rarely, and then also for something else. */
const HARMLESS = new Set(
  `bang bunny crack excited fairy hug hump mushroom nut pants potty squeeze tart thunder
  坏蛋 乌龟 奶 小鸟 屁股 春 流口水 菊花 跳水 鸭子 黄色`.split(/\s+/),
);

/** How often the English dictionary has met a word that everybody uses. */
const USUAL = 12;

/** What the dictionaries themselves have about a word, and whether it is one of everyday life. */
function entryOf(word: string): { explained: string[]; isUsual: boolean } {
  if (HAN.test(word)) {
    const entries = entriesOf(word);
    const isUsual = entries[0]?.isCounted ?? false;
    return { explained: entries.flatMap(explanationsOf), isUsual };
  }
  const meanings = meaningsInText(word);
  const [first] = meanings;
  const isUsual = !!first && (first.isPictured || first.met >= USUAL);
  return { explained: meanings.map(({ text }) => text), isUsual };
}

/**
 * Whether a word may be offered to families that haven't marked it. Names and private jokes may not:
 * no dictionary has them. Nor may words that have a meaning for adults, unless everybody uses them:
 * an egg and a butterfly have one, too.
 */
export function isForEveryone(word: string): boolean {
  if (COARSE.test(word)) return false;
  if (baseForms(word).some((form) => HARMLESS.has(form))) return true;
  const { explained, isUsual } = entryOf(word);
  const [first] = explained;
  return !!first && !isForAdults(first) && (isUsual || !explained.some(isForAdults));
}
