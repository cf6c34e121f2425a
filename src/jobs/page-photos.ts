import { inTurn } from '@/lib/in-turn';
import { scopeGuard } from '@/lib/scope';
import { withLongest } from '@/lib/with-longest';
import { editPicture } from '@/platform/picture';
import { kvDelForgotten, kvGet, kvSet } from '@/store/kv';

/** The most photos that one submission takes. */
export const PAGE_EVIDENCE_MAX_PAGES = 10;
const shrunk = withLongest(1600, 0.85);

/**
 * The keys of photos that a browser keeps begin with this. Each photo is an entry of its own, and
 * goes when no other entry names it any more.
 */
export const KEPT_PHOTO = 'page_photo:';

/**
 * A browser forgets a photo when the app's tab is closed or reloaded. The small picture that was
 * stored of the photo stays.
 */
const keptPicture = async (uri: string) =>
  uri.startsWith('blob:') ? kvGet(KEPT_PHOTO + uri).catch(() => null) : null;

const smallPicture = (uri: string) =>
  editPicture(uri, shrunk).then(
    ({ base64 }) => base64 || null,
    () => null,
  );

/**
 * Makes photos of pages small enough to send, one after the other. Null stands for a photo that the
 * phone can't open.
 */
export async function preparePagePhotos(uris: string[]): Promise<(string | null)[]> {
  const images: (string | null)[] = [];
  for (const uri of uris) images.push((await keptPicture(uri)) || (await smallPicture(uri)));
  return images;
}

const keeping = inTurn();

export function keepPagePhotos(uris: string[]): Promise<void> {
  const guard = scopeGuard();
  return keeping(async () => {
    for (const uri of uris) {
      if (!uri.startsWith('blob:') || (await guard(keptPicture(uri)))) continue;
      const image = await guard(smallPicture(uri));
      if (image) await kvSet(KEPT_PHOTO + uri, image);
    }
  });
}

async function photoNow(uri: string): Promise<string | null> {
  if (!uri.startsWith('blob:')) return uri;
  const image = await keptPicture(uri);
  if (!image) return null;
  const photo = await fetch(`data:image/jpeg;base64,${image}`);
  const now = URL.createObjectURL(await photo.blob());
  await kvSet(KEPT_PHOTO + now, image).catch(() => undefined);
  return now;
}

/** Where photos can be found after a start of the app; those that are gone are left out. */
export const photosNow = async (uris: string[]): Promise<string[]> =>
  (await Promise.all(uris.map(photoNow))).filter((uri) => uri !== null);

export const dropForgottenPhotos = (): Promise<void> => kvDelForgotten(KEPT_PHOTO);
