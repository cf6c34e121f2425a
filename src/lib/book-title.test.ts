/*
 * Pins how a title tells that it names a set and how many volumes it has, and which title counts
 * as unidentified.
 */
import { isUnidentified, looksLikeSetTitle, setSizeFromTitle } from './book-title';

// The two answers can differ: a size is read from at most two digits and must be 2 or more, so
// “100册” and “全1册” are sets of unknown size.
test.each([
  ['小熊宝宝（上下册）', 2, true],
  ['神奇校车 上中下', 3, true],
  ['神奇校车 全12册', 12, true],
  ['共 5 本', 5, true],
  ['12册礼盒', 12, true],
  ['第3册', null, false],
  ['第 3 册', null, false],
  ['100册', null, true],
  ['全1册', null, true],
  ['3本书的故事', null, false],
  ['The Boxed Set', null, true],
  ['Five Stories: a 5-Book adventure', null, true],
  ['3 books', null, true],
  ['2 books in one', null, false],
  ['2 books in onedin', null, true],
  ['A book set for the bath', null, true],
  ['The Complete Collection', null, true],
  ['Recollections', null, false],
  ['', null, false],
])('the size of the set in "%s"', (title, size, isSet) => {
  expect([setSizeFromTitle(title), looksLikeSetTitle(title)]).toEqual([size, isSet]);
});

test('only the exact placeholder is an unidentified book', () => {
  expect(isUnidentified({ title: '待识别' })).toBe(true);
  expect(isUnidentified({ title: ' 待识别 ' })).toBe(false);
});
