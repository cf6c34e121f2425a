import { mkdirSync } from 'node:fs';

import sharp from 'sharp';

import { FOLIAGE, MOONLIGHT } from './pictures/foliage';
import { fox, type FoxPose } from './pictures/fox';

/**
 * Draws what decorates the app's first page. A branch for each season and a fox that reads on the
 * tab bar go into assets/, and the pictures of the themes that the service sends go to its covers.
 */
const FOLDER = 'assets/images/home-decor';
const SERVICE = 'service/catalogue/covers';

const svg = (width: number, height: number, drawing: string) =>
  Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`,
  );

const still = (path: string, picture: Buffer, width: number) =>
  sharp(picture, { density: 144 })
    .resize(width)
    .webp({ quality: 86, alphaQuality: 90, effort: 6 })
    .toFile(`${path}.webp`);

type Frame = Partial<FoxPose> & { ms: number };

const blink: Frame[] = [{ eyes: 'shut', ms: 160 }];
const flick: Frame[] = [4, 8, 4].map((ear) => ({ ear, ms: 70 }));
const turnPage: Frame[] = [0.08, 0.25, 0.42, 0.58, 0.75, 0.92].map((page) => ({ page, ms: 80 }));
const sway: Frame[] = [1, 2.5, 4, 5, 5.5, 5, 4, 2.5, 1].map((tail) => ({ tail, ms: 90 }));

/** The fox reads most of the time. */
const FOX: Frame[] = [
  { ms: 2600 },
  ...blink,
  { ms: 1900 },
  ...sway,
  { ms: 2200 },
  ...turnPage,
  { ms: 2400 },
  ...blink,
  { ms: 140 },
  ...blink,
  { ms: 1800 },
  ...flick,
];

/** At night the fox sleeps: its head sinks with every breath. */
const SLEEPING_FOX: Frame[] = [0, 1, 2, 4, 6, 8, 9, 10, 10, 9, 8, 6, 4, 2, 1, 0].map((nod, at) => ({
  eyes: 'shut',
  nod: nod + 12,
  ms: at === 7 || at === 15 ? 900 : 130,
}));

async function film(path: string, frames: Frame[]) {
  const still: FoxPose = { eyes: 'reading', tail: 0, ear: 0, page: null, nod: 0 };
  const pictures = await Promise.all(
    frames.map(({ ms, ...pose }) =>
      sharp(svg(480, 560, fox({ ...still, ...pose })))
        .resize(240)
        .png()
        .toBuffer(),
    ),
  );
  await sharp(pictures, { join: { animated: true } })
    .webp({ quality: 82, alphaQuality: 90, effort: 6, loop: 0, delay: frames.map(({ ms }) => ms) })
    .toFile(`${path}.webp`);
}

/** The minute marks of a clock, for decors that show them under the ring on the first page. */
const ticks = Array.from(
  { length: 60 },
  (_, at) => `<path transform="rotate(${at * 6} 256 256)" d="M256 6V${at % 5 ? 16 : 26}"/>`,
).join('');

async function main() {
  mkdirSync(FOLDER, { recursive: true });
  for (const { season, drawing } of FOLIAGE) {
    await still(`${FOLDER}/foliage-${season}`, svg(512, 512, drawing), 648);
  }
  const ring = `<g stroke="#241B0E" stroke-width="4" stroke-linecap="round">${ticks}</g>`;
  await still(`${FOLDER}/decor-ring-ticks`, svg(512, 512, ring), 512);
  await film(`${FOLDER}/reading-fox`, FOX);
  await still(`${SERVICE}/decor-moonlight`, svg(512, 512, MOONLIGHT), 648);
  await film(`${SERVICE}/decor-sleeping-fox`, SLEEPING_FOX);
}

void main();
