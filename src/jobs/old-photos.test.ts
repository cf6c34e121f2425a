/*
 * Gives cached photos different ages and checks which of them `removeOldPhotos` deletes.
 */
import { utimes } from 'node:fs/promises';

import { cache } from '@/platform/files';
import { kvSet } from '@/store/kv';

import { removeOldPhotos } from './old-photos';

test('old photos go, unless something still needs them', async () => {
  const paths = ['Camera/old.jpg', 'Camera/needed.jpg', 'ImagePicker/new.jpg', 'other/old.jpg'];
  const uris: string[] = [];
  for (const path of paths) {
    await cache.write(path, 'QUJD');
    const uri = (await cache.uri(path))!;
    uris.push(uri);
    // The limit is two days, so three days is too old and one is not. 'other/old.jpg' stays
    // because its folder isn't cleared.
    const daysAgo = path.includes('new') ? 1 : 3;
    const time = Date.now() / 1000 - daysAgo * 86_400;
    await utimes(uri.slice('file://'.length), time, time);
  }
  // A stored draft that mentions the second photo keeps it.
  await kvSet('scan_drafts', JSON.stringify([{ photoUri: uris[1] }]));
  await removeOldPhotos();
  const [gone, ...rest] = await Promise.all(paths.map(cache.uri));
  expect(gone).toBeNull();
  expect(rest).toEqual(uris.slice(1));
});
