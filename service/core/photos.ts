import { readFile } from 'node:fs/promises';
import { join } from 'node:path';

import sharp from 'sharp';

import { type Callers, type Member } from './callers';
import { fairTurns } from './fair-turns';
import { type Fields } from './fields';
import { missing, Refusal } from './refusal';
import { randomText, type Service } from './service';

export const PHOTOS_SCHEMA = `
CREATE TABLE IF NOT EXISTS photos (
  path TEXT PRIMARY KEY,
  family_id TEXT,
  type TEXT NOT NULL,
  bytes BLOB NOT NULL,
  thumb BLOB NOT NULL,
  -- The colours by which a cover is compared with new photos; NULL until the first comparison.
  looks BLOB
);
CREATE INDEX IF NOT EXISTS photos_family ON photos (family_id);
`;

const MAX_BYTES = 20 * 1024 * 1024;
const MOST_PIXELS = 50_000_000;
const LARGEST = 1600;
const MOST_IMAGES = 20;
const COVERS = join(__dirname, '../catalogue/covers');
const NAME_SIGNS = 'abcdefghijkmnpqrstuvwxyz23456789';

export type PhotoFolder = 'covers' | 'avatars' | 'location_photos' | 'word_photos';

export const invalidImage = (): never => {
  throw new Refusal(415, 'image_invalid');
};

/** One picture at a time: a file of a few kilobytes may need hundreds of megabytes of memory. */
const oneByOne = fairTurns();

/**
 * Every picture from outside comes in through here. Only JPEGs are taken, which is what the app
 * sends: a vector drawing could keep the service busy for minutes. Each picture is drawn anew, so
 * that no phone has to open a stranger's file, and so that hidden data, such as where a photo was
 * taken, is gone.
 */
export async function redraw(household: string, image: Buffer): Promise<Buffer> {
  if (image.length > MAX_BYTES) throw new Refusal(413, 'image_too_large');
  if (image.toString('hex', 0, 3) !== 'ffd8ff') return invalidImage();
  const draw = () =>
    sharp(image, { limitInputPixels: MOST_PIXELS })
      .rotate()
      .resize(LARGEST, LARGEST, { fit: 'inside', withoutEnlargement: true })
      .jpeg({ quality: 92 })
      .toBuffer();
  return oneByOne(household, draw).catch(invalidImage);
}

async function decode({ household }: Member, text: unknown): Promise<Buffer> {
  if (typeof text !== 'string' || !text) throw new Refusal(400, 'image_missing');
  const image = Buffer.from(text.replace(/^data:[^,]*,/, ''), 'base64');
  if (image.length === 0) throw new Refusal(400, 'image_missing');
  return redraw(household, image);
}

export const readImage = (who: Member, body: Fields) => decode(who, body.raw('image_base64'));

export async function readImages(
  who: Member,
  body: Fields,
  name = 'images_base64',
): Promise<Buffer[]> {
  const texts = body.texts(name, MOST_IMAGES);
  if (texts.length === 0) throw new Refusal(400, 'image_missing');
  const images: Buffer[] = [];
  // One at a time, so that others' pictures get their turn in between.
  for (const text of texts) images.push(await decode(who, text));
  return images;
}

type Drawn = { bytes: Uint8Array; thumb: Uint8Array };

/** A picture as it is kept, and as lists show it. */
export async function drawPhoto(image: Buffer, size = LARGEST): Promise<Drawn> {
  const shrink = (to: number) =>
    sharp(image).resize(to, to, { fit: 'inside', withoutEnlargement: true });
  const [bytes, thumb] = await Promise.all([
    shrink(size).jpeg({ quality: 84 }).toBuffer(),
    shrink(Math.min(size, 320)).jpeg({ quality: 78 }).toBuffer(),
  ]);
  return { bytes, thumb };
}

/** Stores a picture under a name that nobody can guess, and returns its path. */
export function keepPhoto(
  service: Service,
  folder: PhotoFolder,
  familyId: string | null,
  { bytes, thumb }: Drawn,
): string {
  // By this ending of its name, the service knows a family's own cover.
  const mark = folder === 'covers' && familyId ? '-ph' : '';
  const path = `/${folder}/${randomText(service, 24, NAME_SIGNS)}${mark}.jpg`;
  service.db.run(
    'INSERT INTO photos (path, family_id, type, bytes, thumb) VALUES (?, ?, ?, ?, ?)',
    path,
    familyId,
    'image/jpeg',
    bytes,
    thumb,
  );
  return path;
}

export const savePhoto = async (
  service: Service,
  folder: PhotoFolder,
  familyId: string | null,
  image: Buffer,
  size?: number,
): Promise<string> => keepPhoto(service, folder, familyId, await drawPhoto(image, size));

export const dropPhoto = ({ db }: Service, path: unknown): void => {
  if (typeof path === 'string') db.run('DELETE FROM photos WHERE path = ?', path);
};

type Photo = Drawn & { family_id: string | null; type: string };

export function photoRoutes({ open, belonging }: Callers, service: Service): void {
  const { db } = service;
  const thumbs = new Map<string, Buffer>();
  const find = (path: string) => db.get<Photo>('SELECT * FROM photos WHERE path = ?', path);

  const drawnCover = async (name: string, small: boolean) => {
    const file =
      /^[\w-]+\.webp$/.test(name) && (await readFile(join(COVERS, name)).catch(() => null));
    if (!file || !small) return file;
    const thumb = thumbs.get(name) ?? (await sharp(file).resize(240).webp().toBuffer());
    thumbs.set(name, thumb);
    return thumb;
  };

  // The app asks for covers without a token, so whoever knows a cover's address may see it.
  for (const folder of ['covers', 'thumbs']) {
    open.get(`/${folder}/:name`, async ({ param, reply }) => {
      const small = folder === 'thumbs';
      const keepFor = (age: string) => reply.header('Cache-Control', `public, max-age=${age}`);
      const drawn = await drawnCover(param('name'), small);
      if (drawn) return keepFor('604800').type('image/webp').send(drawn);
      const photo = find(`/covers/${param('name')}`);
      if (!photo) throw missing('no_shared_cover');
      // This name never stands for another picture, so the browser needs to fetch it only once.
      keepFor('31536000, immutable');
      return reply.type(photo.type).send(Buffer.from(small ? photo.thumb : photo.bytes));
    });
  }

  for (const folder of ['avatars', 'location_photos', 'word_photos']) {
    belonging.get(`/${folder}/:name`, ({ who, param, query, reply }) => {
      const path = `/${folder}/${param('name')}`;
      const photo = find(path);
      const mine =
        photo &&
        (photo.family_id
          ? photo.family_id === who.familyId && who.status === 'active'
          : db.get(
              `SELECT 1 FROM users u JOIN members m ON m.user_id = u.id
               WHERE u.avatar_url = ? AND m.family_id = ?`,
              path,
              who.familyId,
            ));
      if (!photo || !mine) throw missing('image_missing');
      reply.header('Cache-Control', 'private, max-age=604800');
      const bytes = query.text('size') === 'thumb' ? photo.thumb : photo.bytes;
      return reply.type(photo.type).send(Buffer.from(bytes));
    });
  }
}
