import { type Entry } from './entry';
import { searchedEntries } from './searched-entries';

/** Books that the catalogue lacks and a search outside it finds after a while. */
export const unlistedEntries: (Entry & { sure: boolean })[] = [
  {
    key: 'mole-post-office',
    no: 2090015,
    sure: true,
    title: '鼹鼠邮局',
    author: '柳小满',
    publisher: '小灯塔出版社',
    lang: 'zh',
    pages: 36,
    price: '42.00',
    published: '2023-04',
    listen: [3, 6],
    alone: [6, 8],
    summary: [
      '鼹鼠在地下开了一家邮局，信总是从花盆里冒出来。有一天，他收到一封没有地址的信。',
      'Mole runs a post office underground, and letters come up in flowerpots. One day a letter arrives without an address.',
    ],
    themes: [['耐心', 'Patience']],
  },
  {
    key: 'the-umbrella-that-stayed',
    no: 2090022,
    sure: true,
    title: 'The Umbrella That Stayed',
    author: 'Nell Harrowby',
    publisher: 'Copper Kettle Books',
    lang: 'en',
    pages: 32,
    price: '$17.99',
    published: '2021-09',
    listen: [3, 7],
    alone: [6, 9],
    summary: [
      '一把被忘在公交车上的伞决定留下来，给每个没带伞的人用一站路。',
      'An umbrella left on a bus decides to stay, and keeps everyone dry for one stop.',
    ],
    themes: [['分享', 'Sharing']],
  },
  {
    key: 'grandpas-ladder',
    no: 2090039,
    sure: false,
    title: '外公的梯子',
    author: '沈知鸟',
    publisher: '小灯塔出版社',
    lang: 'zh',
    pages: 40,
    price: '45.00',
    published: '2020-06',
    listen: [4, 8],
    alone: [7, 9],
    summary: [
      '外公的梯子够得到苹果、屋顶和星星，够不到的地方，两个人一起想办法。',
      'Grandpa’s ladder reaches apples, the roof and the stars. Where it ends, the two of them think of something.',
    ],
    themes: [['祖孙', 'Grandparents']],
  },
  ...searchedEntries,
];
