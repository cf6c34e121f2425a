/*
 * Runs the functions for places against the local database, mostly on one bookcase with three
 * photos and three spots. The tests change that tree by reordering, merging and deleting, or
 * damage its rows directly, then read it back through `listShelves`, `getLocationChain` and the
 * lookups for books. The two ways of reading number the spots separately, so both are checked.
 */
import {
  getBookLocation,
  getEffectiveBookLocation,
  getLocation,
  getLocationChain,
  setBookLocation,
} from './book-places';
import { getDb, resetLocalData } from './db';
import {
  addShelfPhoto,
  countBooksAtLocation,
  createLocation,
  createSpot,
  deleteLocation,
  listRecentLocationNames,
  listShelves,
  mergeShelfInto,
  renameLocation,
  renameSpot,
  reorderShelfPhotos,
} from './locations';
import { localPhotoUri } from '@/lib/location-photo-files';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

beforeEach(() => resetLocalData());

const BOX = { x: 0, y: 0, w: 0.5, h: 0.5 };

/**
 * Reads the raw column, which may still hold the id of a deleted bookcase when `getBookLocation`
 * returns null.
 */
const placeOf = async (bookId: string) =>
  (await rowsOf('family_books', `book_id = '${bookId}'`))[0]!.location_id;

const chainOf = async (id: string) => getLocationChain((await getLocation(id))!);

/**
 * The first spot is created on the second photo and the other two on the first, so the order of
 * creation differs from the order in which spots are counted.
 */
async function bookcase() {
  const id = await createLocation(' Hall ', 'QUJD');
  const second = await addShelfPhoto(id, 'QUJD');
  const third = await addShelfPhoto(id, 'QUJD');
  const spots = [
    await createSpot(second, BOX),
    await createSpot(id, BOX),
    await createSpot(id, BOX, 'top'),
  ];
  return { id, second, third, spots };
}

test('spots are counted through the photos of a bookcase', async () => {
  const { id, second, third, spots } = await bookcase();
  // The first photo has two spots, so the only spot of the second photo is number 3, while
  // `photoIndex` counts from 0.
  expect(await chainOf(spots[0]!)).toMatchObject({
    photoIndex: 1,
    photoTotal: 3,
    shelf: { id },
    photo: { id: second },
    spot: { ordinal: 3, region: BOX },
  });
  const [shelf] = await listShelves();
  expect(shelf!.photos.map((photo) => photo.spots.map((spot) => spot.ordinal))).toEqual([
    [1, 2],
    [3],
    [],
  ]);
  expect(shelf!.photos[0]).toMatchObject({ local_photo: id });

  // The unknown id is ignored, and `second`, which isn't named, goes to the end.
  await reorderShelfPhotos(id, [third, 'unknown', id]);
  expect((await listShelves())[0]!.photos.map((photo) => photo.id)).toEqual([third, id, second]);
  expect((await chainOf(id)).photoIndex).toBe(1);
  const added = await addShelfPhoto(id, 'QUJD');
  // Reordering gave the three photos the keys 0 to 2, so the next photo gets 3.
  expect(await getLocation(added)).toMatchObject({ sort_order: 3 });
});

test('an unreadable spot is not shown, and one without its photo stands for itself', async () => {
  const { id, second, spots } = await bookcase();
  await (await getDb()).run(`UPDATE book_locations SET region = '{' WHERE id = ?`, [spots[1]!]);
  expect((await listShelves())[0]!.photos[0]!.spots).toMatchObject([{ name: 'top', ordinal: 1 }]);
  expect((await chainOf(spots[2]!)).spot).toMatchObject({ ordinal: 2 });
  // With no readable region the spot is treated as a photo of its own, hence a total of 1.
  expect(await chainOf(spots[1]!)).toMatchObject({ spot: null, photoTotal: 1 });
  await (await getDb()).run(`UPDATE book_locations SET deleted = 1 WHERE id = ?`, [second]);
  expect(await chainOf(spots[0]!)).toMatchObject({ spot: null, shelf: { id: spots[0] } });
  // `third` is the only photo left, and with its bookcase gone it counts as a bookcase itself.
  await (await getDb()).run(`UPDATE book_locations SET deleted = 1 WHERE id = ?`, [id]);
  expect(await listShelves()).toHaveLength(1);
});

