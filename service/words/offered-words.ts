import { entriesOf, explanationsOf } from './chinese/dictionary';
import { meaningsInText } from './english/dictionary';
import { isForAdults } from './for-children';
import { baseForms } from './english/word-forms';

const HAN = /\p{Script=Han}/u;

/** Words that the dictionaries explain as if they were harmless. */
const COARSE =
  /^(arse|ass(es)?$|bloody|bollock|drunk|gambl|gook|hell$|hooker|murder|negro|piss|popper|retard|shit|slag$|spastic)|^[操贱]$|[逼骚]|杀人|谋杀|去死|流氓|草泥马|智障|乳头/;

/**
 * What a family may well ask about, and nobody has to bring up with other people's children: weapons,
 * killing, gambling, drinking, smoking and politics. Only the beginning of an explanation counts:
 * cocoa is also "drunk", and a hawk "hunts and kills".
 */
const SENSITIVE = [
  'gun|guns|firearm|pistol|rifle|ammunition|bomb|explosive device|weapon that discharges',
  'kill|killing|killer(?! whale)|murder|murderer|slaughter|assassin|massacre|die; put to death|someone to die',
  'bet|bets|gambling|gambler|gamble|casino|playing for stakes',
  'wine|beer|vodka|rum|drunk|cigars?|cigarettes?|tobacco',
  '(Taiwan|Tibetan|Xinjiang) independence|separatist|communist|communism|fascist|terrorist|dissident',
];
const NOT_BROUGHT_UP = new RegExp(`^(\\S+ ){0,4}(${SENSITIVE.join('|')})\\b`, 'i');

/** Words of picture books that adults use rarely, and then also for something else. */
const HARMLESS = new Set(
  `bang bunny bump chalk chase clown crack crumb cuckoo doll excited fairy fix flip fry hook hug hump
  juicy mash mushroom naughty neat nut pants pop potty punch rake rip scarf scoop shrimp skunk soak
  squeeze stool tart tease throne thunder toilet toothbrush tornado trick tummy vinegar wig
  坏蛋 乌龟 奶 小鸟 屁股 春 流口水 菊花 跳水 鸭子 黄色 母鸡 鸡窝 小白兔 白兔 海龟 猩猩 大虾 好朋友 小姐姐 小哥哥
  膝盖 楼上 树洞 凉快 溜冰 开车 绿茶 米粉 炒饭 瓜 米 面 绿 亲 踢 背 闪 顶 卷`.split(/\s+/),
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
  return { explained: meanings.map(({ text }) => text), isUsual: !!first && first.met >= USUAL };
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
  if (!first || isForAdults(first) || NOT_BROUGHT_UP.test(first)) return false;
  return isUsual || !explained.some(isForAdults);
}
