/*
 * Lists six Chinese picture books of one series and an English edition of the second. The six take
 * their common fields from a small function that is called with their place, 1 to 6, and add what
 * differs from book to book. The English edition spells out its own author, translator, publisher,
 * language and price and carries no series. It is joined to the Chinese book by work, which is
 * 'adun-cloud' in both entries, so the two strings must stay equal. Gift boxes and recommended
 * lists name some of these books by key, so a renamed key has to change there too.
 */
import { type Entry } from './entry';

/**
 * Gives each volume its common fields plus its place, counted from 1: series(3) yields series
 * ['灰驴阿墩', 3] and the price 42.80. Every call builds a new object and a new series pair, so
 * entries share nothing that could be changed by accident. The return type matters: Pick keeps the
 * five fields required, so their spread counts towards a complete Entry, and it types series as a
 * pair and lang as the literal 'zh'. Pages stay out because they vary from 32 to 40, as do dates,
 * ages and genres. A field written after the spread would win over the one from here.
 */
const series = (
  place: number,
): Pick<Entry, 'series' | 'author' | 'publisher' | 'lang' | 'price'> => ({
  series: ['灰驴阿墩', place],
  author: '禾田　文／沈知鸟　图',
  publisher: '青禾童书馆',
  lang: 'zh',
  price: '42.80',
});

