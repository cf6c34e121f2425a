import { documents } from '@/platform/files';

/** The pictures of places at home that were taken on this device, one file for each place. */
const FOLDER = 'location_photos';

/** Null for an id that could lead into another folder: ids also come from other phones. */
const fileOf = (locationId: string) =>
  /^[\w-]+$/.test(locationId) ? `${FOLDER}/${locationId}.jpg` : null;

export async function localPhotoUri(locationId: string): Promise<string | null> {
  const file = fileOf(locationId);
  return file && documents.uri(file).catch(() => null);
}

/** False when the file could not be written; the picture must then be kept elsewhere. */
export async function writeLocalPhoto(locationId: string, base64: string): Promise<boolean> {
  const file = fileOf(locationId);
  if (!file) return false;
  try {
    await documents.write(file, base64);
    return (await documents.uri(file)) !== null;
  } catch {
    // Otherwise half a picture would be shown instead of the service's copy.
    await deleteLocalPhoto(locationId);
    return false;
  }
}

/**
 * The picture as base64, null only when there is no such file. Throws if the file can't be read
 * right now, so that the caller doesn't think that the picture is lost.
 */
export async function readLocalPhoto(locationId: string): Promise<string | null> {
  const file = fileOf(locationId);
  return file && documents.read(file);
}

export async function deleteLocalPhoto(locationId: string): Promise<void> {
  const file = fileOf(locationId);
  if (file) await documents.remove(file).catch(() => {});
}

export const wipeLocalPhotos = (): Promise<void> => documents.remove(FOLDER).catch(() => {});
