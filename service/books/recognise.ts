import { readdir } from 'node:fs/promises';
import { join } from 'node:path';

import sharp from 'sharp';

import { type Entry } from '../catalogue/entry';
import { type Service } from '../core/service';
import { EVERY_ENTRY, offered } from './offered';

const COVERS = join(__dirname, '../catalogue/covers');
const [WIDTH, HEIGHT] = [12, 16];
/** From such a likeness on, a photo shows the cover; 1 is the same picture. */
const SURE = 0.8;
const LIKELY = 0.65;
/** The table beside a book, and over and under it, as parts of the photo. */
const MARGINS = [0, 0.08, 0.16, 0.24].flatMap((x) => [0, 0.08, 0.16].map((y) => ({ x, y })));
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

/** A picture seen from afar: a few colours, whatever its size and light. */
async function glance(small: Buffer, margin = { x: 0, y: 0 }): Promise<number[]> {
  const colours = await sharp(small)
    .extract({
      left: Math.round(240 * margin.x),
      top: Math.round(320 * margin.y),
      width: Math.round(240 * (1 - 2 * margin.x)),
      height: Math.round(320 * (1 - 2 * margin.y)),
    })
    .resize(WIDTH, HEIGHT, { fit: 'fill' })
    .raw()
    .toBuffer();
  const mean = colours.reduce((sum, value) => sum + value, 0) / colours.length;
  const even = [...colours].map((value) => value - mean);
  const size = Math.hypot(...even) || 1;
  return even.map((value) => value / size);
}

const likeness = (one: number[], other: number[]) =>
  one.reduce((sum, value, at) => sum + value * other[at], 0);

type Cover = { entry: Entry; looks: number[] };

async function readCovers(): Promise<Cover[]> {
  const names = (await readdir(COVERS)).map((file) => file.replace('.webp', ''));
  const entries = names.flatMap((name) => byKey.get(name) ?? []);
  return Promise.all(
    entries.map(async (entry) => ({
      entry,
      looks: await glance(await shrink(join(COVERS, `${entry.key}.webp`))),
    })),
  );
}

let covers: Promise<Cover[]> | undefined;

/** What could not be read, as when too many files are open, is read again next time. */
const knownCovers = () =>
  (covers ??= readCovers().catch((error) => {
    covers = undefined;
    throw error;
  }));

export interface Seen {
  /** The book whose cover it is. */
  entry: Entry | null;
  /** Books whose covers look much like it, the closest first. */
  similar: Entry[];
  /** Nothing at all can be made out. */
  unclear: boolean;
}

/** What a photo shows, as far as it can be told from the covers that are known here. */
export async function recognise(service: Pick<Service, 'dev'>, image: Buffer): Promise<Seen> {
  const known = offered(service, await knownCovers());
  const small = await shrink(image);
  const { channels } = await sharp(small).stats();
  const unclear = Math.max(...channels.map(({ stdev }) => stdev)) < FAINT;
  const views = await Promise.all(MARGINS.map((margin) => glance(small, margin)));
  const compared = known
    .map(({ entry, looks }) => ({
      entry,
      like: Math.max(...views.map((view) => likeness(view, looks))),
    }))
    .filter(({ like }) => like >= LIKELY)
    .sort((a, b) => b.like - a.like);
  return {
    entry: compared[0]?.like >= SURE ? compared[0].entry : null,
    similar: compared.slice(0, 5).map(({ entry }) => entry),
    unclear,
  };
}
