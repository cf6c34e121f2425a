/*
 * Defines the form of a recommended list and fills in six of them, each with bilingual texts, an
 * age range and the books it holds. Books are named by their catalogue keys, not copied, so a
 * renamed book has to be renamed in every list that has it. The same book may stand in several
 * lists: 'thunder' is in calm-nights and in big-feelings.
 */
import { type Said } from './entry';

export type OfficialList = {
  /**
   * Names the list itself and is separate from the book keys in books; it has to differ from list
   * to list.
   */
  key: string;
  /**
   * Chinese first, then English. Both are plain strings, so a swapped pair would still compile.
   */
  title: Said;
  about: Said;
  /**
   * A closed set, so a new kind of origin must be added here before a list can use it. Two of the
   * lists share 'theme'.
   */
  origin: 'textbook' | 'moe' | 'award' | 'theme' | 'editor';
  /**
   * Youngest and oldest age in months, whereas the ages of an Entry are in years. For example,
   * [84, 108] is seven to nine years, and [6, 36] matches the listen range [0.5, 3] of the flap
   * books. The range belongs to the list as a whole: weather-drizzle stands in the [6, 36] list
   * although its own range starts at one year.
   */
  months: [number, number];
  /**
   * One string, with several tags parted by a comma and no space, as in 'growth,fantasy'. The type
   * is a plain string, so the spelling of a tag isn't checked here.
   */
  tags: string;
  /**
   * Keys of single books, of volumes and of whole boxes can be mixed: 'garden' is a box,
   * 'garden-spring' one of its volumes. The order is part of the data; the moon-bay list tells
   * families that it is sorted by age, so a book added there has to go in at its place.
   */
  books: string[];
};

/** Lists that the service recommends to every family. */
export const officialLists: OfficialList[] = [
  {
    key: 'first-year',
    origin: 'editor',
    months: [6, 36],
    tags: 'concept',
    title: ['第一年，翻翻看', 'The first year of books'],
    about: [
      '咬不坏、看得清、读得完。从躲猫猫开始。',
      'Safe to chew, easy to see, short enough to finish. Begin with peekaboo.',
    ],
    books: [
      'flap-hat',
      'flap-bowl',
      'flap-round',
      'flap-socks',
      'tractors',
      'weather-drizzle',
      'noodles',
    ],
  },
  {
    key: 'calm-nights',
    origin: 'theme',
    months: [24, 84],
    tags: 'growth',
    title: ['睡前十分钟', 'Ten minutes before sleep'],
    about: ['一页比一页安静的书。', 'Books that grow quieter with every page.'],
    books: [
      'adun-awake',
      'tractors',
      'buses',
      'thunder',
      'lamps',
      'moon-cat',
      'flap-socks',
      'slow-train',
    ],
  },
  {
    key: 'big-feelings',
    origin: 'theme',
    months: [36, 96],
    tags: 'growth',
    title: ['大情绪，小朋友', 'Big feelings, small people'],
    about: [
      '害怕、舍不得、等不及，都有一本书陪着。',
      'Afraid, homesick or impatient: there is a book for it.',
    ],
    books: ['adun-moves', 'adun-no', 'umbrellas', 'thunder', 'buttons', 'receipts', 'new-school'],
  },
  {
    key: 'moon-bay',
    origin: 'award',
    months: [48, 156],
    tags: 'growth,fantasy',
    title: ['月亮湾获奖书单', 'Moon Bay prize winners'],
    about: ['历年获奖和提名，按年龄排好。', 'Winners and shortlisted books, sorted by age.'],
    books: [
      'buttons',
      'garden',
      'red-thread',
      'lane-neighbour',
      'tea-road',
      'well-library',
      'pocket',
    ],
  },
  {
    key: 'grade-two',
    origin: 'textbook',
    months: [84, 108],
    tags: 'school',
    title: ['二年级：自己读完一本书', 'Year two: finish a book alone'],
    about: [
      '字不多、有得笑、读得完，给刚开始自己读的孩子。',
      'Few words, some laughs and a last page within reach.',
    ],
    books: [
      'bean-launch',
      'bean-jelly',
      'ant-rain',
      'ant-belly',
      'new-school',
      'soup-sea',
      'summer-poems',
      'tooth',
    ],
  },
  {
    key: 'look-closely',
    origin: 'moe',
    months: [48, 132],
    tags: 'science',
    title: ['蹲下来看看：自然与科学', 'Look closely: nature and science'],
    about: ['每一本都能合上书就去做。', 'Every one of them sends you off to try something.'],
    books: [
      'garden-spring',
      'garden-summer',
      'ant-rain',
      'ant-shadow',
      'moss',
      'loaf',
      'winter-bees',
      'adun-shadow',
      'maps',
    ],
  },
];
