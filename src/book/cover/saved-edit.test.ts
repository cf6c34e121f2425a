/*
 * Follows a saved cover photo through a sync that gives its book a new id: it must still be found,
 * replaced and cleared under that id.
 */
import { documents } from '@/platform/files';
import { addLocalBook } from '@/store/scanned-books';
import { bookIdNow, syncFresh } from '@/sync';

import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { clearSavedCoverEdit, getSavedCoverEdit, saveCoverEdit } from './saved-edit';

test('the photo of a book made offline is there under the id that the sync gives it', async () => {
  const service = await serviceForTest();
  await signIn(service);
  // Saving copies bytes without decoding them, so plain text can stand for a picture.
  await documents.writeText('photo', 'the whole photo');
  const photo = (await documents.uri('photo'))!;
  const { id } = await addLocalBook({ isbn: null, title: 'Hats' });
  await saveCoverEdit(id, photo, { width: 30, height: 40, coverUrl: null });
  await syncFresh();

  const now = bookIdNow(id);
  expect(now).not.toBe(id);
  // The saved cover address is still null, so it isn't compared with the one asked for.
  const saved = await getSavedCoverEdit(now, '/covers/a-ph.jpg');
  expect(saved).toMatchObject({ width: 30, height: 40 });
  await saveCoverEdit(now, saved!.uri, { ...saved!, coverUrl: '/covers/b-ph.jpg' });
  // Now an address is stored, and a different one means that the photo no longer belongs to the
  // cover.
  expect(await getSavedCoverEdit(now, '/covers/a-ph.jpg')).toBeNull();
  expect(await getSavedCoverEdit(now, '/covers/b-ph.jpg')).not.toBeNull();
  await clearSavedCoverEdit(now);
  expect(await getSavedCoverEdit(now)).toBeNull();
  await service.close();
});
