/*
 * Checks the local search from the typed query to the match. A query is split into tokens, whose
 * flags decide whether a text must contain them anywhere, at a word's beginning or as a whole
 * word. Queries and names pass through the same search form, so most cases pair two spellings that
 * should meet there, or two that must stay apart.
 */
import { matchesTokens, normalizedQuery, searchForm, searchTokens } from './search-tokens';

const finds = (query: string, ...fields: (string | null)[]) =>
  matchesTokens(searchTokens(query), fields);

// Each token is listed as text, `word` and `whole`. The accents are gone before the length is
// measured, so été becomes a whole word of three letters, while `--` has no letter or digit and is
// no word.
test.each([
  [
    '  The   CAT ',
    [
      ['the', true, true],
      ['cat', true, true],
    ],
  ],
  ['三只小猪', [['三只小猪', false, false]]],
  ['hungry', [['hungry', true, false]]],
  ['x-men', [['x-men', true, false]]],
  ['été', [['ete', true, true]]],
  ['--', [['--', false, false]]],
  ['   ', []],
])('“%s” is split', (query, tokens) => {
  expect(searchTokens(query).map(({ text, word, whole }) => [text, word, whole])).toEqual(tokens);
});

test('a long query is judged by its first six words', () => {
  // The text lacks g and h, but these are cut off before the matching.
  expect(finds('a b c d e f g h', 'a b c d e f')).toBe(true);
});

// In "Catnap and the cat", the first hit fails because a letter follows it, and the search goes on
// to the second. A name with an apostrophe is also kept without it, which is how "charlottes web"
// is found. Ten digits become thirteen, and two or five digits of a price are dropped, before an
// ISBN is compared.
test.each([
  ['cat', 'The Cat Who Sang', true],
  ['cat', 'Catalogue of Cats', false],
  ['cat', 'Catnap and the cat', true],
  ['hung', 'Hungry Bears', true],
  ['hung', 'Unhung', false],
  ['小猪', '三只小猪', true],
  ["grandpa's", 'My Grandpa’s Left Pocket', true],
  ['Grandpa’s', "My Grandpa's Left Pocket", true],
  ['“stop”', '"Stop" Said the Owl', true],
  ['吃饭啦,小碗', '吃饭啦，小碗', true],
  ['《阿墩不想搬家》', '阿墩不想搬家', true],
  ['polar', '《Brown Bear》《Polar Bear》', true],
  ['ｃａｔ', 'Catalogue of Cats', false],
  ['晚安大猩猩', '晚安，大猩猩', true],
  ['安东尼布朗', '我爸爸 安东尼·布朗', true],
  ['DK博物馆', 'DK 博物馆', true],
  ['大猩猩晚安', '晚安，大猩猩', false],
  ['、', '晚安，大猩猩', false],
  ['ecole', 'À l’école', true],
  ['école', 'Ecole', true],
  ['frog and toad', 'Frog & Toad', true],
  ['Frog & Toad', 'Frog and Toad', true],
  ['1 and 2', 'Parts 1&2', true],
  ['猫狗', '猫&狗', true],
  ['Goodnight moon.', 'Goodnight Moon', true],
  ['where’s Spot?', "Where's Spot", true],
  ['good\u00adnight\u200b', 'Goodnight Moon', true],
  ['coeur', 'Un Cœur simple', true],
  ['cœur', 'Coeur', true],
  ['strasse', 'Die kleine Straße', true],
  ['charlottes web', 'Charlotte’s Web', true],
  ['dad', 'Dad’s Shoes', true],
  ['dad´s', "Dad's Shoes", true],
  ['Ежик', 'Ёжик в тумане', true],
  ['замо́к', 'Замок', true],
  ['мои', 'Мой дом', false],
  ['αλικη', 'Η Αλίκη στη χώρα των θαυμάτων', true],
  ['ΜΥΘΟΣ', 'Ο μύθος', true],
  ['isik', 'IŞIK', true],
  ['ışık', 'Işık', true],
  ['istanbul', 'İstanbul', true],
  ['احمد', 'أَحْمَد', true],
  ['מה קרה', 'מָה קָרָה', true],
  ['かき', 'かぎ', false],
  ['0-06-443017-0', '9780064430173', true],
  ['978 0 06 443017 3', '9780064430173', true],
  ['ISBN-13: 978-0-06-443017-3', '9780064430173', true],
  ['ISBN 0064430170', '9780064430173', true],
  ['۹۷۸۰۰۶۴۴۳۰۱۷۳', '9780064430173', true],
  ['978006443017351099', '9780064430173', true],
  ['978006443017305', '9780064430173', true],
])('“%s” in “%s”: %s', (query, title, found) => {
  expect(finds(query, title)).toBe(found);
});

// Each word may be in a different text, and null texts are skipped. A query without words matches
// everything, even a record without texts.
test('every word is found, in whichever text', () => {
  expect(finds('cat smith', 'Cat Tales', null, 'Anna Smith')).toBe(true);
  expect(finds('cat jones', 'Cat Tales', null, 'Anna Smith')).toBe(false);
  expect(finds('', null)).toBe(true);
  expect(finds('cat', null)).toBe(false);
});

test('the next key that is typed works out no title again', () => {
  const titles = Array.from({ length: 100 }, (_, no) => `晚安，${no}`);
  const search = (query: string) => {
    const tokens = searchTokens(query);
    return titles.filter((title) => matchesTokens(tokens, [title])).length;
  };
  // This fills the memory of names with all 100 titles, so it must run before the spy starts to
  // count.
  search('晚安大');
  const works = jest.spyOn(String.prototype, 'normalize');
  // The titles with 9 and with 90 to 99 contain the typed characters once their comma is left out.
  expect(search('晚安9')).toBe(11);
  // Only the query itself may still be normalized; working out the titles again would take at
  // least 100 calls.
  expect(works.mock.calls.length).toBeLessThan(5);
  works.mockRestore();
});

test('a title with its marks has the form of one without', () => {
  expect(searchForm('《Brown Bear》：“Polar” Bear')).toBe(searchForm('Brown Bear : Polar Bear'));
});

test('one search has one form', () => {
  expect(normalizedQuery('  Ｄｒａｇｏｎ   TALES ')).toBe('dragon tales');
});
