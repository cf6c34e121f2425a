/*
 * Checks the keys by which two records count as one work. Titles need equal keys, while of two
 * author keys one must contain the other.
 */
import { normAuthor, normWork, sameWork } from './same-work';

// 文图 keeps its ending, since a role is cut off only behind two or more characters.
test.each([
  ['[英] 王小明 著', '王小明'],
  ['（日）王小明等编著', '王小明'],
  ['文图', '文图'],
  ['Anderson and Mary WITH Bob', 'andersonmarybob'],
  ['王小明（一位住在很远很远的地方的作者）', '王小明一位住在很远很远的地方的作者'],
  [null, ''],
])('the author key of %s', (author, key) => {
  expect(normAuthor(author)).toBe(key);
});

test.each([
  ['चाँद', 'चांद', true],
  ['\u0958\u0932\u092e', 'कलम', true],
  ['दादा', 'दादी', false],
  ['ป่า', 'ป้า', false],
  ['দাদা।', 'দাদা', true],
  ['שָׁלוֹם', 'שלום', true],
  ['كِتَاب', 'كتاب', true],
  ['École', 'E\u0301cole', true],
  ['❤️', '❤', true],
  ['?', '？ ', true],
  ['?', '🐶', false],
])('the titles %s and %s have one key: %s', (one, other, same) => {
  expect(normWork(one) === normWork(other)).toBe(same);
});

// A missing author has an empty key, which matches nobody, so equal titles alone aren't enough.
test.each([
  ['Ｇood Night, Moon!', '[美] 玛丽 文', 'good night moon', '玛丽', true],
  ['晚安，月亮', '玛丽, 克莱门', '晚安月亮', '克莱门', true],
  ['晚安，月亮', '玛丽', '晚安月亮', null, false],
  ['！', '玛丽', '？', '玛丽', false],
])('%s by %s and %s by %s', (titleA, authorA, titleB, authorB, same) => {
  expect(sameWork(titleA, authorA, titleB, authorB)).toBe(same);
});
