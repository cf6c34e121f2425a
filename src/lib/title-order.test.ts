/*
 * Checks the sort keys and letters of titles, the pinyin table behind them, and the shuffle.
 */
import { CJK_INITIALS } from './pinyin-initials';
import { nextSeed, sectionOf, shuffleRank, titleKey } from './title-order';

// An article goes only when a space follows, and only once: 'A' stays, and 'The The' keeps its
// second word.
test.each([
  ['The Red Kite', 'REDKITE', 'R'],
  ['“The Owl”', 'OWL', 'O'],
  ['An apple a day', 'APPLEADAY', 'A'],
  ['Anna', 'ANNA', 'A'],
  ['A', 'A', 'A'],
  ['The The', 'THE', 'T'],
  ['Élan', 'ELAN', 'E'],
  ['Ωmega', '#MEGA', '#'],
  ['123 Go!', '123GO', '#'],
  ['?!', '', '#'],
  ['《三只小猪》', 'SZXZ', 'S'],
  ['长颈鹿不会跳舞', 'CJLBHTW', 'C'],
  ['Ｗｈａｌｅ ２', 'WHALE2', 'W'],
])('%s stands under its letter', (title, key, section) => {
  expect(titleKey(title)).toBe(key);
  expect(sectionOf(key)).toBe(section);
});

test('every character of the table has its letter', () => {
  // `keyOf` finds a letter by its offset in the table, so a missing one would shift all behind it.
  expect(CJK_INITIALS).toMatch(/^[A-Z]{20992}$/);
});

test('the shuffle is the known hash over the known sequence of seeds', () => {
  expect([shuffleRank('', 0), shuffleRank('a', 0)]).toEqual([2_166_136_261, 3_826_002_220]);
  expect(shuffleRank('a', 7)).not.toBe(shuffleRank('a', 0));
  expect([nextSeed(0), nextSeed(12_345)]).toEqual([12_345, 1_406_932_606]);
});
