import { readdir } from 'node:fs/promises';
import { join } from 'node:path';

import sharp from 'sharp';

import { type Entry } from '../../catalogue/entry';
import { type Service } from '../../core/service';
import { EVERY_ENTRY, offersInvented } from '../offered';

const COVERS = join(__dirname, '../../catalogue/covers');
/**
 * Covers are compared by this many dots. A photo gets more of them, since the cover may lie
 * anywhere in it.
 */
const [WIDTH, HEIGHT] = [12, 16];
const [ACROSS, DOWN] = [60, 80];
/**
 * If a photo is at least this much like a known cover, it counts as a photo of that cover. With a
 * lower value, more photos of unknown covers would be mistaken for known ones.
 */
export const SURE = 0.88;
const LIKELY = 0.65;
/** How much of the table may be seen on each side of a book, as parts of the photo. */
const BESIDE = [0, 0.05, 0.1, 0.16];
const ABOVE = [0, 0.05, 0.1];
const MARGINS = BESIDE.flatMap((left) =>
  BESIDE.flatMap((right) =>
    ABOVE.flatMap((top) => ABOVE.map((bottom) => ({ left, right, top, bottom }))),
  ),
);
/** The part of a cover that isn't compared on each side: the table may still show there. */
const EDGE = 0.1;
/** Less contrast than this is a lens cap, a wall or a blur. */
const FAINT = 6;

const byKey = new Map(EVERY_ENTRY.map((entry) => [entry.key, entry]));

const shrink = (image: Buffer | string) =>
  sharp(image)
    .resize(240, 320, { fit: 'fill' })
    .removeAlpha()
    .toColourspace('srgb')
    .png({ compressionLevel: 0 })
    .toBuffer();

/** Shrinks a picture to dots, each of which has the colour of all around it. */
const blur = (small: Buffer) =>
  sharp(small).resize(ACROSS, DOWN, { fit: 'fill' }).blur(1.6).raw().toBuffer();

/** What a picture looks like from afar: a few colours, without the table at its margins. */
function glance(dots: Buffer, { left, right, top, bottom }: (typeof MARGINS)[number]) {
  const colours = new Uint8Array(WIDTH * HEIGHT * 3);
  const inside = (at: number, count: number) => EDGE + ((at + 0.5) / count) * (1 - 2 * EDGE);
  for (let at = 0; at < WIDTH * HEIGHT; at += 1) {
    const x = left + inside(at % WIDTH, WIDTH) * (1 - left - right);
    const y = top + inside(Math.floor(at / WIDTH), HEIGHT) * (1 - top - bottom);
    const dot = 3 * (Math.floor(y * DOWN) * ACROSS + Math.floor(x * ACROSS));
    colours.set(dots.subarray(dot, dot + 3), 3 * at);
  }
  return colours;
}

/** What a picture looks like from afar if it shows nothing but a cover. */
export const glanceAt = async (cover: Buffer | string): Promise<Uint8Array> =>
  glance(await blur(await shrink(cover)), MARGINS[0]);

/** Makes colours comparable, whatever the light was. */
function evenOut(colours: Uint8Array): Float32Array {
  const mean = colours.reduce((sum, value) => sum + value, 0) / colours.length;
  const even = Float32Array.from(colours, (value) => value - mean);
  const size = Math.hypot(...even) || 1;
  return even.map((value) => value / size);
}

export function likeness(views: Float32Array[], cover: Uint8Array): number {
  const looks = evenOut(cover);
  let most = 0;
  for (const view of views) {
    let like = 0;
    for (let at = 0; at < looks.length; at += 1) like += view[at] * looks[at];
    most = Math.max(most, like);
  }
  return most;
}

type Cover = { entry: Entry; looks: Uint8Array };

async function readCovers(): Promise<Cover[]> {
  const names = (await readdir(COVERS)).map((file) => file.replace('.webp', ''));
  const entries = names.flatMap((name) => byKey.get(name) ?? []);
  return Promise.all(
    entries.map(async (entry) => ({
      entry,
      looks: await glanceAt(join(COVERS, `${entry.key}.webp`)),
    })),
  );
}

let covers: Promise<Cover[]> | undefined;

/** If the covers can't be read, as when too many files are open, the next call tries again. */
const knownCovers = () =>
  (covers ??= readCovers().catch((error) => {
    covers = undefined;
    throw error;
  }));

export interface Seen {
  /** The book whose cover the photo shows. */
  entry: Entry | null;
  /** Books whose covers look much like the photo, the closest first. */
  similar: Entry[];
  /** Nothing at all can be made out. */
  unclear: boolean;
  /** What the photo looks like with more and more cut off at its margins, where the table may show. */
  views: Float32Array[];
}

/** What a photo shows, as far as it can be told from the covers that are known here. */
export async function recognise(service: Pick<Service, 'dev'>, image: Buffer): Promise<Seen> {
  const known = offersInvented(service) ? await knownCovers() : [];
  const small = await shrink(image);
  const { channels } = await sharp(small).stats();
  const unclear = Math.max(...channels.map(({ stdev }) => stdev)) < FAINT;
  const dots = await blur(small);
  const views = MARGINS.map((margins) => evenOut(glance(dots, margins)));
  const compared = known
    .map(({ entry, looks }) => ({ entry, like: likeness(views, looks) }))
    .filter(({ like }) => like >= LIKELY)
    .sort((a, b) => b.like - a.like);
  return {
    entry: compared[0]?.like >= SURE ? compared[0].entry : null,
    similar: compared.slice(0, 5).map(({ entry }) => entry),
    unclear,
    views,
  };
}
