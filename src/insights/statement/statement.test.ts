/*
 * Pins down the pure steps behind a statement, with no state shared between tests. Calendar days
 * go in and a range and its label come out, rows are split into pages, and a token becomes a web
 * address. Pictures in base64 are wrapped in a PDF, which the last tests decode again and take
 * apart by byte position.
 */
import { base64ToBytes, bytesToBase64, jpegsToPdfBase64 } from './pdf';
import { paginate, statementVerifyUrl } from './pages';
import { presetRange, rangeLabel } from './periods';

// A range ends today if its season is still running, and a season that has not begun yet means
// last year's. On 2024-01-05 winter is that of 2023, while on 2025-01-10, its first day, it is a
// single day long.
test.each([
  ['2024-03-15', 'week', '2024-03-11', '2024-03-15'],
  ['2024-03-15', 'lastMonth', '2024-02-01', '2024-02-29'],
  ['2024-03-15', 'winter', '2024-01-10', '2024-02-29'],
  ['2024-03-15', 'summer', '2023-07-01', '2023-08-31'],
  ['2024-01-05', 'winter', '2023-01-10', '2023-02-28'],
  ['2024-01-05', 'lastMonth', '2023-12-01', '2023-12-31'],
  ['2024-02-10', 'winter', '2024-01-10', '2024-02-10'],
  ['2025-01-10', 'winter', '2025-01-10', '2025-01-10'],
  ['2024-08-15', 'summer', '2024-07-01', '2024-08-15'],
] as const)('on %s, %s is from %s to %s', (today, preset, from, to) => {
  expect(presetRange(preset, today)).toEqual({ from, to });
});

test('a period tells its second year only when there is one', () => {
  expect(rangeLabel('2024-03-01', '2024-03-15')).toBe('2024.03.01 – 03.15');
  expect(rangeLabel('2023-12-30', '2024-01-02')).toBe('2023.12.30 – 2024.01.02');
});

// A last page holds fewer rows than one with a successor: 15 instead of 19 if it is also the
// first, 22 instead of 27 later on. So 16 rows fill one page and still need an empty second one,
// and 42 become 19, 23 and 0.
test.each([
  [0, [0]],
  [15, [15]],
  [16, [16, 0]],
  [41, [19, 22]],
  [42, [19, 23, 0]],
  [47, [19, 27, 1]],
  [69, [19, 27, 23, 0]],
])('%i readings fill pages of %j', (count, pages) => {
  const rows = Array.from({ length: count }, (_, at) => at);
  expect(paginate(rows).map(({ length }) => length)).toEqual(pages);
  expect(paginate(rows).flat()).toEqual(rows);
});

test('the code leads to the web site, whatever the token holds', () => {
  expect(statementVerifyUrl('a+/=')).toMatch(/\/\?rs=a%2B%2F%3D(&r=gl)?$/);
});

/** A frame of 300 by 200 pixels, behind a header of another kind. */
const JPEG = [0xff, 0xd8, 0xff, 0xe0, 0, 4, 1, 2, 0xff, 0xc2, 0, 17, 8, 0, 200, 1, 44, 3, 0, 0, 0];

test('a document of two pages is found by its own table', () => {
  const picture = Buffer.from(JPEG).toString('base64');
  const file = Buffer.from(jpegsToPdfBase64([picture, 'AAAA']), 'base64');
  // Latin-1 gives one character for each byte, so the offsets in the file can be used as string
  // positions.
  const text = file.toString('latin1');
  expect(file.subarray(0, 15).toString('hex')).toBe('255044462d312e340a25e2e3cfd30a');
  expect(text).toContain('/Kids [3 0 R 6 0 R] /Count 2');
  expect(text).toContain('/Width 300 /Height 200');
  // The second picture is three bytes without a frame header, so no size can be read from it and
  // this one is used.
  expect(text).toContain('/Width 2382 /Height 3369');
  const table = Number(/startxref\n(\d+)\n%%EOF\n$/.exec(text)![1]);
  const [, count, entries] = /^xref\n0 (\d+)\n((?:.{19}\n)+)trailer/.exec(text.slice(table))!;
  const offsets = entries.match(/\d{10}(?= 00000 n)/g)!.map(Number);
  // Two objects for the document and three for each page make 8; the count of 9 includes the free
  // entry, which the pattern above passes over.
  expect([Number(count), offsets.length]).toEqual([9, 8]);
  offsets.forEach((offset, at) => expect(text.slice(offset)).toMatch(`${at + 1} 0 obj\n`));
  expect(offsets.slice(0, 3)).toEqual([15, 64, 127]);
});

// The small lengths go through each kind of base64 padding. 8190 divides by three and its
// neighbours don't.
test.each([0, 1, 2, 3, 8189, 8190, 8191, 20_000])(
  'a picture of %i bytes stays as it is',
  (length) => {
    const bytes = Buffer.from(Uint8Array.from({ length }, (_, at) => (at * 7) & 255));
    const lines = bytes.toString('base64').replace(/.{76}/g, '$&\r\n');
    const text = jpegsToPdfBase64([lines]);
    const file = Buffer.from(text, 'base64');
    // Node's decoder forgives stray padding and line breaks, so only encoding the bytes again
    // shows that the text was one unbroken run.
    expect(text).toBe(file.toString('base64'));
    expect(bytesToBase64(base64ToBytes(lines.replace(/=+$/, '')))).toBe(bytes.toString('base64'));
    const head = `/Length ${length} >>\nstream\n`;
    const start = file.indexOf(head) + head.length;
    expect(file.subarray(start, start + length)).toEqual(bytes);
  },
);
