/*
 * Checks where a picture ends up and when it is due for upload, with spies that make the file
 * functions fail. The local data is reset before each test, and the spies are removed after it.
 */
import { deleteLocalPhoto, localPhotoUri, readLocalPhoto } from '@/lib/location-photo-files';
import { documents } from '@/platform/files';

import { getDb, resetLocalData } from './db';
import {
  listPendingLocationPhotos,
  markLocationPhotoGaveUp,
  saveLocalPhoto,
} from './location-photos';
import { insert } from '../../tests/support/rows';

beforeEach(() => resetLocalData());
afterEach(() => jest.restoreAllMocks());

test('a picture waits until the server knows its place, as a file where one can be written', async () => {
  await insert(
    'book_locations',
    { id: 'new', name: 'New', rev: 0 },
    { id: 'known', name: 'Known', rev: 3 },
    { id: 'full', name: 'Full', rev: 3 },
    { id: 'refused', name: 'Refused', rev: 3 },
  );
  const db = await getDb();
  for (const id of ['new', 'known', 'refused']) await saveLocalPhoto(db, id, 'QUJD');
  await markLocationPhotoGaveUp('refused');
  // Leaves half a file behind before it fails, so that the `localPhotoUri` check below shows that
  // the fragment doesn't pass for a picture.
  jest.spyOn(documents, 'write').mockImplementation(async (path) => {
    await documents.writeText(path, 'half a pic');
    throw new Error('the phone is full');
  });
  await saveLocalPhoto(db, 'full', 'QUJD');

  // `new` has rev 0 and `refused` has `uploaded` 2, so the query leaves both out.
  expect(await listPendingLocationPhotos()).toEqual([
    { location_id: 'known', image: '' },
    { location_id: 'full', image: 'QUJD' },
  ]);
  expect(await readLocalPhoto('known')).toBe('QUJD');
  expect(await localPhotoUri('full')).toBeNull();
});

test('only a missing file counts as a missing picture', async () => {
  expect(await readLocalPhoto('nowhere')).toBeNull();
  await deleteLocalPhoto('nowhere');
  // A read that fails for another reason must reject, not return null as a missing file does.
  jest.spyOn(documents, 'read').mockRejectedValue(new Error('the phone is locked'));
  await expect(readLocalPhoto('nowhere')).rejects.toThrow('locked');
});
