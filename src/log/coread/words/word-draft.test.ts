/*
 * Checks which line goes with a word being marked, what ends up in its entry, and what remains for
 * the next word. The drafts are built from EMPTY_WORD and one photographed page with three lines
 * and two other words, so each test states only what differs.
 */
import {
  alsoOnPage,
  changed,
  EMPTY_WORD,
  entryOf,
  lineOf,
  nextWord,
  type WordDraft,
} from './word-draft';

const lines = ['A cat sat.', 'An apple fell.', 'The end.'].map((text) => ({ text, trans: null }));
const photo = {
  uri: 'file',
  photo_url: '/p.jpg',
  lines,
  word: '',
  found: null,
  others: ['apple', 'cat'].map((word) => ({ word, lang: 'en', sentence: null })),
};
/**
 * The page is part of each draft unless the change replaces it, as `photo: null` does.
 */
const draft = (change: Partial<WordDraft>): WordDraft => ({ ...EMPTY_WORD, photo, ...change });

test('the line follows the word while it is being typed, and what the user chose stays', () => {
  const typed = ['a', 'ap', 'apx'].map((word) => lineOf(draft({ word })).text);
  expect(typed).toEqual(['A cat sat.', 'An apple fell.', '']);
  // toBe asks for the very object the user chose, not a line matched again with equal text.
  const line = { text: 'My own', trans: null };
  expect(lineOf(draft({ word: 'apple', line }))).toBe(line);

  // An emptied line is an object with empty text, not null, so lineOf still returns it. Naming
  // `word` or `photo` in a change resets it to null, even if the photo is the same one.
  const emptied = changed(draft({ word: 'apple', line }), { line: { text: '', trans: null } });
  expect(lineOf(emptied).text).toBe('');
  expect(lineOf(changed(emptied, { page: '7' })).text).toBe('');
  expect(lineOf(changed(emptied, { photo })).text).toBe('An apple fell.');
  expect(lineOf(changed(emptied, { word: 'cat' })).text).toBe('A cat sat.');
});

test('the line that the service found belongs to the word it was asked for', () => {
  // The page holds this line without a translation, so getting `found` itself proves that it goes
  // before a match on the page.
  const found = { text: 'The end.', trans: '完' };
  const asked = { ...photo, word: 'End', found };
  expect(lineOf(draft({ word: 'end', photo: asked }))).toBe(found);
  expect(lineOf(draft({ word: 'cat', photo: asked })).text).toBe('A cat sat.');
});

test('an offered word brings its line and meaning until another is typed', () => {
  const picked = { word: 'Apple', sentence: 'An apple fell.', meaning_zh: '苹果' };
  // Without a photo the line can only come from the picked word, which "apple" matches despite the
  // capital.
  const offered = draft({ word: 'apple', page: '0012', picked, photo: null });
  expect(entryOf(offered, null, 0)).toMatchObject({
    line: { text: 'An apple fell.' },
    page_no: 12,
    known: { senses: [{ zh: '苹果' }], pick: 0 },
  });
  // "pear" no longer matches the picked word, so the answer is used, with the chosen sense 1 in
  // place of its own 0.
  const answer = { word: 'pear', lang: 'en', phonetic: null, senses: [{}, {}], pick: 0 };
  const other = entryOf({ ...offered, word: 'pear' }, { ...answer, source: 'dict' }, 1);
  expect(other).toMatchObject({ line: null, known: { pick: 1 } });
});

test('the page stays for its other words, its number does not', () => {
  // Marking "Apple" removes "apple" and leaves "cat"; once that is marked too, the page has
  // nothing to offer and goes.
  const next = nextWord(draft({ word: 'apple', page: '7' }), 'Apple');
  expect(next).toMatchObject({ word: '', page: '', photo: { others: [{ word: 'cat' }] } });
  expect(nextWord(next, 'cat').photo).toBeNull();
  expect(alsoOnPage(draft({}), new Set(['cat']), [{ word: 'Apple' }])).toEqual([]);
});
