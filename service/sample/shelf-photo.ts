import { join } from 'node:path';

import sharp from 'sharp';

const COVERS = join(__dirname, '../catalogue/covers');
const [WIDTH, HEIGHT, BOARD] = [1200, 900, 28];

/** A picture of a shelf with these books on it, as a parent would take it. */
export async function drawShelf(keys: string[], wood: string): Promise<Buffer> {
  const perRow = Math.ceil(keys.length / 2);
  const width = Math.floor((WIDTH - 80) / perRow) - 14;
  const high = HEIGHT / 2 - BOARD - 40;
  const books = await Promise.all(
    keys.map(async (key, at) => ({
      input: await sharp(join(COVERS, `${key}.webp`))
        .resize(width, Math.min(high, Math.round(width * 1.33)))
        .toBuffer(),
      left: 40 + (at % perRow) * (width + 14),
      top: (at < perRow ? HEIGHT / 2 : HEIGHT) - BOARD - Math.min(high, Math.round(width * 1.33)),
    })),
  );
  const board = (y: number) =>
    `<rect y="${y}" width="${WIDTH}" height="${BOARD}" fill="${wood}"/><rect y="${y}" width="${WIDTH}" height="5" fill="#fff" opacity=".35"/>`;
  const back = `<svg width="${WIDTH}" height="${HEIGHT}"><rect width="100%" height="100%" fill="${wood}"/><rect width="100%" height="100%" fill="#000" opacity=".28"/>${board(HEIGHT / 2 - BOARD)}${board(HEIGHT - BOARD)}</svg>`;
  return sharp(Buffer.from(back)).composite(books).jpeg({ quality: 86 }).toBuffer();
}
