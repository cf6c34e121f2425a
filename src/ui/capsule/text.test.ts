/*
 * Checks the capsule's text helpers on fixed examples: the typing steps from one label to another,
 * the shortening of lines and notices, and the font size of long actions. Widths are estimates in
 * points, so the expected cuts depend on them.
 */
import { fitNotice, fitOneLine, labelSize, lineRoom, lineWidth } from './fit-one-line';
import { nextTyped } from './typing';

// From "Scan books", five letters are deleted down to "Scan " and six are typed, which makes 11
// steps. The fox and the owl share their first UTF-16 half, yet must be swapped whole.
test.each([
  ['Scan books', 'Scan a book', 'Scan ', 11],
  ['', 'Done', '', 4],
  ['小狐狸🦊', '小狐狸🦉来了', '小狐狸', 4],
  ['Ada 👧', 'Ada 👧 reads', 'Ada 👧', 6],
])('from "%s" to "%s" back to "%s", never through half an emoji', (from, to, shared, steps) => {
  // The limit of 50 ends the loop if the steps never reach the target.
  const line = [];
  for (let text = from; text !== to && line.length < 50;) line.push((text = nextTyped(text, to)));
  expect(line).toHaveLength(steps);
  expect(line.filter((text) => !text.isWellFormed())).toEqual([]);
  expect([from, ...line]).toContain(shared);
});

test.each([
  ['Hello world', 30, 10, 'Hell…'],
  ['今天天气很好', 60, 15, '今天天…'],
  ['Done, next step', 45, 10, 'Done…'],
  ['Wow', 10, 10, 'W…'],
  ['Wow', 100, 10, 'Wow'],
])('%s in %i points', (text, width, size, line) => {
  expect(fitOneLine(text, width, size)).toBe(line);
});

// Only the title inside the quotation marks is cut.
test.each([
  [
    '“The Bear Who Kept the Winter Warm” is on the shelf',
    330,
    '“The Bear Who Kept th…” is on the shelf',
  ],
  ['《给月亮讲故事的小狐狸》已放回书架', 250, '《给月亮讲故事…》已放回书架'],
  ['“The Bear Who Kept the Winter Warm” is on the shelf', 220, '“The Be…” is on the shelf'],
  ['“Owl” is on the shelf', 330, '“Owl” is on the shelf'],
])('a notice says what happened: %s', (text, width, line) => {
  expect(fitNotice(text, width, 17)).toBe(line);
});

test("a long action is written smaller rather than cut, a short one isn't", () => {
  const room = lineRoom(360, true);
  const long = 'Snap the copyright page to send';
  const size = labelSize(long, room);
  expect(lineWidth(long, 17)).toBeGreaterThan(room);
  expect(lineWidth(long, size)).toBeCloseTo(room);
  expect(size).toBeGreaterThan(12);
  expect(labelSize('Save', room)).toBe(17);
  // On the screen this text is 298 points wide. With a smaller estimate it would be cut.
  expect(lineWidth('None of these — photograph the cover', 17)).toBeGreaterThan(298);
});
