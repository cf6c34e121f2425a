import { ENTRIES, idOf } from '../catalogue/books';
import { bookcaseId, seenAt } from './bookcases';
import { type Filler } from './filler';

export const WISHED = ['dock-dragon', 'folded-sea', 'bridge-girl', 'lamps', 'adun-cloud-en'];

/**
 * The family's lenders, with the books that are at home now, and those that went back so many days
 * ago.
 */
const LENDERS = [
  {
    name: '区图书馆少儿馆',
    borrowed: ['maps', 'winter-bees'],
    returned: { 9: ['loaf', 'stone'], 30: ['slow-train', 'pocket-poems', 'class-vote'] },
  },
  { name: '小满家', borrowed: ['tea-road'], returned: {} },
];
const GIVEN = 'weather-sun';
const RETURNED = LENDERS.flatMap(({ returned }) => Object.values(returned).flat());
const ELSEWHERE = [...WISHED, ...RETURNED, GIVEN, 'baleine', 'well-library', 'ant-seeds'];

const isLow = (key: string) => /^(adun|flap|pip|weather|garden|bean|ant)/.test(key);

export function fillShelf({ lang, add, ago }: Filler): void {
  const lenderOf = new Map<string, string>();
  LENDERS.forEach(({ name, borrowed, returned }, at) => {
    const lender = add('book_locations', { name, kind: 'lender', created_at: ago(200 - at) });
    for (const key of borrowed) lenderOf.set(key, lender);
    for (const [days, keys] of Object.entries(returned)) {
      for (const key of keys) {
        const left = {
          book_id: idOf(key),
          location_id: lender,
          away_reason: 'returned',
          away_at: ago(Number(days)),
          created_at: ago(90),
        };
        add('family_books', left, { deleted: true });
      }
    }
  });
  const given = { away_reason: 'given', away_at: ago(18), created_at: ago(90) };
  add('family_books', { book_id: idOf(GIVEN), ...given }, { deleted: true });

  // An English family doesn't have these two. One is wordless and one bilingual, so its plans would
  // choose them, but both have Chinese titles.
  const elsewhere = lang === 'en' ? [...ELSEWHERE, 'red-thread', 'moon-cat'] : ELSEWHERE;
  const shelf = ENTRIES.filter(({ key, members }) => !members && !elsewhere.includes(key));
  shelf.forEach(({ key, lang: speaks }, at) => {
    // The shelf shows the newest books first. At an English family's, these are the English ones.
    const days = lang === 'en' && speaks !== 'en' ? 380 : 3 + ((at * 37) % 330);
    const place = seenAt(key) ?? bookcaseId(isLow(key) ? 'room' : 'living');
    add('family_books', {
      book_id: idOf(key),
      location_id: lenderOf.get(key) ?? place,
      created_at: ago(days),
    });
  });
}
