import { mkdirSync } from 'node:fs';
import { dirname } from 'node:path';

import sharp from 'sharp';

/**
 * Draws the brand images of both editions into assets/: a small bird, folded of paper, on an open
 * book. The boot cover in public/index.html holds the same drawing.
 */
const PAGE = '#FFFDF8';
const INK = '#241B0E';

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
  images: {
    body: '#B0682F',
    wing: '#7E4520',
    light: '#D08A4A',
    belly: '#F8E7CD',
    beak: '#F5A623',
    cover: '#E58A0F',
    tile: '#F8E3C0',
  },
};

type Colours = (typeof EDITIONS)['images'];

const bird = ({ body, wing, light, belly, beak, cover }: Colours) => `
<path d="M256 416C206 380 128 372 60 390V318C128 300 206 306 256 330C306 306 384 300 452 318V390C384 372 306 380 256 416Z" fill="${PAGE}"/>
<path d="M256 442C206 404 128 396 60 414V386C128 368 206 376 256 414C306 376 384 368 452 386V414C384 396 306 404 256 442Z" fill="${cover}"/>
<path d="M256 332V420" stroke="${cover}" stroke-width="6"/>
<path d="M340 232L424 92L452 112L392 262Z" fill="${light}"/>
<path d="M452 112L470 150L392 262Z" fill="${wing}"/>
<path d="M234 320V352M278 320V352" stroke="${INK}" stroke-width="10" stroke-linecap="round"/>
<path d="M120 170C120 104 172 66 226 78C268 87 286 118 318 148C352 180 392 196 400 236C408 290 340 334 262 330C176 326 120 262 120 170Z" fill="${body}"/>
<path d="M124 196C136 274 190 326 262 330C300 332 336 322 362 304C300 306 250 286 222 250C196 216 160 196 124 196Z" fill="${belly}"/>
<path d="M222 172L384 214L316 288C262 282 224 236 222 172Z" fill="${wing}"/>
<path d="M222 172L384 214L270 236Z" fill="${light}"/>
<path d="M126 140L70 166L122 178Z" fill="${beak}"/>
<circle cx="176" cy="146" r="15" fill="${INK}"/><circle cx="181" cy="141" r="5" fill="#fff"/>`;

const svg = (inner: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512">${inner}</svg>`;

const tile = (colours: Colours, radius: number) =>
  svg(
    `<rect width="512" height="512" rx="${radius}" fill="${colours.tile}"/><g transform="translate(40 44) scale(.84)">${bird(colours)}</g>`,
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
    await draw(`assets/${folder}/splash-icon.png`, svg(bird(colours)), 576);
  }
  await draw('public/favicon.png', tile(EDITIONS['images/cn'], 116), 96);
  console.log(svg(bird(EDITIONS['images/cn'])).replace(/\n/g, ''));
}

void main();