/** A picture book series about a slow grey donkey with quick feelings. */
export const donkeyAdun: Entry[] = [
  {
    ...series(1),
    key: 'adun-moves',
    no: 1010016,
    title: '阿墩不想搬家',
    pages: 36,
    published: '2021-03',
    listen: [3, 6],
    alone: [6, 8],
    genres: ['growth', 'animal'],
    summary: [
      '磨坊要拆了，全家都在打包，只有小毛驴阿墩把自己也装进了箱子：他要和老槐树留在一起。爸爸没有讲道理，只是陪他把树的影子描在一张大纸上，带去了新家。',
      'The mill is coming down and everyone is packing. Adun the little donkey packs himself: he is staying with the old tree. His father doesn’t argue. Together they trace the tree’s shadow on a big sheet of paper and take it along.',
    ],
    themes: [
      ['告别', 'Saying goodbye'],
      ['变化', 'Change'],
      ['家', 'Home'],
    ],
    abilities: {
      social: [
        3,
        '把“舍不得”画成能带走的影子，孩子看得见难过也有去处。',
        'Turns missing a place into a shadow you can carry, so a child sees that sadness can go somewhere.',
      ],
      art: [
        2,
        '每一页的影子随时间变长，适合一起找太阳在哪边。',
        'The shadows grow from page to page; look together for where the sun must be.',
      ],
      language: [
        1,
        '“不要不要”的重复句，孩子很快会抢着说。',
        'A “no, no, no” refrain that children soon say first.',
      ],
    },
    acclaim: [['晨露童书奖年度图画书', 'Morning Dew Picture Book of the Year']],
    readers: [
      '家长说搬家、转园前后读最合适，有孩子读完也要描一描自己的小床。少数人觉得结尾太安静。',
      'Parents like it around a move or a new nursery; some children then trace their own bed. A few find the ending too quiet.',
    ],
    rated: { zh: [8.9, 1240] },
    prompts: [
      {
        page: 6,
        parts: [
          {
            zh: '翻页前停一停，指着箱子问：',
            en: 'Pause before you turn the page, point at the box and ask: ',
          },
          { zh: '你猜箱子里是谁？', en: 'Who do you think is in there?', quote: true },
        ],
      },
      {
        page: 18,
        parts: [
          { zh: '爸爸没有说话。可以问：', en: 'Father says nothing here. Ask: ' },
          {
            zh: '要是你，会带走家里的什么？',
            en: 'What would you take along from our home?',
            quote: true,
          },
        ],
      },
      {
        page: 31,
        parts: [
          {
            zh: '让孩子用手指沿着影子的边走一圈，再翻到最后一页。',
            en: 'Let your child trace the shadow’s edge with a finger, then turn to the last page.',
          },
        ],
      },
    ],
  },
  {
    ...series(2),
    key: 'adun-cloud',
    no: 1010023,
    title: '阿墩捡到一朵云',
    pages: 36,
    published: '2021-09',
    work: 'adun-cloud',
    listen: [3, 6],
    alone: [6, 8],
    genres: ['fantasy', 'animal'],
    summary: [
      '一朵迷路的小云落在阿墩背上，走到哪儿就湿到哪儿。大家嫌它麻烦，阿墩却发现它只是想妈妈了，于是驮着它爬上了最高的山。',
      'A lost little cloud lands on Adun’s back and makes everything wet. Everyone grumbles, but Adun sees that it only misses its mother, and carries it up the highest hill.',
    ],
    themes: [
      ['体谅', 'Kindness'],
      ['想念', 'Missing someone'],
    ],
    abilities: {
      social: [
        3,
        '别人眼里的“捣乱”，阿墩看成“想妈妈”，是练习换位的好例子。',
        'What others call trouble, Adun reads as missing a mother: a fine first lesson in another’s view.',
      ],
      science: [
        1,
        '云、雾、雨连着出现，可以顺便聊水去了哪里。',
        'Cloud, fog and rain follow each other; a way into where water goes.',
      ],
      language: [
        2,
        '滴答、哗啦、淅沥，拟声词各有各的页。',
        'Drip, whoosh, patter: each sound has a page of its own.',
      ],
    },
    rated: { zh: [9.1, 2105] },
    readers: [
      '“每晚都要驮一次”，是评论里最常见的话。',
      '“We have to carry the cloud every night” is what reviewers say most.',
    ],
  },
  {
    ...series(3),
    key: 'adun-shadow',
    no: 1010030,
    title: '阿墩和没有影子的早晨',
    pages: 40,
    published: '2022-04',
    listen: [4, 7],
    alone: [6, 9],
    genres: ['animal', 'science'],
    summary: [
      '大雾天，阿墩的影子不见了。他问了井、问了灯笼、问了老鹅，直到太阳出来，影子从脚底下伸了个懒腰。',
      'On a foggy morning Adun’s shadow is gone. He asks the well, the lantern and the old goose, until the sun comes out and the shadow stretches from under his feet.',
    ],
    themes: [
      ['光和影', 'Light and shadow'],
      ['好奇', 'Curiosity'],
    ],
    abilities: {
      science: [
        3,
        '用一连串问答带出“有光才有影子”，合上书就能拿手电试。',
        'A chain of questions leads to “no light, no shadow”; try it at once with a torch.',
      ],
      learning: [
        2,
        '阿墩问了四次都没有答案，还是接着问。',
        'Four questions bring no answer, and Adun keeps asking.',
      ],
    },
    rated: { zh: [8.6, 733] },
  },
  {
    ...series(4),
    key: 'adun-no',
    no: 1010047,
    title: '阿墩学会说不',
    pages: 36,
    published: '2022-10',
    listen: [3, 7],
    alone: [6, 8],
    genres: ['growth'],
    summary: [
      '谁都喜欢叫阿墩帮忙，他每次都说“好”，直到背上的东西比房子还高。小刺猬教他一个很短的字，说的时候可以很轻。',
      'Everyone asks Adun for help and he always says yes, until the pile on his back is taller than the house. A hedgehog teaches him a very short word that can be said softly.',
    ],
    themes: [
      ['边界', 'Boundaries'],
      ['友谊', 'Friendship'],
    ],
    abilities: {
      social: [
        3,
        '示范了三种不伤人的拒绝方式，可以照着演一演。',
        'Shows three ways to refuse without hurting; act them out.',
      ],
      health: [
        2,
        '“累了就放下”，把身体的感觉说成了话。',
        '“Put it down when you’re tired” gives a bodily feeling its words.',
      ],
    },
    notes: [
      {
        tag: 'values',
        how: 'text_only',
        scope: 'single_scene',
        where: ['第22页', 'Page 22'],
        evidence: [
          '阿墩对长辈说“不”，有家长希望读时补一句礼貌的说法。',
          'Adun says no to an elder; some parents add a politer wording while reading.',
        ],
      },
    ],
    rated: { zh: [8.8, 1530] },
  },
  {
    ...series(5),
    key: 'adun-letter',
    no: 1010054,
    title: '阿墩的第一封信',
    pages: 36,
    published: '2023-05',
    listen: [4, 7],
    alone: [6, 9],
    genres: ['growth', 'animal'],
    summary: [
      '阿墩不识字，却想给搬走的朋友写信。他寄出一片叶子、一根羽毛和一个脚印，收到的回信是一整盒春天。',
      'Adun can’t write, but he wants to send his faraway friend a letter. He posts a leaf, a feather and a hoofprint, and gets back a whole box of spring.',
    ],
    themes: [
      ['通信', 'Letters'],
      ['友谊', 'Friendship'],
    ],
    abilities: {
      language: [
        3,
        '从“不会写字”到“寄出意思”，正好聊一聊字是怎么来的。',
        'From “can’t write” to “can say something anyway”: a way to talk about where writing comes from.',
      ],
      art: [2, '信封里的拼贴可以照着做。', 'The collages in the envelopes ask to be made at home.'],
      social: [2, '友谊隔着山也在来往。', 'A friendship goes on across the mountains.'],
    },
    rated: { zh: [8.7, 612] },
  },
  {
    ...series(6),
    key: 'adun-awake',
    no: 1010061,
    title: '阿墩睡不着',
    pages: 32,
    published: '2024-01',
    listen: [2, 6],
    alone: [6, 8],
    genres: ['growth', 'animal'],
    summary: [
      '数羊没有用，因为羊也睡不着，跑来和他一起数驴。夜越来越静，字越来越小，最后一页只剩下呼吸。',
      'Counting sheep doesn’t help: the sheep can’t sleep either and come to count donkeys. The night grows quieter, the letters smaller, and the last page only breathes.',
    ],
    themes: [
      ['睡前', 'Bedtime'],
      ['安静', 'Calm'],
    ],
    abilities: {
      health: [
        3,
        '字一页比一页少，节奏带着呼吸慢下来。',
        'Fewer words on every page slow the breath down.',
      ],
      language: [1, '倒着数数，可以一起小声念。', 'Counting backwards, to whisper together.'],
    },
    readers: [
      '“没读到最后一页就睡着了”，给它打五星的人大多这么写。',
      'Most five-star reviews say: asleep before the last page.',
    ],
    rated: { zh: [9.2, 3011] },
  },
  {
    key: 'adun-cloud-en',
    no: 1020015,
    title: 'Adun and the Lost Cloud',
    author: 'He Tian, illustrated by Shen Zhiniao',
    translator: 'Ottilie Marsh',
    publisher: 'Thistledown Press',
    lang: 'en',
    pages: 36,
    price: '£7.99',
    published: '2023-02',
    work: 'adun-cloud',
    listen: [3, 6],
    alone: [6, 8],
    genres: ['fantasy', 'animal'],
    summary: [
      '《阿墩捡到一朵云》的英文版：迷路的小云落在小毛驴背上，他驮着它去找妈妈。句子短，拟声词多，适合中英对照着读。',
      'A lost little cloud lands on a donkey’s back, and he carries it home to its mother. Short lines and many sounds make it easy to read beside the Chinese edition.',
    ],
    themes: [
      ['体谅', 'Kindness'],
      ['想念', 'Missing someone'],
    ],
    abilities: {
      social: [3, '看见“捣乱”背后的想念。', 'Sees the longing behind the trouble.'],
      language: [
        2,
        '拟声词带着动作，孩子一学就会。',
        'Sounds come with movements that children pick up at once.',
      ],
    },
    levels: { lexile: 'AD480L', grl: 'K', interest: 'LG' },
    rated: { en: [4.3, 318] },
  },
];
