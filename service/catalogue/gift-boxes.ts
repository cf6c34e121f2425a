import { type Entry } from './entry';

/** Gift boxes. Each of their books is also sold by itself. */
export const giftBoxes: Entry[] = [
  {
    kind: 'set',
    key: 'bedtime-box',
    no: 1110013,
    title: '月亮湾睡前礼盒（全5册）',
    author: '沈知鸟、禾田等',
    publisher: '青禾童书馆',
    lang: 'zh',
    pages: 200,
    price: '198.00',
    published: '2024-09',
    listen: [2, 7],
    genres: ['growth'],
    members: ['thunder', 'slow-train', 'night-market', 'adun-awake', 'adun-moves'],
    summary: [
      '五本放在枕头边的书，从打雷的晚上一直读到月亮下山。盒子打开是一盏纸灯。',
      'Five books for the pillow, from a night of thunder to the setting moon. The box opens into a paper lamp.',
    ],
    themes: [['睡前', 'Bedtime']],
  },
  {
    kind: 'set',
    key: 'giggle-box',
    no: 1110020,
    title: 'The Copper Kettle Giggle Box',
    author: 'Bo Hartlepin, Ezra Wickle and others',
    publisher: 'Copper Kettle Books',
    lang: 'en',
    pages: 180,
    price: '$49.99',
    published: '2024-10',
    listen: [4, 9],
    genres: ['humor'],
    members: ['receipts', 'soup-sea', 'maths-robot', 'moss', 'loaf'],
    summary: [
      '五本让人笑出声的书装在一个锡壶形状的盒子里。',
      'Five books to laugh out loud with, in a box shaped like a kettle.',
    ],
  },
];
