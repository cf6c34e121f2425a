/*
 * Checks in tables how a text is cut into blocks and bold spans, how long it takes to read, and
 * how the help search and the mark of an answer behave.
 */
import { answerHash } from '../help/faq-votes';
import { faqMatches } from '../help/faq';
import { boldSpans, parseBlocks, readMinutes } from './blocks';

test.each([
  ['## Why\r\n\r\n> so\n\n \n\n## How', ['h Why 1', 'quote so', 'h How 2']],
  ['# One\n\n### Three\n\n##Two\n\n##', ['p # One', 'p ### Three', 'p ##Two', 'p ##']],
  ['> first\nsecond\n>third', ['quote first\nsecond\nthird']],
  ['![ A ](/covers/a.webp)\n\n![](https://a.b/c)', ['img /covers/a.webp A', 'img https://a.b/c ']],
  ['![x](http://a.b/c)\n\nsee ![x](/covers/a)', ['p ![x](http://a.b/c)', 'p see ![x](/covers/a)']],
  ['\n \n', []],
])('the blocks of %j', (source, expected) => {
  // Joins the kind and the other values in the order in which `parseBlocks` writes them. A picture
  // without a caption therefore ends in a space.
  const told = parseBlocks(source).map(({ kind, ...rest }) =>
    [kind, ...Object.values(rest)].join(' '),
  );
  expect(told).toEqual(expected);
});

// Bold parts stand at odd places, so a text that starts in bold begins with an empty part.
test('bold words stand in pairs of signs; one alone shows as typed', () => {
  expect(boldSpans('**A** and **B**!')).toEqual(['', 'A', ' and ', 'B', '!']);
  expect(boldSpans('**A and *B*')).toEqual(['**A and *B*']);
});

// 599 signs make 1.4975 minutes and round to 1, 600 make 1.5 and give 2, 1000 make 2.5 and give 3,
// and none still counts as 1.
test('pictures take no time to read', () => {
  const times = [599, 600, 1000, 0].map((count) =>
    readMinutes(`![a](/b)\n\n${'字'.repeat(count)}`),
  );
  expect(times).toEqual([1, 2, 3, 1]);
});

test.each([
  ['BOX shelf', true],
  ['box missing', false],
  ['   ', true],
  ['covers', false],
  ['caption', true],
])('a search for "%s" finds the answer: %s', (search, found) => {
  // The word "covers" stands only in the picture's path and must not be found, while its caption
  // must.
  const item = { q: 'Where is my box set?', a: 'On the **shelf**.\n\n![caption](/covers/a.webp)' };
  expect(faqMatches(item, search)).toBe(found);
});

test.each([
  ['', '45h'],
  ['abc', '3772q3'],
])('the mark of %j', (text, hash) => expect(answerHash(text)).toBe(hash));
