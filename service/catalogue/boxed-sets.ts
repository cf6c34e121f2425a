/*
 * Holds three boxed sets, one of six books and two of four, as one flat array in which each box
 * comes right before its volumes. A shared object per set carries the fields that its box and
 * volumes have in common; every entry spreads it first and then writes its own fields over it. Box
 * and volumes are tied by strings: the first six volumes carry set ['flaps', 1] to ['flaps', 6],
 * and 'flaps' is the key of their box. Renaming a box therefore means changing its key and the set
 * of each volume together.
 */
import { type Entry } from './entry';

/**
 * Pages and price here are those of a single volume, so the box has to write its own: 84 pages is
 * 6 × 14, while 98.00 is a price of its own, below the 6 × 18.00 = 108.00 of the single books.
 * This works because later properties win over spread ones. With the spread at the end, the box
 * would fall back to 14 pages and 18.00. Publication month, listening ages and genres hold for the
 * box and its six volumes alike. There is no alone range, so none of these seven entries gives an
 * age for reading alone.
 */
const flaps = {
  author: '白又夏',
  publisher: '纸飞机少儿',
  lang: 'zh',
  pages: 14,
  price: '18.00',
  published: '2023-06',
  listen: [0.5, 3],
  genres: ['concept'],
} satisfies Partial<Entry>;

/**
 * With satisfies, the fields are checked against Entry while the object keeps its exact type.
 * Annotated as Partial<Entry> instead, author, publisher and the other required fields would turn
 * optional, and the entries that spread them would no longer fit Entry. Each entry still has to
 * add key, no and title. The box replaces pages with 160, which is 4 × 40, and price with 128.00,
 * against 144.00 for four single books. Volumes spread this object and not the box entry, so the
 * themes, readers, acclaim and rating of the box don't reach them; what should hold for all five
 * belongs here.
 */
const garden = {
  author: '苏小棠　文／陆青橙　图',
  publisher: '小灯塔出版社',
  lang: 'zh',
  pages: 40,
  price: '36.00',
  published: '2022-02',
  listen: [4, 8],
  alone: [6, 9],
  genres: ['science', 'growth'],
} satisfies Partial<Entry>;

/**
 * Spreading copies only the top level, so the box and its four volumes share the very same listen,
 * alone and genres arrays; changing one in place would change it for all five. Nested values are
 * replaced whole and never merged: each volume writes levels with just a lexile, and a levels
 * object placed here would lose its other fields in those volumes. The totals of the box are
 * written by hand, 72 pages for 4 × 18 and £19.99 against £23.96 for single copies, so another
 * volume means updating the pages, price and title of the box as well.
 */
const weather = {
  author: 'Ines Calloway',
  publisher: 'Little Harbour Books',
  lang: 'en',
  pages: 18,
  price: '£5.99',
  published: '2021-10',
  listen: [1, 4],
  alone: [5, 7],
  genres: ['concept', 'science'],
} satisfies Partial<Entry>;

