/*
 * Checks the page and minute rules on plain values, with nothing rendered. The table's results are
 * computed while the table is built, and its rows cover steps, typing, drawing and the finished
 * switch, with and without a known page count. Two shorter tests cover the page that is logged and
 * the bounds on minutes.
 */
import {
  firstEntry,
  minutesIn,
  pageToLog,
  stepped,
  steppedMinutes,
  typedPage,
  withFinished,
  withPage,
} from './page-entry';

const begun = { pages: 120, last: 40 };
const fresh = { pages: null, last: null };
const at = (pageText: string, finished = false) => ({ pageText, finished });

test.each([
  ['two pages on', stepped(stepped(firstEntry(begun), begun, 1), begun, 1), at('42')],
  ['typed to the end', typedPage(at('40'), begun, '120'), at('120', true)],
  ['typed back', typedPage(at('120', true), begun, '119'), at('119')],
  ['emptied', typedPage(at('120', true), begun, ''), at('', true)],
  ['beyond the end', stepped(at('120'), begun, 1), at('120', true)],
  ['drawn', withPage(at('1'), begun, 59.6), at('60')],
  ['back from nothing', stepped(at(''), fresh, -1), at('1')],
  ['without a page count', stepped(at('9999'), fresh, 1), at('9999')],
  ['finished', withFinished(at('40'), begun, true), at('120', true)],
  ['finished, length unknown', withFinished(at('7'), fresh, true), at('', true)],
])('the page reached: %s', (_, entry, expected) => expect(entry).toEqual(expected));

test('a book that was only begun has its first page, a finished one needs none', () => {
  // An empty field gives page 1 only while no page was noted before and the book is not finished.
  expect(pageToLog(at(''), fresh)).toBe(1);
  expect(pageToLog(at(''), begun)).toBeNull();
  expect(pageToLog(at('', true), fresh)).toBeNull();
});

test('minutes stay between 5 and 600', () => {
  // 999 is cut to 600, while 0 and an empty text count as no entry and are not raised to 5.
  expect([minutesIn('999'), minutesIn('0'), minutesIn('')]).toEqual([600, null, null]);
  expect(steppedMinutes('', 20, -5)).toBe('15');
  expect(steppedMinutes('', 5, -5)).toBe('5');
  expect(steppedMinutes('600', 20, 5)).toBe('600');
});
