import { savePhoto } from '../core/photos';
import { BOOKCASES, bookcaseId, photoId, spotId } from './bookcases';
import { type Filler } from './filler';
import { drawShelf } from './shelf-photo';

/** Pictures take their time, so the places come last. */
export async function fillPlaces({ service, familyId, add, ago }: Filler): Promise<void> {
  // One after another, as they are counted.
  let second = 10;
  const nextMoment = () => ago(300, `20:00:${second++}`);
  for (const { key, name, wood, photos } of BOOKCASES) {
    for (const [photo, boards] of photos.entries()) {
      const image = await drawShelf(
        boards.map(({ books }) => books),
        wood,
      );
      const photo_url = await savePhoto(service, 'location_photos', familyId, image);
      const values =
        photo === 0
          ? { name, role: 'shelf' }
          : { name: '', role: 'photo', parent_id: bookcaseId(key) };
      const id = photoId(key, photo);
      add(
        'book_locations',
        { ...values, kind: 'home', photo_url, created_at: nextMoment() },
        { id },
      );
      boards.forEach(({ spot }, at) => {
        if (spot === undefined) return;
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
}
