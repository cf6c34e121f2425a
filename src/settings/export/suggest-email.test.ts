/*
 * Checks which mistyped mail domains bring a suggestion and how the distance between two words is
 * counted.
 */
import { distance, suggestEmail } from './suggest-email';

// "hotmali.con" is two steps from its provider, a swap and a wrong letter, which a long domain
// allows. "q1.con" is also two steps from "qq.com", but a short one allows just one.
test.each([
  ['Mum.Lin@gmial.com', 'Mum.Lin@gmail.com'],
  ['a@qq.con', 'a@qq.com'],
  ['a@hotmali.con', 'a@hotmail.com'],
  ['a@q1.con', null],
  ['a@GMAIL.com', null],
  ['a@school.edu', null],
  ['a@qq', null],
  ['@gmial.com', null],
  ['gmial.com', null],
])('%s is probably %s', (typed, meant) => {
  expect(suggestEmail(typed)).toBe(meant);
});

// Going from "ca" over "ac" to "abc" would take two steps, but it puts a letter between the
// swapped pair, so the count is 3.
test('two letters that are swapped count once, and are not edited again', () => {
  expect(distance('ab', 'ba')).toBe(1);
  expect(distance('ca', 'abc')).toBe(3);
});
