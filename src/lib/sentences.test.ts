/*
 * Checks how a text is shortened, `firstSentence` by its length and `wholeSummary` by its width.
 */
import { firstSentence, wholeSummary } from './sentences';

test.each([
  ['小熊睡了。第二天他醒了。', '小熊睡了。'],
  ['Dr. Bear met J. Fox. They sang.', 'Dr. Bear met J. Fox.'],
  ['Wait... what? No.', 'Wait... what?'],
  ['He said “Go home!” Then he left.', 'He said “Go home!”'],
  ['She said "Go." Then she left.', 'She said "Go."'],
  ['Version 2.5 is out. Yes.', 'Version 2.5 is out.'],
  ['x'.repeat(120), `${'x'.repeat(89)}…`],
  [`${'x'.repeat(88)}🐛${'x'.repeat(30)}`, `${'x'.repeat(88)}…`],
  ['  ', null],
])('the first sentence of %s', (text, sentence) => {
  expect(firstSentence(text)).toBe(sentence);
});

test('a summary is cut between sentences where it can be', () => {
  // Each sentence is 49 × 3 + 3 = 150 wide, so four fill the limit of 600 exactly. Without an end
  // mark, 199 characters take 597 and leave 3 for the ellipsis.
  const sentence = `${'熊'.repeat(49)}。`;
  expect(wholeSummary(sentence.repeat(5))).toBe(sentence.repeat(4));
  expect(wholeSummary('熊'.repeat(250))).toBe(`${'熊'.repeat(199)}…`);
  expect(wholeSummary(' a \n b ')).toBe('a b');
});
