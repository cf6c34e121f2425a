import { ENTRIES, idOf } from '../catalogue/books';
import { READS } from './cast';
import { type Filler } from './filler';

export const WISHED = ['dock-dragon', 'folded-sea', 'bridge-girl', 'lamps'];
const BORROWED = ['maps', 'winter-bees', 'tea-road'];
const AWAY = { returned: ['loaf', 'stone'], given: ['weather-sun'] };
const ELSEWHERE = [...WISHED, ...AWAY.returned, ...AWAY.given, 'baleine', 'well-library'];

export const PLACES = {
  living: { name: '客厅大书柜', wood: '#b98a5a' },
  room: { name: '孩子房矮柜', wood: '#d9b98c' },
  bed: { name: '床头篮子', wood: '#a5784d' },
};
export type Place = keyof typeof PLACES;

export const placeId = (place: Place) => idOf(`sample:${place}`);
const LIBRARY = idOf('sample:library');

const shelf = ENTRIES.filter(({ members }) => !members)
  .map(({ key }) => key)
  .filter((key) => ![...ELSEWHERE, 'ant-seeds'].includes(key));

const BY_THE_BED = [...READS.guoguo.slice(0, 5), ...READS.tuanzi.slice(0, 3)];
const isLow = (key: string) => /^(adun|flap|pip|weather|garden|bean|ant)/.test(key);

function placeOf(key: string): Place | null {
  if (BORROWED.includes(key)) return null;
  if (BY_THE_BED.includes(key)) return 'bed';
  return isLow(key) ? 'room' : 'living';
}

export const booksAt = (place: Place): string[] =>
  place === 'bed' ? BY_THE_BED : shelf.filter((key) => placeOf(key) === place);

export function fillShelf({ add, ago, roll }: Filler): void {
  add(
    'book_locations',
    { name: '区图书馆少儿馆', kind: 'lender', created_at: ago(200) },
    { id: LIBRARY },
  );
  shelf.forEach((key, at) => {
    const place = placeOf(key);
    const location_id = place ? placeId(place) : LIBRARY;
    add('family_books', {
      book_id: idOf(key),
      location_id,
      created_at: ago(3 + ((at * 37) % 330)),
    });
  });
  for (const [reason, keys] of Object.entries(AWAY)) {
    for (const key of keys) {
      const left = {
        book_id: idOf(key),
        location_id: reason === 'returned' ? LIBRARY : null,
        away_reason: reason,
        away_at: ago(12 + roll(20)),
        created_at: ago(90),
      };
      add('family_books', left, { deleted: true });
    }
  }
}
