import { savePhoto } from '../core/photos';
import { type Filler } from './filler';
import { booksAt, type Place, placeId, PLACES } from './shelf';
import { drawShelf } from './shelf-photo';

/** Pictures take their time, so the places come last. */
export async function fillPlaces({ service, familyId, add, ago }: Filler): Promise<void> {
  for (const place of Object.keys(PLACES) as Place[]) {
    const { name, wood } = PLACES[place];
    const image = await drawShelf(booksAt(place).slice(0, 8), wood);
    const photo_url = await savePhoto(service, 'location_photos', familyId, image);
    add(
      'book_locations',
      { name, kind: 'home', role: 'shelf', photo_url, created_at: ago(300) },
      { id: placeId(place) },
    );
  }
}