test('books move up when their spot or photo goes, and lose their place with the bookcase', async () => {
  const { id, second, third, spots } = await bookcase();
  await insertBooks(
    { id: 'a', shelved: true },
    { id: 'b', shelved: true },
    { id: 'c', shelved: true },
  );
  await setBookLocation('a', spots[0]!);
  await setBookLocation('b', spots[2]!);
  await setBookLocation('c', third);
  // The three books stand at a spot of the second photo, a spot of the first and the third photo,
  // so the count has to reach two levels down.
  expect(await countBooksAtLocation(id)).toBe(3);
  expect(await countBooksAtLocation(id, 'a')).toBe(2);

  // The first photo is the row of the bookcase itself, so the book of its spot moves to `id`.
  await deleteLocation(spots[2]!);
  expect([await placeOf('a'), await placeOf('b'), await placeOf('c')]).toEqual([
    spots[0],
    id,
    third,
  ]);
  // The spot goes together with its photo, and its book skips the deleted photo and lands at the
  // bookcase.
  await deleteLocation(second);
  expect(await placeOf('a')).toBe(id);
  expect(await getLocation(spots[0]!)).toBeNull();
  expect(await localPhotoUri(second)).toBeNull();
  expect((await listShelves())[0]).toMatchObject({ count: 3 });

  // A bookcase has nothing above it, so the books keep its id in their rows and the lookups find
  // no place for it.
  await deleteLocation(id);
  expect(await placeOf('a')).toBe(id);
  expect(await getBookLocation('a')).toBeNull();
  expect(await getEffectiveBookLocation('a')).toBeNull();
  expect(await rowsOf('location_photos')).toEqual([]);
});

test('a book stands with its set until it has a place of its own', async () => {
  const { id, spots } = await bookcase();
  await insertBooks(
    { id: 'set', kind: 'set', shelved: true },
    { id: 'volume', kind: 'volume', parent_id: 'set', shelved: true },
    { id: 'boxed', kind: 'volume', parent_id: 'set' },
  );
  await insert('family_sets', { id: 'box' });
  await insert('family_books', { id: 'x', book_id: 'boxed', set_id: 'box' });
  await setBookLocation('set', spots[0]!);
  expect(await getEffectiveBookLocation('volume')).toMatchObject({
    inherited: true,
    location: { id: spots[0] },
    chain: { spot: { ordinal: 3 } },
  });
  // `boxed` has the other set as its `set_id`, so it doesn't take the place of its `parent_id`.
  expect(await getEffectiveBookLocation('boxed')).toBeNull();
  // The set and the volume that stands with it add one to the count, not two.
  expect((await listShelves())[0]).toMatchObject({ id, count: 1 });

  const own = await createLocation('Bedroom', 'QUJD');
  await setBookLocation('volume', own);
  // The volume still holds the id of the deleted bookcase, so it doesn't fall back on the place of
  // its set.
  await deleteLocation(own);
  expect(await getEffectiveBookLocation('volume')).toBeNull();
});

test('a bookcase of one photo can become a photo of another', async () => {
  const { id, second, spots } = await bookcase();
  const single = await createLocation('Door', 'QUJD');
  const spot = await createSpot(single, BOX);
  await insert('book_locations', { id: 'lib', name: 'Library', kind: 'lender' });
  // In order: a bookcase into itself, one with further photos, a spot as target, a lender as
  // target, a lender as source, and a target that doesn't exist.
  const refused = [
    [single, single],
    [id, single],
    [single, spots[0]!],
    [single, 'lib'],
    ['lib', id],
    [single, 'gone'],
  ];
  for (const [source, target] of refused)
    expect(await mergeShelfInto(source!, target!)).toBe(false);

  expect(await mergeShelfInto(single, id)).toBe(true);
  // The bookcase had three photos, so the merged one comes fourth, at index 3, and its spot comes
  // along.
  expect(await chainOf(spot)).toMatchObject({ photoIndex: 3, photoTotal: 4, shelf: { id } });
  const other = await createLocation('Attic', 'QUJD');
  // The target is itself a photo here, so `other` reaches the bookcase in two steps, by way of
  // `second`.
  expect(await mergeShelfInto(other, second)).toBe(true);
  expect((await chainOf(other)).shelf.id).toBe(id);
});

test('blank names clear a spot and nothing else; recent names come once', async () => {
  const { id, spots } = await bookcase();
  await renameLocation(id, '  ');
  await renameSpot(spots[2]!, ' ');
  expect(await getLocation(id)).toMatchObject({ name: 'Hall' });
  expect(await getLocation(spots[2]!)).toMatchObject({ name: '' });
  await createLocation('Attic', 'QUJD');
  await createLocation('Hall', 'QUJD');
  await createLocation('', 'QUJD');
  // The second `Hall` is newer than `Attic`, so the name comes first, and the nameless bookcase is
  // left out.
  expect(await listRecentLocationNames()).toEqual(['Hall', 'Attic']);
});