/** Boxed sets with their volumes. */
export const boxedSets: Entry[] = [
  {
    ...flaps,
    kind: 'set',
    key: 'flaps',
    no: 1030014,
    title: '小手翻翻盒（全6册）',
    pages: 84,
    price: '98.00',
    summary: [
      '六本手掌大的纸板书，每页一个翻翻：帽子下面、碗里面、袜子里面都藏着一个会被认出来的东西。圆角、厚纸，咬得动也咬不坏。',
      'Six palm-sized board books with a flap on every page: under hats, in bowls and inside socks hides something a baby knows. Round corners, thick card, safe to chew.',
    ],
    themes: [
      ['认物', 'First words'],
      ['躲猫猫', 'Peekaboo'],
    ],
    abilities: {
      language: [
        3,
        '一页一个词，翻开正好说出来。',
        'One word a page, said just as the flap opens.',
      ],
      learning: [
        2,
        '藏起来又出现，练的是等一等和猜一猜。',
        'Hidden and found again: waiting and guessing.',
      ],
      health: [
        1,
        '洗澡、吃饭、睡觉各有一本。',
        'Bath, meals and bedtime each have their own book.',
      ],
    },
    readers: [
      '翻页结实，一岁半以前几乎每天点名要。',
      'The flaps hold; until eighteen months it is asked for almost daily.',
    ],
    rated: { zh: [9.0, 4120] },
  },
  {
    ...flaps,
    set: ['flaps', 1],
    key: 'flap-hat',
    no: 1030021,
    title: '谁躲在帽子里',
    summary: [
      '六顶帽子，六双耳朵。先看耳朵，再猜是谁。',
      'Six hats, six pairs of ears. See the ears, guess who.',
    ],
    abilities: {
      language: [3, '耳朵的形状配上名字。', 'Ear shapes and their names.'],
      learning: [2, '先猜再翻。', 'Guess before you lift.'],
    },
  },
  {
    ...flaps,
    set: ['flaps', 2],
    key: 'flap-bowl',
    no: 1030038,
    title: '吃饭啦，小碗',
    summary: [
      '小碗里今天是什么？掀开盖子，闻一闻，再说“啊——”。',
      'What is in the little bowl today? Lift the lid, sniff, and say “aah”.',
    ],
    abilities: {
      health: [3, '把吃饭变成可以期待的事。', 'Makes a meal something to look forward to.'],
      language: [2, '食物的名字和“还要”。', 'Names of food, and “more”.'],
    },
  },
  {
    ...flaps,
    set: ['flaps', 3],
    key: 'flap-round',
    no: 1030045,
    title: '红红圆圆',
    summary: [
      '苹果、气球、太阳、鼻子：红红的、圆圆的，原来这么多。',
      'Apple, balloon, sun and nose: so many things are red and round.',
    ],
    abilities: {
      science: [2, '按颜色和形状找同伴。', 'Finds what belongs together by colour and shape.'],
      language: [2, '叠词好听也好学。', 'Doubled words are easy on the ear.'],
    },
  },
  {
    ...flaps,
    set: ['flaps', 4],
    key: 'flap-wheels',
    no: 1030052,
    title: '车轮去哪儿',
    summary: [
      '骨碌碌，车轮滚过小桥、滚过水坑，滚到外婆家门口。',
      'Round and round go the wheels, over the bridge, through the puddle, to grandma’s door.',
    ],
    abilities: {
      language: [2, '骨碌碌、突突突，跟着手指一起走。', 'Sounds that follow your finger.'],
      learning: [1, '一条路从头跟到尾。', 'One road followed from start to end.'],
    },
  },
  {
    ...flaps,
    set: ['flaps', 5],
    key: 'flap-socks',
    no: 1030069,
    title: '晚安，小袜子',
    summary: [
      '左脚的袜子睡了，右脚的袜子在哪儿？找到它，就可以关灯了。',
      'The left sock is asleep. Where is the right one? Find it, then lights out.',
    ],
    abilities: {
      health: [3, '把脱袜子、关灯连成睡前的顺序。', 'Makes socks off, lights off a bedtime order.'],
      language: [1, '左和右。', 'Left and right.'],
    },
  },
  {
    ...flaps,
    set: ['flaps', 6],
    key: 'flap-bath',
    no: 1030076,
    title: '哗啦哗啦洗澡',
    summary: [
      '泡泡下面是小鸭，小鸭下面是脚趾头。哗啦，冲干净。',
      'Under the bubbles a duck, under the duck some toes. Whoosh, all clean.',
    ],
    abilities: {
      health: [
        3,
        '怕洗头的孩子会记得“哗啦”之后就好了。',
        'For children who fear shampoo: after the whoosh it is over.',
      ],
      language: [2, '身体部位一页一个。', 'One part of the body a page.'],
    },
  },
  {
    ...garden,
    kind: 'set',
    key: 'garden',
    no: 1040013,
    title: '四季小菜园（全4册）',
    pages: 160,
    price: '128.00',
    summary: [
      '一块四步宽的菜园，一对祖孙，一整年。每本讲一个季节，最后附一页“阳台上也能种”的做法，照着做真的长得出来。',
      'A garden four steps wide, a grandmother, a grandson and a whole year. Each book is one season and ends with something to grow on a balcony that really grows.',
    ],
    themes: [
      ['四季', 'Seasons'],
      ['种植', 'Growing things'],
      ['祖孙', 'Grandparents'],
    ],
    abilities: {
      science: [
        3,
        '发芽、爬藤、结果、休眠，按真实的时间画出来。',
        'Sprouting, climbing, fruiting and rest, drawn in their real time.',
      ],
      learning: [
        2,
        '种下去要等，书里就真的空了两页来等。',
        'Planting means waiting; the book leaves two pages empty to wait.',
      ],
      social: [2, '奶奶从不说“别碰”。', 'Grandmother never says “don’t touch”.'],
    },
    acclaim: [['小灯塔自然童书奖', 'Lighthouse Prize for Nature Writing']],
    readers: [
      '配着花盆读，春天买的家长冬天回来追评。',
      'Read beside a flowerpot; parents who bought it in spring come back to review it in winter.',
    ],
    rated: { zh: [9.3, 1876] },
  },
  {
    ...garden,
    set: ['garden', 1],
    key: 'garden-spring',
    no: 1040020,
    title: '春天种下一粒响声',
    summary: [
      '小豆把一颗豆子种下去，每天趴在地上听。第九天，他听见“啪”的一声，很小，但是有。',
      'Xiaodou plants a bean and listens at the ground each day. On the ninth day there is a pop, very small, but there.',
    ],
    abilities: {
      science: [
        3,
        '豆子吸水、裂皮、扎根，一天一格。',
        'The bean drinks, splits and roots, one square a day.',
      ],
      learning: [3, '等待被画成了一件有事可做的事。', 'Waiting becomes something to do.'],
    },
  },
  {
    ...garden,
    set: ['garden', 2],
    key: 'garden-summer',
    no: 1040037,
    title: '夏天的黄瓜会翻墙',
    summary: [
      '黄瓜藤一夜爬到了隔壁，结的黄瓜算谁的？两家人坐在墙头上商量，边商量边吃完了。',
      'Overnight the cucumber climbs to the neighbours. Whose cucumber is it now? Both families sit on the wall to discuss it, and eat it meanwhile.',
    ],
    abilities: {
      science: [
        2,
        '卷须怎样抓住绳子，有放大的一页。',
        'A close-up shows how a tendril grips the string.',
      ],
      social: [
        3,
        '分东西没有吵起来，是因为先坐下了。',
        'Nobody quarrels, because everybody sat down first.',
      ],
    },
  },
  {
    ...garden,
    set: ['garden', 3],
    key: 'garden-autumn',
    no: 1040044,
    title: '秋天的南瓜排排坐',
    summary: [
      '南瓜有大有小，有一只怎么也坐不直。奶奶把它留到最后，里面的籽最多。',
      'Big pumpkins, small pumpkins, and one that won’t sit straight. Grandmother keeps it for last: it holds the most seeds.',
    ],
    abilities: {
      science: [
        3,
        '称重、排队、数籽，全是能上手的数学。',
        'Weighing, ordering and counting seeds: maths for the hands.',
      ],
      social: [1, '坐不直的也有位置。', 'The crooked one has a place too.'],
    },
  },
  {
    ...garden,
    set: ['garden', 4],
    key: 'garden-winter',
    no: 1040051,
    title: '冬天的白菜盖被子',
    summary: [
      '下雪了，白菜不冷吗？小豆想把自己的被子抱出去。奶奶说，雪就是白菜的被子。',
      'It snows. Isn’t the cabbage cold? Xiaodou wants to carry out his own blanket. Snow, says his grandmother, is the cabbage’s blanket.',
    ],
    abilities: {
      science: [
        2,
        '雪能保温，附了一个两只杯子的小实验。',
        'Snow keeps warm; a small experiment with two cups shows it.',
      ],
      social: [2, '担心一棵白菜，也是体贴。', 'Worrying about a cabbage is kindness too.'],
    },
  },
  {
    ...weather,
    kind: 'set',
    key: 'weather',
    no: 1050012,
    title: 'The Tiny Weather Library (4-Book Box Set)',
    pages: 72,
    price: '£19.99',
    summary: [
      '四本小小的天气书，每本和一种天气打招呼：毛毛雨、微风、雪花和太阳。句子只有三四个词，适合当第一套英文书。',
      'Four tiny books, each greeting one kind of weather: drizzle, breeze, snowflake and sunshine. Lines of three or four words make it a good first English set.',
    ],
    themes: [
      ['天气', 'Weather'],
      ['打招呼', 'Greetings'],
    ],
    abilities: {
      language: [
        3,
        '“Hello, …”的句型贯穿四本，两天就会开口。',
        'The “Hello, …” line runs through all four; most children say it within days.',
      ],
      science: [
        2,
        '每种天气都写了“它碰到你时是什么感觉”。',
        'Each weather is told by how it feels on your skin.',
      ],
    },
    readers: [
      '当英文启蒙第一套的很多，孩子会对着窗户说 hello。',
      'Often a family’s first English set; children start greeting the window.',
    ],
    rated: { zh: [8.8, 960], en: [4.5, 742] },
    levels: { lexile: 'BR', interest: 'LG' },
  },
  {
    ...weather,
    set: ['weather', 1],
    key: 'weather-drizzle',
    no: 1050029,
    title: 'Hello, Drizzle',
    summary: ['毛毛雨落在鼻子上、帽子上、蜗牛上。', 'Drizzle lands on a nose, a hat and a snail.'],
    abilities: {
      language: [
        3,
        '介词 on 出现七次，次次有画。',
        '“On” comes seven times, always with a picture.',
      ],
      science: [1, '细雨和大雨不一样。', 'Drizzle is not a downpour.'],
    },
    levels: { lexile: 'BR60L' },
  },
  {
    ...weather,
    set: ['weather', 2],
    key: 'weather-breeze',
    no: 1050036,
    title: 'Hello, Breeze',
    summary: [
      '微风推一推风筝，推一推头发，再推一推关不上的门。',
      'Breeze nudges a kite, some hair and a door that won’t stay shut.',
    ],
    abilities: {
      language: [
        2,
        '动词 push、lift、tickle 可以边读边做。',
        'Push, lift and tickle: verbs to act out.',
      ],
      science: [2, '看不见的风，从它推动的东西看出来。', 'You see the wind by what it moves.'],
    },
    levels: { lexile: 'BR80L' },
  },
  {
    ...weather,
    set: ['weather', 3],
    key: 'weather-snow',
    no: 1050043,
    title: 'Hello, Snowflake',
    summary: [
      '一片雪花落在手套上，说了声你好，就不见了。',
      'A snowflake lands on a mitten, says hello and is gone.',
    ],
    abilities: {
      language: [2, '短句里藏着押韵。', 'Rhyme hides in the short lines.'],
      science: [2, '雪去哪儿了？手是暖的。', 'Where did it go? Hands are warm.'],
    },
    levels: { lexile: 'BR70L' },
  },
  {
    ...weather,
    set: ['weather', 4],
    key: 'weather-sun',
    no: 1050050,
    title: 'Hello, Sunshine',
    summary: [
      '太阳从窗帘缝里进来，先叫醒猫，再叫醒你。',
      'Sunshine comes in through the curtains, wakes the cat and then you.',
    ],
    abilities: {
      language: [2, '早晨的一串动作，天天用得上。', 'A string of morning words for every day.'],
      health: [1, '起床也可以慢慢来。', 'Getting up may be slow.'],
    },
    levels: { lexile: 'BR90L' },
  },
];
