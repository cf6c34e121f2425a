import { idOf } from '../catalogue/books';
import { type Values } from '../sync/rows';
import { childId, personId, type SampleChild } from './cast';
import { type Filler } from './filler';

const WISHES: [book: string, child: SampleChild, more?: Values][] = [
  ['dock-dragon', 'doubao', { review_status: 'pending' }],
  ['bridge-girl', 'doubao'],
  ['folded-sea', 'guoguo'],
  ['lamps', 'guoguo', { note: '生日礼物' }],
];

const LISTS = [
  {
    title: '果果的睡前书',
    months: 57,
    books: ['adun-awake', 'night-market', 'thunder', 'buses', 'lamps'],
  },
  {
    title: '寒假带去奶奶家',
    months: 84,
    books: ['lane-neighbour', 'bean-jelly', 'garden', 'ducks', 'flap-hat'],
  },
];

const FOLLOWED = [
  ['guoguo', 'calm-nights'],
  ['doubao', 'grade-two'],
] as const;

export function fillLists({ add, ago, roll }: Filler): void {
  for (const [book, child, more] of WISHES) {
    const wish = { book_id: idOf(book), child_id: childId(child), source: 'detail' };
    add('wishlist', { ...wish, created_at: ago(2 + roll(30)), ...more });
  }
  for (const { title, months, books } of LISTS) {
    const list_id = add('book_lists', {
      kind: 'family',
      title,
      sort_key: 0,
      created_by: personId('mum'),
      age_min_months: months - 12,
      age_max_months: months + 24,
      created_at: ago(40),
    });
    books.forEach((key, at) =>
      add('book_list_items', { list_id, book_id: idOf(key), position: (at + 1) * 1000 }),
    );
  }
  add('list_stars', { list_id: idOf('list:moon-bay'), created_by: personId('mum') });
  for (const [child, list] of FOLLOWED) {
    const follow = { child_id: childId(child), list_id: idOf(`list:${list}`) };
    add('list_follows', { ...follow, position: 1000 });
  }
}
