import { documents } from '@/platform/files';

/** The pictures of places at home that were taken on this device, one file for each place. */
const FOLDER = 'location_photos';

const fileOf = (locationId: string) => `${FOLDER}/${locationId}.jpg`;

export const localPhotoUri = (locationId: string): Promise<string | null> =>
  documents.uri(fileOf(locationId)).catch(() => null);

/** False when the file could not be written; the picture must then be kept elsewhere. */
export async function writeLocalPhoto(locationId: string, base64: string): Promise<boolean> {
  try {
    await documents.write(fileOf(locationId), base64);
    return (await documents.uri(fileOf(locationId))) !== null;
  } catch {
    return false;
  }
}

/**
 * The picture as base64, null only when there is no such file. Any other failure is the caller's:
 * a picture that cannot be read right now must not be taken for one that is gone.
 */
export const readLocalPhoto = (locationId: string): Promise<string | null> =>
  documents.read(fileOf(locationId));

export const deleteLocalPhoto = (locationId: string): Promise<void> =>
  documents.remove(fileOf(locationId)).catch(() => {});

export const wipeLocalPhotos = (): Promise<void> => documents.remove(FOLDER).catch(() => {});
