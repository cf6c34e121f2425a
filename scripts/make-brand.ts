import { mkdirSync } from 'node:fs';
import { dirname } from 'node:path';

import sharp from 'sharp';

import { type Colours, openBook, silhouette, wren, WREN } from './pictures/wren';

/**
 * Draws the brand images of both editions into assets/: a small bird, folded of paper, on an open
 * book. The splash in public/index.html holds the same drawing.
 */
const EDITIONS = {
  'images/cn': {
    body: '#3E6FA8',
    wing: '#2B4F7E',
    light: '#5F92CB',
    belly: '#F7F1E6',
    beak: '#E8622C',
    cover: '#F5A623',
    tile: '#FBE5D1',
  },
  images: { ...WREN, tile: '#F8E3C0' },
};

const bird = (colours: Colours) => openBook(colours) + wren(colours);

const svg = (inner: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512">${inner}</svg>`;

const centred = (drawing: string, size: number, behind = '') =>
  svg(
    `${behind}<g transform="translate(${256 - 257 * size} ${256 - 252 * size}) scale(${size})">${drawing}</g>`,
  );

const tile = (colours: Colours & { tile: string }, radius: number, size = 0.84) =>
  centred(
    bird(colours),
    size,
    `<rect width="512" height="512" rx="${radius}" fill="${colours.tile}"/>`,
  );

async function draw(path: string, picture: string, size: number): Promise<void> {
  mkdirSync(dirname(path), { recursive: true });
  await sharp(Buffer.from(picture), { density: 144 })
    .resize(size, size)
    .png({ palette: true, effort: 10 })
    .toFile(path);
}

async function main() {
  for (const [folder, colours] of Object.entries(EDITIONS)) {
    const logo = folder === 'images' ? 'login-logo-tile' : 'logo-tile';
    await draw(`assets/${folder}/${logo}.png`, tile(colours, 116), 320);
    await draw(`assets/${folder}/share-logo-tile.png`, tile(colours, 0), 208);
    await draw(`assets/${folder}/splash-icon.png`, svg(bird(colours)), 576);
    await draw(`assets/${folder}/favicon.png`, tile(colours, 116), 96);
    // A launcher cuts the icon into its own shape, so the drawing keeps away from the edges.
    await draw(`assets/${folder}/icon.png`, tile(colours, 0, 0.76), 1024);
    await draw(`assets/${folder}/adaptive-icon.png`, centred(bird(colours), 0.54), 1024);
  }
  await draw('assets/images/adaptive-icon-plain.png', centred(silhouette('#fff'), 0.54), 1024);
  await draw('assets/images/notification-icon.png', centred(silhouette('#fff'), 0.94), 96);
  console.log(svg(bird(EDITIONS['images/cn'])).replace(/\n/g, ''));
}

void main();
