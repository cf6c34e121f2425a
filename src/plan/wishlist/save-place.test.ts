/*
 * Runs savePlace on the local database and reads back the rows it leaves. One test saves under an
 * id that has since changed, the other makes the second write fail and expects the first to be
 * undone with it.
 */
import { getDb, resetLocalData } from '@/store/db';
import { ensureOnShelf } from '@/store/shelf';
import { tellRenamedBooks } from '@/sync/former-ids';

import { insertBooks, rowsOf } from '../../../tests/support/rows';
import { savePlace } from './save-place';

const PHOTO = 'AAAA';

beforeEach(() => resetLocalData());

test('a book that the service has renamed meanwhile still gets its place', async () => {
  await insertBooks({ id: 'everywhere' });
  await ensureOnShelf('everywhere');
  // From here on bookIdNow turns 'here' into 'everywhere', the only id that has a row on the
  // shelf.
  tellRenamedBooks([{ from: 'here', to: 'everywhere' }]);
  await savePlace({ book_id: 'here', title: 'Found' }, ' Blue shelf ', PHOTO);
  const [place] = await rowsOf('book_locations');
  expect(place).toMatchObject({ name: 'Blue shelf', role: 'shelf' });
  expect(await rowsOf('family_books')).toMatchObject([{ location_id: place!.id }]);
});

test('when the book can’t be put there, no bookcase is left behind', async () => {
  const db = await getDb();
  await insertBooks({ id: 'full', shelved: true });
  // The bookcase is inserted before family_books is updated, so this abort comes when there is
  // already a row to roll back.
  await db.run(
    `CREATE TRIGGER fails BEFORE UPDATE ON family_books BEGIN SELECT RAISE(ABORT, 'full'); END`,
  );
  try {
    await expect(savePlace({ book_id: 'full', title: 'Full' }, 'Shelf', PHOTO)).rejects.toThrow(
      'full',
    );
    expect(await rowsOf('book_locations')).toEqual([]);
  } finally {
    // Runs even when an expectation fails, so the trigger can't abort updates in a later test.
    await db.run('DROP TRIGGER fails');
  }
});
