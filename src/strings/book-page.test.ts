/*
 * Checks the texts that do more than fill in a value: rating counts, prices, dates, the ruler
 * legend and goal names. They are called through strings('zh') and strings('en'), where the book
 * page and book reading texts sit side by side on one object.
 */
import { strings } from '.';

const zh = strings('zh');
const en = strings('en');

// The counts lie around the points where the unit changes. 9999 shows that rounding can reach
// 10.0k while the count is still below ten thousand.
test.each([
  [999, ' · 999 人', ' · 999 ratings'],
  [1150, ' · 1150 人', ' · 1.2k ratings'],
  [9999, ' · 9999 人', ' · 10.0k ratings'],
  [11_500, ' · 1.2万 人', ' · 12k ratings'],
])('%i ratings', (count, inZh, inEn) => {
  expect([zh.ratingCount(count), en.ratingCount(count)]).toEqual([inZh, inEn]);
});

// A price in yuan is trimmed and rewritten, while one in another form keeps even its trailing
// space.
test.each([
  [' 39.80 元（精装）', '定价 ¥39.80（精装）'],
  ['USD 6.99 ', '定价 USD 6.99 '],
])('price %j', (price, shown) => {
  expect(zh.bookPrice(price)).toBe(shown);
});

test.each([
  ['2014', '2014年', '2014'],
  ['2014.05.01', '2014年5月', 'May 2014'],
  ['May 2014', 'May 2014', 'May 2014'],
])('published %j', (date, inZh, inEn) => {
  expect([zh.bookPubdate(date), en.bookPubdate(date)]).toEqual([inZh, inEn]);
});

test('a short date names the year only when it is another one', () => {
  // Taken from the clock, so that the case without a year holds whenever the test runs.
  const year = new Date().getFullYear();
  expect(zh.shortDate(`${year}-03-05T08:00:00`)).toBe('3月5日');
  expect(en.shortDate('2019-03-05')).toBe('3/5/2019');
  // A month of one digit does not parse, so the first ten characters are shown.
  expect(zh.shortDate('2019-3-5 or so')).toBe('2019-3-5 o');
});

test('the age ruler has a legend only for what it shows', () => {
  expect(en.ageRulerLegend(null, true)).toBeNull();
  expect(en.ageRulerLegend('Mia', true)).toBe("Vertical line: Mia's age now");
  expect(en.ageRulerLegend(null, false)).toBe('Orange: read-aloud range');
});

test('a focus that a parent typed stays as typed, whatever it is', () => {
  // 'toString' exists on every plain object, so a lookup that followed the prototype would return
  // a function here. Passing en.goalLabel to map also detaches it from its object, so it must not
  // rely on this.
  expect(['睡前安抚', '每天都读一点', 'toString'].map(en.goalLabel)).toEqual([
    'Calm bedtime',
    'Read a little every day',
    'toString',
  ]);
});
