/*
 * Draws a bookcase as an SVG and lays the book covers over it, row by row. A cover that can't be
 * read makes the whole drawing fail.
 */
import { join } from 'node:path';

import sharp from 'sharp';

const COVERS = join(__dirname, '../catalogue/covers');
const WIDTH = 900;
const ROW = 300;
const BOARD = 26;
/**
 * Four covers fit on a board: 36 + 4 * 196 + 3 * 14 = 862 of 900 pixels.
 */
const [SIDE, GAP] = [36, 14];
const COVER = { width: 196, height: 256 };

/** A picture of some boards with these books on them, as a parent would take it. */
export async function drawShelf(boards: string[][], wood: string): Promise<Buffer> {
  const height = boards.length * ROW;
  const books = boards.flatMap((keys, row) =>
    keys.map(async (key, at) => ({
      input: await sharp(join(COVERS, `${key}.webp`))
        .resize(COVER.width, COVER.height)
        .toBuffer(),
      left: SIDE + at * (COVER.width + GAP),
      top: (row + 1) * ROW - BOARD - COVER.height,
    })),
  );
  const lines = boards.map((_, row) => {
    // The top edge of the board, on which the covers stand. In the first row it is at 274, so a
    // cover begins at 274 - 256 = 18.
    const y = (row + 1) * ROW - BOARD;
    return (
      `<rect y="${y}" width="${WIDTH}" height="${BOARD}" fill="${wood}"/>` +
      `<rect y="${y}" width="${WIDTH}" height="5" fill="#fff" opacity=".35"/>`
    );
  });
  const back =
    `<svg width="${WIDTH}" height="${height}"><rect width="100%" height="100%" fill="${wood}"/>` +
    `<rect width="100%" height="100%" fill="#000" opacity=".28"/>${lines.join('')}</svg>`;
  return sharp(Buffer.from(back))
    .composite(await Promise.all(books))
    .jpeg({ quality: 86 })
    .toBuffer();
}
