import { cache } from '@/platform/files';
import { kvForgotten } from '@/store/kv';

import { dropForgottenPhotos } from './page-photos';

/** Where the camera, the image editor and the picker leave what they make. */
const FOLDERS = ['Camera', 'ImageManipulator', 'ImagePicker'];
const LIFE_MS = 2 * 86_400_000;

/** Otherwise photos would pile up: a phone clears these folders only when its storage is full. */
export async function removeOldPhotos(): Promise<void> {
  for (const folder of FOLDERS) {
    const old = await cache.namesBefore(folder, Date.now() - LIFE_MS);
    for (const name of await kvForgotten(old)) await cache.remove(`${folder}/${name}`);
  }
  await dropForgottenPhotos();
}
