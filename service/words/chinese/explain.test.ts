import { lookUpWord } from '../look-up-word';
import { isForEveryone } from '../offered-words';

test.each([
  // Its word in the sentence tells how a character is said.
  ['长', '小猪长大了。', 'zhǎng', 'to grow'],
  ['长', '大象的鼻子很长。', 'cháng', 'long'],
  ['没', '没有人知道。', 'méi', 'not'],
  ['发', '她的头发很长。', 'fà', 'hair'],
  ['着', '宝宝睡着了。', 'zháo', 'to fall asleep'],
  ['地', '苹果掉在地上。', 'dì', 'ground'],
  // So do its neighbours.
  ['地', '兔子慢慢地走。', 'de', '-ly'],
  ['只', '树下有一只松鼠。', 'zhī', 'classifier'],
  ['只', '我只有一个愿望。', 'zhǐ', 'only'],
  ['种', '这种花很香。', 'zhǒng', 'classifier'],
  ['得', '他跑得很快。', 'de', 'particle'],
  ['得', '我得走了。', 'děi', 'to have to'],
  ['得', '弟弟得去刷牙了。', 'děi', 'to have to'],
  ['得', '风把树叶吹得到处都是。', 'de', 'particle'],
  ['得', '小猫得到了一条鱼。', 'dé', 'to obtain'],
  ['得', '小熊得睡觉了。', 'děi', 'to have to'],
  ['着', '大家帮着数星星。', 'zhe', 'particle'],
  ['的', '他说了“好”的那天。', 'de', 'possessive'],
  ['了', '小熊来到了河边。', 'le', 'completed'],
  ['落', '乌龟落在最后面。', 'luò', 'to lag'],
  ['泡', '爷爷在泡茶。', 'pào', 'to soak'],
  ['行', '“不行！”大象说。', 'xíng', 'all right'],
  ['过', '小熊过桥。', 'guò', 'to cross'],
  ['过', '我吃过草莓。', 'guo', 'experienced'],
  ['长', '小树一天天长高。', 'zhǎng', 'to grow'],
  ['哦', '哦，原来是你！', 'ò', 'oh'],
  // Of two words that overlap, the more usual one counts.
  ['发', '奶奶的头发白了。', 'fà', 'hair'],
  ['钥', '钥匙不见了。', 'yào', 'key'],
  ['倒', '小树倒在地上。', 'dǎo', 'to fall'],
  ['了', '小兔得了第一名。', 'le', 'completed'],
  // Where a character means something else than its word, the word comes first.
  ['生', '妈妈生气了。', 'shēng', '生气: to get angry'],
  ['苹', '苹果红了。', 'píng', '苹果: apple'],
  // What means nothing itself is explained by the word that has it.
  ['蝴', '一只蝴蝶飞来了。', 'hú', 'butterfly'],
  ['似', '他像风似的跑了。', 'shì', 'seems as if'],
  // Otherwise, it is what picture books usually mean.
  ['长', null, 'cháng', 'long'],
  ['数', '小熊在数星星。', 'shǔ', 'to count'],
  ['教', '妈妈教我画画。', 'jiāo', 'to teach'],
  ['干', '小手擦干了。', 'gān', 'dry'],
  ['化', '雪人化了。', 'huà', 'to melt'],
  ['便', '他便跟着走了。', 'biàn', 'then'],
  ['隐', null, 'yǐn', 'secret'],
  ['兔子', null, 'tù zi', 'rabbit'],
  ['花儿', null, 'huār', 'flower'],
  ['便宜', null, 'pián yi', 'cheap'],
  ['汪汪汪', null, 'wāng wāng wāng', 'woof'],
  ['轰隆隆', null, 'hōng lōng lōng', 'rumbling'],
  ['弯弯', null, 'wān wān', 'to bend'],
  // What the dictionary lacks, or has as slang only, is explained by its parts.
  ['小猪', null, 'xiǎo zhū', 'small + pig'],
  ['一只', null, 'yī zhī', 'one + classifier'],
  ['小老鼠', null, 'xiǎo lǎo shǔ', 'small + rat/mouse'],
  ['奶奶的', null, 'nǎi nai de', 'grandma + of'],
  ['吃豆腐', null, 'chī dòu fu', '+ tofu'],
  ['屁屁', null, 'pì pi', 'buttocks'],
  ['蛙泳', null, 'wā yǒng', 'breaststroke'],
  ['百里香', null, 'bǎi lǐ xiāng', 'thyme'],
])('%s in "%s" is said %s and means %s', (word, sentence, phonetic, meaning) => {
  const found = lookUpWord(word, sentence);
  expect(found.phonetic).toBe(phonetic);
  expect(found.senses[0]?.en).toContain(meaning);
});

test.each([
  ['鸡', /prostitute/],
  ['奶奶', /boob|breasts/],
  ['黄色', /porn/],
  ['舌头', /soldier/],
  ['青蛙', /CL:|ugly/],
  ['墨', /punishment/],
])('a child who reads about %s reads nothing of %s', (word, unsaid) => {
  const { senses } = lookUpWord(word, null);
  expect(senses).not.toEqual([]);
  expect(senses.map(({ en }) => en).join()).not.toMatch(unsaid);
});

test('words that adults use otherwise are offered only if they are everyday words', () => {
  const words = 'egg butterfly dragon fairy snow funny yucky 蝴蝶 鸡蛋 小鸟 母鸡 一起'.split(' ');
  const refused =
    'bugger buggers shit pissed ass bitch screw fucker hussy suicide 王八蛋 笨蛋 强奸 吸毒 台独 赌博 干 小明 gun killing gambling qwrtz'.split(
      ' ',
    );
  expect([...words, ...refused].filter(isForEveryone)).toEqual(words);
});
