/*
 * Checks the helpers that read, order and print a word and its meanings. They are called with
 * literal values and compared by what they return, so no store, service or setup is needed.
 */
import {
  compactSenses,
  detectWordLang,
  displaySenses,
  matchLine,
  normalizeWord,
  orderedSenses,
  phoneticText,
  posLabel,
} from './senses';

// One Han character is enough for 'zh', even after Latin letters. English allows a letter and up
// to 40 more characters, so 42 fail; a leading digit or an é fails too.
test.each([
  ['猫', 'zh'],
  ['字'.repeat(16), 'zh'],
  ['字'.repeat(17), null],
  ['ab猫', 'zh'],
  [' merry-go-round ', 'en'],
  ['don’t give up', 'en'],
  ['x'.repeat(42), null],
  ['3rd', null],
  ['café', null],
  [' ', null],
])('%s is a word in %s', (text, lang) => expect(detectWordLang(text)).toBe(lang));

test('a word is kept in one form', () => {
  expect(normalizeWord('  Give  UP ')).toBe('give up');
  // Without a language the spaces are still collapsed, but the capitals stay.
  expect(normalizeWord('Give  UP', null)).toBe('Give UP');
});

test('the meaning that fits comes first', () => {
  const senses = ['a', 'b', 'c'];
  // A pick is an index: 2 moves 'c' to the front, while 3 lies outside the list and changes
  // nothing.
  expect([2, 0, 3, null].map((pick) => orderedSenses(senses, pick).join(''))).toEqual([
    'cab',
    'abc',
    'abc',
    'abc',
  ]);
});

test('meanings are told in the user’s language, else in the other', () => {
  const senses = [
    { pos: 'n', zh: '船', en: 'a boat' },
    { pos: 'v', zh: null, en: 'to row' },
    { pos: 'odd', zh: null, en: 'a row' },
  ];
  expect(compactSenses({ senses }, 'en', 'en')).toBe('n. a boat · v. to row');
  expect(compactSenses({ senses }, 'zh', 'en')).toBe('n. 船');
  // Neither of these two has a Chinese gloss, so both are kept.
  expect(displaySenses(senses.slice(1), 'zh')).toHaveLength(2);
  expect(compactSenses({ senses: [], meaning_zh: '水坑' }, 'en', 'en')).toBe('水坑');
  expect(compactSenses({ senses: null }, 'en', 'en')).toBeNull();
  expect(posLabel('fig', 'en', 'zh')).toBe('fig.');
  // Plain objects inherit `constructor`, so this passes only if labels are looked up among own
  // keys.
  expect(posLabel('constructor', 'en', 'en')).toBeNull();
});

test('how a word is said stands between slashes in English only', () => {
  expect([
    phoneticText('/hú dié/', 'zh'),
    phoneticText('kæt', 'en'),
    phoneticText(' ', 'en'),
  ]).toEqual(['hú dié', '/kæt/', null]);
});

test('the first line that holds the word', () => {
  const lines = ['No', 'An Apple pie', 'apple'].map((text) => ({ text }));
  expect(matchLine(lines, ' apple ')?.text).toBe('An Apple pie');
  expect([matchLine(lines, ''), matchLine(lines, 'pear')]).toEqual([null, null]);
});
