/*
 * Checks both directions of a share link and what goes on a share card. `bookShareUrl` builds a
 * link from a book, its set and a signature, and `parseShareLink` reads the ISBN and volume back
 * without looking at the signature. The fixtures below are shared by the link tests.
 */
import { SITE_URL } from '@/constants/site';

import { normalizeInsight } from './insight';
import { bookShareUrl, canShareBook, parseShareLink, shareAbilities } from './share-links';

const isbn = '9787123456784';
const signature = 'abc_DEF-123';
const single = { isbn, kind: 'single', volume_no: 4 };
/**
 * Its own ISBN is valid too, so the rows show that a volume's link takes the ISBN from its set or
 * is not made at all.
 */
const volume = { isbn: '9787000000000', kind: 'volume', volume_no: 3 };

// None of the expected paths has `&r=gl`, so the rows with a link hold only where `REGION` is
// 'cn'.
test.each([
  ['a book', single, null, signature, 'zh', `/b?b=${isbn}&s=${signature}`],
  ['a book in English', single, null, signature, 'en', `/b?b=${isbn}&s=${signature}&lang=en`],
  ['a volume', volume, { isbn }, signature, 'zh', `/b?b=${isbn}&v=3&s=${signature}`],
  ['a volume of an unknown set', volume, null, signature, 'zh', ''],
  ['a journal', { isbn: '9771234567898' }, null, signature, 'zh', ''],
  ['a short signature', single, null, 'abcdefg', 'zh', ''],
  ['a foreign signature', single, null, 'abcdefgh+', 'zh', ''],
])('the link of %s', (_, book, set, sign, lang, path) => {
  expect(bookShareUrl(book, set, sign, lang)).toBe(`${SITE_URL}${path}`);
});

test.each([
  [`${SITE_URL}/b?b=${isbn}&v=2&s=x`, { isbn, volume: 2 }],
  [`${SITE_URL.replace('https://', 'HTTP://WWW.')}/?isbn=${isbn}#v=3`, { isbn, volume: 3 }],
  [`wrenfold://b?b=${isbn}&v=2.5`, { isbn, volume: null }],
  [`/b?x=%E0%A4%A&b=${isbn}`, { isbn, volume: null }],
  [`https://other.example/b?b=${isbn}`, null],
  [`${SITE_URL}.evil.example/b?b=${isbn}`, null],
  [`${SITE_URL}/?setup=child`, null],
  [isbn, null],
])('reading %s', (link, target) => {
  expect(parseShareLink(link)).toEqual(target);
});

test('what may be shared, and which abilities go on the card', () => {
  expect(canShareBook({ title: '待识别' })).toBe(false);
  expect(canShareBook({ title: '小熊', audience: 'restricted' })).toBe(false);
  expect(canShareBook({ title: '小熊', audience: 'adult' })).toBe(true);
  // `social` falls below the minimum of 2. The two threes come first, and `art` ties with
  // `science` at 2 but stands behind it, so the cut at three drops it.
  const abilities = Object.entries({ language: 3, social: 1, science: 2, art: 2, health: 3 });
  const insight = normalizeInsight({
    abilities: abilities.map(([key, score]) => ({ key, score })),
  });
  expect(shareAbilities(insight)).toEqual(['language', 'health', 'science']);
});
