/*
 * Checks how codes are sorted by their digits and barcode type, and when the user is told that a
 * code names no book. The sorting is tested with plain calls. The hint depends on the time between
 * reads, so `look` sets a fake clock before each of them.
 */
import { classifyCode, isValidEan } from './codes';
import { nonBookHint } from './non-book-hint';

// The same digits can change class with the type: 4006381333931 is a book as EAN-13, but not as
// Code 128, where only numbers from 977 to 979 count.
test.each([
  ['9799912345675', 'ean13', 'book'],
  ['9799912345675', 'code128', 'book'],
  ['9799912345676', 'ean13', 'notBook'],
  ['9771234567003', 'code128', 'book'],
  ['4006381333931', 'ean13', 'book'],
  ['4006381333931', 'code128', 'notBook'],
  ['1920079012003', 'ean13', 'notBook'],
  ['1910079012004', 'ean13', 'notBook'],
  ['96385074', 'ean8', 'book'],
  ['96385074', 'code128', 'notBook'],
  ['AB-12', 'code128', 'notBook'],
  ['1234567890', 'ean13', 'notBook'],
  ['9799912345675', 'qr', 'qr'],
  ['https://example.org', 'org.iso.QRCode', 'qr'],
])('%s read as %s is %s', (code, type, expected) => {
  expect(classifyCode(code, type)).toBe(expected);
});

// The weighted sums here are 0, 0 and 60, all divisible by 10. Only the test for exactly 8 or 13
// digits turns these codes down.
test('only EAN-8 and EAN-13 have a check digit', () => {
  expect(isValidEan('')).toBe(false);
  expect(isValidEan('0000000000000 ')).toBe(false);
  expect(isValidEan('036000291452')).toBe(false);
});

describe('a camera that sees no book code', () => {
  afterEach(() => void jest.useRealTimers());

  // The clock starts far from 0 because the hint's own times start at 0; near it, a hint would
  // seem to have just been shown.
  function look(show: () => boolean) {
    jest.useFakeTimers({ now: 1_000_000 });
    const hint = nonBookHint(show);
    return (at: number, kind: 'book' | 'notBook' = 'notBook') => {
      jest.setSystemTime(1_000_000 + at);
      hint[kind]();
    };
  }

  // The read at 1001 starts a new look, so 1601 is 600 ms into it and 2201 the full 1200. The next
  // hint may come 8000 ms later, at 10,201: the loop's last read at 10,200 is too early, 10,250 is
  // not.
  test('is told after a steady look, and not again for a while', () => {
    const show = jest.fn(() => true);
    const see = look(show);
    // After a gap of more than a second the steady look starts from the beginning.
    for (const at of [0, 1001, 1601]) see(at);
    expect(show).not.toHaveBeenCalled();
    see(2201);
    expect(show).toHaveBeenCalledTimes(1);
    for (let at = 3000; at < 10_201; at += 900) see(at);
    expect(show).toHaveBeenCalledTimes(1);
    see(10_250);
    expect(show).toHaveBeenCalledTimes(2);
  });

  test('is told later where the page was busy, and not beside a book', () => {
    const show = jest.fn().mockReturnValueOnce(false).mockReturnValue(true);
    const see = look(show);
    for (const at of [0, 900, 1800]) see(at);
    // The refused call at 1800 doesn't count as shown, so the next read asks again at once.
    see(1900);
    expect(show).toHaveBeenCalledTimes(2);

    // By 21,900 the look has been steady for 1800 ms, but the book was seen less than 2500 ms ago.
    // That ends at 22,500.
    see(20_000, 'book');
    for (const at of [20_100, 21_000, 21_900, 22_450]) see(at);
    expect(show).toHaveBeenCalledTimes(2);
    see(22_500);
    expect(show).toHaveBeenCalledTimes(3);
  });
});
