/*
 * Draws a photo for each part of the bookcases, then stores the photos as places, with a spot for
 * each named board. The two steps are apart because drawing is asynchronous, while `fillPlaces`
 * runs inside the caller's transaction.
 */
import { drawPhoto, keepPhoto } from '../core/photos';
import { BOOKCASES, bookcaseId, photoId, spotId } from './bookcases';
import { type Filler } from './filler';
import { drawShelf } from './shelf-photo';

/** The photos of all bookcases, in one list. */
export const drawPlaces = () =>
  Promise.all(
    BOOKCASES.flatMap(({ key, name, wood, photos }) =>
      photos.map(async (boards, photo) => {
        const books = boards.map((board) => board.books);
        const picture = await drawPhoto(await drawShelf(books, wood));
        return { key, name, photo, boards, picture };
      }),
    ),
  );

export function fillPlaces(
  { service, familyId, add, ago }: Filler,
  places: Awaited<ReturnType<typeof drawPlaces>>,
): void {
  // Each place gets a later time than the one before, since the app sorts places by it.
  let second = 10;
  // Starting at 10 keeps the seconds at two digits, so the times also sort as text. Up to 59, that
  // is enough for 50 places.
  const nextMoment = () => ago(300, `20:00:${second++}`);
  for (const { key, name, photo, boards, picture } of places) {
    const photo_url = keepPhoto(service, 'location_photos', familyId, picture);
    const values =
      photo === 0
        ? { name, role: 'shelf' }
        : { name: '', role: 'photo', parent_id: bookcaseId(key) };
    const id = photoId(key, photo);
    add('book_locations', { ...values, kind: 'home', photo_url, created_at: nextMoment() }, { id });
    boards.forEach(({ spot }, at) => {
      if (spot === undefined) return;
      // Fractions of the picture's size. The second of three boards gets y = 1.06 / 3, about 0.35,
      // and h = 0.3. `at` also counts boards without a spot, so the region stays on the right
      // board.
      const region = { x: 0.03, y: (at + 0.06) / boards.length, w: 0.94, h: 0.9 / boards.length };
      add(
        'book_locations',
        {
          name: spot,
          kind: 'home',
          role: 'spot',
          parent_id: id,
          region: JSON.stringify(region),
          created_at: nextMoment(),
        },
        { id: spotId(key, photo, at) },
      );
    });
  }
}
