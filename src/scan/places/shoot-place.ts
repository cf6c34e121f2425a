/*
 * Leads from a photo of a bookcase to the place where the batch goes. `beginPlacePhoto` notes in
 * `addTo` what the photo is for, and `shootPlace` acts on it: it either stores the photo with that
 * bookcase or keeps it as `placePhoto` until `savePlace` gives it a name. Afterwards the visit
 * returns to barcodes with the spot layer open, where `pickSpot` can narrow the place down. A
 * visit with `placeOnly` leaves the page instead.
 */
import { type Href, router } from 'expo-router';

import { locationPhotoSource } from '@/api/images';
import { notify } from '@/capsule';
import { type LocationDraft } from '@/places/editor/location-editor';
import { type LocationPick } from '@/places/spots/shelf-spots-layer';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { editPicture } from '@/platform/picture';
import { kvSet } from '@/store/kv';
import { addShelfPhoto, createLocation } from '@/store/locations';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { oneCapture } from '../camera/take-photo';
import { hideBanner, showBanner, tellFailure } from '../camera/tell';
import { setCapture } from '../visit/capture';
import { type Visit } from '../visit/visit';

/** The bookcase that the last batch went to. */
export const LAST_SHELF = 'last_shelf_id';

const QUALITY = 0.7;
const JPEG = { quality: 0.75 };
const scaled = () => ({ ...JPEG, width: 1280 });

/** Leaves a page that was opened only to photograph a place. */
const leavePlaceOnly = () =>
  router.canGoBack() ? router.back() : router.replace('/locations' as Href);

/** Photographs one more part of a bookcase, or a new place. */
export function beginPlacePhoto(visit: Visit, addTo: string | null = null): void {
  // `addTo` is written even when null, so a bookcase noted for an earlier photo isn't used again.
  hideBanner(visit);
  setCapture(visit, 'location');
  visit.put({ spotLayer: null, addTo });
}

/** No photo after all: back to the bookcase that it was meant for. */
export function exitPlacePhoto(visit: Visit): void {
  visit.put({ placePhoto: null });
  if (visit.placeOnly) {
    leavePlaceOnly();
    return;
  }
  // Read before it is cleared below. With 'b1' the layer of that bookcase opens again; with null
  // no layer opens.
  const { addTo } = visit.get();
  setCapture(visit, 'barcode');
  visit.put({ addTo: null, spotLayer: addTo ? { shelfId: addTo } : null });
}

/**
 * Gives null when there is no photo to go on with, such as no camera view or a library pick that
 * isn't 'ok'. Only a denied library is told to the user here.
 */
async function takePlace(visit: Visit, from: PhotoOrigin): Promise<string | null> {
  if (from === 'camera') {
    const shot = await oneCapture(visit, async () =>
      visit.views.camera()?.takePictureAsync({ quality: QUALITY }),
    );
    return shot?.uri ?? null;
  }
  const picked = await pickPhotos('library', { quality: QUALITY });
  if (picked.kind === 'denied') showBanner(visit, currentStrings().needLibraryPerm);
  return picked.kind === 'ok' ? picked.photos[0]!.uri : null;
}

/**
 * Failures, also those from `addPhoto`, end in `tellFailure`, so the caller has nothing to catch.
 */
export async function shootPlace(visit: Visit, from: PhotoOrigin): Promise<void> {
  try {
    const uri = await takePlace(visit, from);
    if (!uri) return;
    const picture = await editPicture(uri, scaled);
    const { addTo } = visit.get();
    if (addTo) await addPhoto(visit, addTo, picture.base64);
    else visit.put({ placePhoto: picture.uri });
  } catch (error) {
    tellFailure(visit, error);
  }
}

/** One more photo of a bookcase that is there already. */
async function addPhoto(visit: Visit, shelfId: string, base64: string | null): Promise<void> {
  if (!base64) throw new Error(currentStrings().scan.locPhotoFailed);
  // `addTo` is cleared only once the photo is stored, so after a failure the next photo still goes
  // to the same bookcase.
  const photoId = await visit.guard(addShelfPhoto(shelfId, base64));
  visit.put({ addTo: null });
  void sync();
  if (visit.placeOnly) {
    leavePlaceOnly();
    return;
  }
  setCapture(visit, 'barcode');
  visit.put({ spotLayer: { shelfId, photoId } });
}

/** A new place gets its name; this batch goes there. */
export async function savePlace(visit: Visit, { base64, name }: LocationDraft): Promise<void> {
  const { placePhoto } = visit.get();
  const t = currentStrings();
  const plain = async () => placePhoto && (await editPicture(placePhoto, () => JPEG)).base64;
  // The picture from the editor wins. If it is empty, the photo taken before is encoded again.
  const image = base64 || (await plain());
  if (!image) throw new Error(t.scan.locPhotoFailed);
  // `placePhoto` stays until the place exists, so a failure doesn't lose the photo. Errors here
  // reach the caller.
  const id = await visit.guard(createLocation(name, image));
  visit.put({ placePhoto: null });
  void sync();
  if (visit.placeOnly) {
    const said = name.trim() || t.locationUnnamed;
    notify(t.locationsPage.addedHome(said), { tone: 'success' });
    leavePlaceOnly();
    return;
  }
  // If no source is found for the new photo, the card shows the image from memory.
  const own = await locationPhotoSource(id, null).catch(() => null);
  const thumb = own ?? { uri: `data:image/jpeg;base64,${image}` };
  await visit.guard(kvSet(LAST_SHELF, id));
  setCapture(visit, 'barcode');
  // The place is the whole bookcase, so its id serves as photo key and shelf id too, and there is
  // no region.
  visit.put({
    place: { id, name: name.trim(), kind: 'home', thumb, region: null, photoKey: id, shelfId: id },
    spotLayer: { shelfId: id },
  });
}

/** From now on the scanned books go to the picked spot. */
export async function pickSpot(visit: Visit, pick: LocationPick): Promise<void> {
  const { id, label: name, source: thumb, region, photoKey, shelfId } = pick;
  visit.put({
    place: { id, name, kind: 'home', thumb, region, photoKey, shelfId },
    spotLayer: null,
  });
  showBanner(visit, currentStrings().scan.locPickedNamed(name));
  // The batch has its place already, so failing to remember the bookcase is ignored.
  await kvSet(LAST_SHELF, shelfId).catch(() => undefined);
  void sync();
}
