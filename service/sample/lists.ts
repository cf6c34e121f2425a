/*
 * Gives the sample family its wishes, its own book lists, and follows and stars for lists that it
 * refers to by id without writing them. The constants name books and children by key; `fillLists`
 * turns the keys into ids and hands each row to `add`. A list is written before its items and
 * followers, because they need the id that `add` returns.
 */
import { idOf } from '../catalogue/books';
import { type Values } from '../core/rows';
import { childId, personId, type SampleChild } from './cast';
import { type Filler } from './filler';

/**
 * The books that the children wish for. A parent has approved one of them, the family has one in
 * another edition, and one has come home meanwhile.
 */
const WISHES: [book: string, child: SampleChild, more?: Values][] = [
  ['dock-dragon', 'doubao', { review_status: 'approved', reviewed_by: personId('mum') }],
  ['bridge-girl', 'doubao'],
  ['folded-sea', 'guoguo', { source: 'scan' }],
  ['lamps', 'guoguo', { note: '生日礼物' }],
  ['ant-seeds', 'doubao', { source: 'search' }],
  ['adun-cloud-en', 'guoguo', { source: 'list' }],
  ['maps', 'doubao', { source: 'scan' }],
];

/**
 * The Chinese texts are also the keys by which `said` finds the English ones. A text changed here
 * needs the same change in `texts.ts`, or an English family gets it in Chinese.
 */
interface SampleList {
  title: string;
  about?: string;
  /** The books, some of them with a note. */
  books: [key: string, why?: string][];
  followers?: SampleChild[];
}

const LISTS: SampleList[] = [
  {
    title: '果果的睡前书',
    books: [
      ['adun-awake', '连读三晚都要这本'],
      ['night-market'],
      ['thunder', '打雷天一定要拿出来'],
      ['buses'],
      ['lamps'],
    ],
    followers: ['guoguo'],
  },
  {
    title: '寒假带去奶奶家',
    about: '行李箱只装得下八本。',
    books: [
      ['lane-neighbour', '火车上读'],
      ['bean-jelly'],
      ['garden', '奶奶会想看'],
      ['ducks'],
      ['flap-hat', '给团子'],
      ['buttons'],
      ['summer-poems'],
      ['tea-road', '图书馆的，记得还'],
    ],
  },
  {
    title: '豆包想一个人读的',
    books: [
      ['bean-launch'],
      ['bean-jelly'],
      ['bean-homework'],
      ['lane-stair'],
      ['dock-dragon', '过年买给他'],
      ['class-vote'],
    ],
    followers: ['doubao'],
  },
  {
    title: '下雨天，哪儿也不去',
    books: [['umbrellas'], ['weather-drizzle'], ['pip-puddle'], ['ant-rain'], ['noodles']],
  },
  {
    title: '团子咬过的书',
    books: [['flap-hat'], ['flap-bowl'], ['flap-socks', '角都圆了'], ['tractors']],
  },
];

const FOLLOWED = [
  ['guoguo', { zh: 'calm-nights', en: 'english-first-steps' }],
  ['doubao', { zh: 'grade-two', en: 'english-chapters' }],
] as const;

export function fillLists({ lang, add, ago, bookId, roll }: Filler): void {
  for (const [book, child, more] of WISHES) {
    const wish = { book_id: bookId(book), child_id: childId(child), source: 'detail' };
    // `more` is spread last so that it can replace the defaults: 'maps' ends up with the source
    // 'scan', not 'detail'. The dice put each wish 2 to 31 days back.
    add('wishlist', { ...wish, created_at: ago(2 + roll(30)), ...more });
  }
  for (const [child, list] of FOLLOWED) {
    // The id is derived from the text alone, such as `list:grade-two` for doubao in a Chinese
    // family.
    const follow = { child_id: childId(child), list_id: idOf(`list:${list[lang]}`) };
    add('list_follows', { ...follow, position: 1000 });
    add('list_stars', { list_id: follow.list_id, created_by: personId('mum') });
  }
  LISTS.forEach(({ title, about, books, followers = [] }, no) => {
    const list_id = add('book_lists', {
      kind: 'family',
      title,
      description: about ?? null,
      sort_key: 0,
      created_by: personId('mum'),
      created_at: ago(20 + 20 * no),
    });
    // Positions run 1000, 2000, 3000 in the order of the array, and a book without a note gets
    // null.
    books.forEach(([key, note = null], at) =>
      add('book_list_items', { list_id, book_id: bookId(key), note, position: (at + 1) * 1000 }),
    );
    for (const child of followers) {
      // 2000 places it after the list that the same child follows at 1000.
      add('list_follows', { child_id: childId(child), list_id, position: 2000 });
    }
  });
  // Most books of this list are Chinese.
  if (lang === 'zh') {
    add('list_stars', { list_id: idOf('list:moon-bay'), created_by: personId('mum') });
  }
}
