/*
 * Spells a barcode as a string of ones and zeros, paints each 1 as a dark stripe on a light frame,
 * and writes that frame ten times behind one Y4M header.
 */
import { writeFileSync } from 'node:fs';

const L = [
  '0001101',
  '0011001',
  '0010011',
  '0111101',
  '0100011',
  '0110001',
  '0101111',
  '0111011',
  '0110111',
  '0001011',
];
const PARITY = [
  'LLLLLL',
  'LLGLGG',
  'LLGGLG',
  'LLGGGL',
  'LGLLGG',
  'LGGLLG',
  'LGGGLL',
  'LGLGLG',
  'LGLGGL',
  'LGGLGL',
];

const inverse = (bars: string) => bars.replace(/./g, (bit) => (bit === '0' ? '1' : '0'));
const reversed = (bars: string) => [...bars].reverse().join('');

/** The 95 bars and gaps of an EAN-13 code. */
export function bars(code: string): string {
  const [first, ...digits] = [...code].map(Number);
  // The first digit has no bars of its own and only picks how the next six are drawn. In
  // 9799912345675, the 9 gives LGGLGL: the 7 is taken from L as it stands, and the 9 after it
  // turns 0001011 into 1110100 and then 0010111.
  const parity = PARITY[first!]!;
  const left = digits.slice(0, 6).map((digit, at) => {
    const odd = L[digit]!;
    return parity[at] === 'L' ? odd : reversed(inverse(odd));
  });
  const right = digits.slice(6).map((digit) => inverse(L[digit]!));
  return ['101', ...left, '01010', ...right, '101'].join('');
}

/** A film of a still barcode, which Chromium plays as its camera. */
export function writeBarcodeVideo(path: string, code: string): void {
  const [width, height, thick, frames] = [640, 480, 4, 10];
  const drawn = bars(code);
  // 95 bars of 4 pixels take 380 of the 640, which leaves 130 on each side. This must stay a whole
  // number, since it is part of an index into the buffer.
  const from = (width - drawn.length * thick) / 2;
  const luma = Buffer.alloc(width * height, 235);
  for (let y = 100; y < height - 100; y++)
    for (let x = 0; x < drawn.length * thick; x++)
      if (drawn[Math.floor(x / thick)] === '1') luma[y * width + from + x] = 16;
  const chroma = Buffer.alloc((width * height) / 2, 128);
  const frame = Buffer.concat([Buffer.from('FRAME\n'), luma, chroma]);
  const header = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`);
  writeFileSync(path, Buffer.concat([header, ...Array.from({ length: frames }, () => frame)]));
}
