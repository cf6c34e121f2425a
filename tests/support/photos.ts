import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';

import sharp from 'sharp';

import { databaseFolder } from './sqlite';

const COVERS = join(__dirname, '../../service/catalogue/covers');

/** A catalogue book's cover on a table, as somebody would photograph it. */
export async function coverPhoto(key: string): Promise<string> {
  const cover = await sharp(join(COVERS, `${key}.webp`))
    .resize(300)
    .toBuffer();
  const edge = { top: 20, bottom: 20, left: 20, right: 20, background: '#8a6b4a' };
  const photo = await sharp(cover).extend(edge).modulate({ brightness: 0.8 }).jpeg().toBuffer();
  return photo.toString('base64');
}

/** The same, but the cover lies askew. `quad` has its corners, as the app sends them. */
export async function askewPhoto(key: string) {
  const photo = await sharp(join(COVERS, `${key}.webp`))
    .resize(600, 833, { fit: 'fill' })
    .affine([1, 0.3, 0, 1], { background: '#7a5a3a' })
    .jpeg()
    .toBuffer({ resolveWithObject: true });
  const { width } = photo.info;
  const quad = [
    [0, 0],
    [600 / width, 0],
    [1, 1],
    [250 / width, 1],
  ];
  return { image: photo.data.toString('base64'), quad };
}

/** A photo of nothing. */
export async function plainPhoto(): Promise<string> {
  const create = { width: 300, height: 400, channels: 3, background: '#777' } as const;
  return (await sharp({ create }).jpeg().toBuffer()).toString('base64');
}

/** Puts a photo into a file on the phone. Returns its address. */
export async function photoFile(photo: Promise<string>): Promise<string> {
  const path = join(databaseFolder(), `photo-${Math.random()}.jpg`);
  await writeFile(path, Buffer.from(await photo, 'base64'));
  return `file://${path}`;
}
