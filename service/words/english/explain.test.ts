import { lookUpWord } from '../look-up-word';

test.each([
  ['Apples', null, 'ˈæpəlz', 'n 苹果'],
  ['lantern', null, 'ˈlæntərn', 'n 灯笼'],
  ['enormous', null, 'ɪˈnɔːrməs', 'adj 巨大的'],
  ['shoes', null, 'ʃuːz', 'n 鞋'],
  ['Monday', null, 'ˈmʌndi', 'n 星期一'],
  ['elephant', null, 'ˈeləfənt', 'n 大象'],
  // Where the dictionaries begin with something else, a child's meaning comes first.
  ['Mum', null, 'mʌm', 'n 妈妈'],
  ['bear’s', null, 'berz', 'n 熊'],
  ['queen', null, 'kwiːn', 'n 女王'],
  // Little words have meanings of their own.
  ['his', null, 'hɪz', 'det 他的'],
  ['because', null, 'bɪˈkɔːz', 'conj 因为'],
  ['can', 'I can swim.', 'kæn', 'v 能'],
  ['can', 'He opened the can.', 'kæn', 'n 罐头'],
  ['will', 'I will help you.', 'wɪl', 'v 会'],
  ['who’s', 'Who’s there?', 'huːz', 'v 谁是'],
  // Forms mean what their word means, unless they are a word by themselves.
  ['dug', null, 'dʌɡ', 'v 挖'],
  ['sitting', null, 'ˈsɪtɪŋ', 'v 坐'],
  ['seed', null, 'siːd', 'n 种子'],
  ['saw', 'She saw a bear.', 'sɔː', 'v 看见'],
  ['saw', 'He cut the wood with a saw.', 'sɔː', 'n 锯子'],
  ['snowmen', null, 'ˈsnoʊmen', 'n 雪人'],
  ['tying', null, 'ˈtaɪɪŋ', 'v 系'],
  ['hoped', null, 'hoʊpt', 'v 希望'],
  ['sweets', null, 'swiːts', 'n 糖果'],
  // The whole clause tells what kind of word it is.
  ['fly', 'The bird could not fly.', 'flaɪ', 'v 飞'],
  ['bed', 'It is time to go to bed.', 'bed', 'n 床'],
  ['plant', 'Let’s plant a tree!', 'plænt', 'v 种'],
  ['plants', 'The plants need water.', 'plænts', 'n 植物'],
  ['light', 'When she opened it, light came out.', 'laɪt', 'n 光'],
  ['mean', 'The mean old troll shouted.', 'miːn', 'adj 刻薄的'],
  // The meaning tells how a word is said.
  ['close', 'The wolf came close to him.', 'kloʊs', 'adj 近的'],
  ['live', 'They live in a shoe.', 'lɪv', 'v 住'],
  ['wind', 'The wind blew.', 'wɪnd', 'n 风'],
  ['wind', 'Wind up the car.', 'waɪnd', 'v 上发条'],
  ['wound', 'The path wound through the wood.', 'waʊnd', 'v 蜿蜒'],
  ['lead', 'You lead the way.', 'liːd', 'v 带领'],
  ['tears', 'Big tears ran down.', 'tɪrz', 'n 眼泪'],
  ['read', null, 'riːd, red', 'v 读'],
  ['use', 'May I use it?', 'juːz', 'v 使用'],
  ['record', 'They record a song.', 'rəˈkɔːrd', 'v 记录'],
  ['record', 'She played a record.', 'ˈrekərd', 'n 唱片'],
  // What the dictionary doesn't know is said by its parts.
  ['waddled', null, 'ˈwɑːdəld', 'v 摇摇摆摆地走'],
  ['teddy bear', null, 'ˈtedi ber', 'n 玩具熊'],
  ['beanstalk', null, 'ˈbiːnstɔːk', 'n 豆茎'],
  ['treehouse', null, 'ˈtriːhaʊs', 'n 树屋'],
  ['woke up', null, 'woʊk ʌp', 'v 醒来'],
  ['paper plane', null, 'ˈpeɪpər pleɪn', 'null 纸飞机'],
  // Britons have words of their own.
  ['pyjamas', null, 'pəˈdʒɑːməz', 'n 睡衣'],
  ['nappies', null, 'ˈnæpiz', 'n 尿布'],
])('%s in "%s" is said %s and means %s', (word, sentence, phonetic, meaning) => {
  const { senses, pick, ...said } = lookUpWord(word, sentence);
  const sense = senses[pick ?? 0];
  expect(said.phonetic).toBe(phonetic);
  expect(sense ? `${sense.pos} ${sense.zh}` : null).toBe(meaning);
});

test('the words around it tell a word from its namesake', () => {
  const picked = (word: string, sentence: string) => {
    const { senses, pick } = lookUpWord(word, sentence);
    return senses[pick!]?.en;
  };
  expect(picked('bark', 'The dogs began to bark at the noise')).toMatch(/dog|speak/);
  // One kind of duck is a fabric "for tents".
  expect(picked('duck', 'Duck went for a swim')).toMatch(/bird/);
});

test('a child reads one or two plain meanings', () => {
  const read = (word: string) => lookUpWord(word, null).senses.map(({ en }) => en);
  expect(read('kitten')).toEqual(['young domestic cat']);
  // Not the parts of a brake.
  expect(read('shoe')).toHaveLength(1);
  expect(read('rain')).toEqual([expect.stringMatching(/^water/), 'precipitate as rain']);
});

test.each([
  ['snow', '雪', /cocaine/],
  ['button', '扣', /female/],
  ['balls', '球', /male/],
  ['butter', '黄油', /sit on/],
  ['dick', 'detective', /鸡巴/],
  ['corn', '玉米', /鸡眼/],
  ['potty', '便盆', null],
  ['doll', '娃娃', /woman/],
  ['sitting', '坐', /court/],
  ['flew', '飞', /苍蝇/],
  ['cocaine', 'narcotic', null],
  // Things that nobody knows, and trees, come after people and fruit.
  ['granny', '奶奶', /knot/],
  ['boss', '老板', /projection/],
  ['apricot', '杏子', /tree/],
])('what a child reads about %s begins with %s', (word, first, unsaid) => {
  const said = lookUpWord(word, null).senses.map(({ zh, en }) => `${zh} ${en}`);
  expect(said[0]).toContain(first);
  if (unsaid) expect(said.join()).not.toMatch(unsaid);
});
