import { unbroken } from './unbroken';

/** The pieces between which a line may end. */
const pieces = (text: string) =>
  unbroken(text)
    .split(/ |(?<=[-–])(?!\u2060)/)
    .map((piece) => piece.replaceAll('\u00a0', ' ').replaceAll('\u2060', ''));

test.each([
  ['8 books · Ages 7–9 · 8 at home', ['8 books ·', 'Ages 7–9 ·', '8 at home']],
  [
    'Found in a search · ages 4–8, a good fit',
    ['Found', 'in', 'a', 'search ·', 'ages 4–8,', 'a', 'good', 'fit'],
  ],
  ['Today 20:15 · to Maximilian-Alexander', ['Today 20:15 ·', 'to', 'Maximilian-Alexander']],
  ['20 分钟 · 读给Maximilian-Alexander', ['20 分钟 ·', '读给Maximilian-Alexander']],
  // A name that is longer than a line may have to break. So may a text without dots, which may
  // stand in a narrow place.
  [
    'On the shelf: “Gute-Nacht-Geschichten”',
    ['On', 'the', 'shelf:', '“Gute-', 'Nacht-', 'Geschichten”'],
  ],
  ['Night explorer', ['Night', 'explorer']],
])('where the lines of %s may end', (text, expected) => {
  expect(pieces(text)).toEqual(expected);
});
