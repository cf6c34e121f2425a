/*
 * Stores a book in each kind of place, reads the places back from the local database and checks
 * both their full names and their short ones.
 */
import { resetLocalData } from '@/store/db';
import { getOwnLocations, setBookLocation } from '@/store/book-places';
import { ensureLender } from '@/store/lenders';
import { addShelfPhoto, createLocation, createSpot } from '@/store/locations';
import { strings } from '@/strings';

import { insert, insertBooks } from '../../tests/support/rows';
import { chainEnd, chainPath } from './place-path';

test('each place is called the same wherever it is named', async () => {
  await resetLocalData();
  const hall = await createLocation('Hall', 'QUJD');
  const second = await addShelfPhoto(hall, 'QUJD');
  const box = { x: 0.1, y: 0.1, w: 0.2, h: 0.2 };
  // Each key is the expected path and also serves as the book's id. The order matters: the unnamed
  // spot is the second one made in the hall, and is called Spot 2 although it is the first on its
  // photo.
  const places = {
    Hall: hall,
    'Hall › Photo 2 of 2': second,
    'Hall › top': await createSpot(hall, box, 'top'),
    'Hall › Spot 2': await createSpot(second, box),
    'Unnamed spot': await createLocation('', 'QUJD'),
    Library: (await ensureLender('Library')).id,
  };
  const t = strings('en');
  for (const [path, id] of Object.entries(places)) {
    await insertBooks({ id: path });
    await insert('family_books', { id: path, book_id: path });
    await setBookLocation(path, id);
  }
  const found = await getOwnLocations(Object.keys(places));
  const said = [...found].map(([path, chain]) => [path, chainPath(chain, t), chainEnd(chain, t)]);
  // Without this, an empty result would pass the loop below.
  expect(said).toHaveLength(6);
  for (const [path, whole, end] of said) {
    expect([whole, end]).toEqual([path, path!.split(' › ').at(-1)]);
  }
});
