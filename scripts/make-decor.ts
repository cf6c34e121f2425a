import { mkdirSync } from 'node:fs';

import sharp from 'sharp';

import { FOLIAGE } from './pictures/foliage';
import { fox, type FoxPose } from './pictures/fox';

/**
 * Draws what decorates the shelf tab's first page into assets/: a branch for each season, and a fox
 * that reads on the tab bar.
 */
const FOLDER = 'assets/images/home-decor';

const svg = (width: number, height: number, drawing: string) =>
  Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`,
  );

const still = (name: string, picture: Buffer, width: number) =>
  sharp(picture, { density: 144 })
    .resize(width)
    .webp({ quality: 86, alphaQuality: 90, effort: 6 })
    .toFile(`${FOLDER}/${name}.webp`);

type Frame = Partial<FoxPose> & { ms: number };

const blink: Frame[] = [{ eyes: 'shut', ms: 160 }];
const flick: Frame[] = [4, 8, 4].map((ear) => ({ ear, ms: 70 }));
const turnPage: Frame[] = [0.08, 0.25, 0.42, 0.58, 0.75, 0.92].map((page) => ({ page, ms: 80 }));
const sway: Frame[] = [1, 2.5, 4, 5, 5.5, 5, 4, 2.5, 1].map((tail) => ({ tail, ms: 90 }));

/** It reads most of the time. */
const FOX: Frame[] = [
  ...[{ ms: 2600 }, ...blink, { ms: 1900 }, ...sway, { ms: 2200 }],
  ...[...turnPage, { ms: 2400 }, ...blink, { ms: 140 }, ...blink, { ms: 1800 }, ...flick],
];

async function drawFox() {
  const frames = await Promise.all(
    FOX.map(({ ms, ...pose }) =>
      sharp(svg(480, 560, fox({ eyes: 'reading', tail: 0, ear: 0, page: null, ...pose })))
        .resize(240)
        .png()
        .toBuffer(),
    ),
  );
  await sharp(frames, { join: { animated: true } })
    .webp({ quality: 82, alphaQuality: 90, effort: 6, loop: 0, delay: FOX.map(({ ms }) => ms) })
    .toFile(`${FOLDER}/reading-fox.webp`);
}

/** The minutes of a dial, for a decor that wants them under the ring. */
const ticks = Array.from(
  { length: 60 },
  (_, at) => `<path transform="rotate(${at * 6} 256 256)" d="M256 6V${at % 5 ? 16 : 26}"/>`,
).join('');

async function main() {
  mkdirSync(FOLDER, { recursive: true });
  for (const { season, drawing } of FOLIAGE) {
    await still(`foliage-${season}`, svg(512, 512, drawing), 648);
  }
  const ring = `<g stroke="#241B0E" stroke-width="4" stroke-linecap="round">${ticks}</g>`;
  await still('decor-ring-ticks', svg(512, 512, ring), 512);
  await drawFox();
}

void main();
