import { documents } from '@/platform/files';

/** The pictures of places at home that were taken on this device, one file for each place. */
const FOLDER = 'location_photos';

/** Ids come from other phones too: one that could lead to another folder has no file. */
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
    // Half a picture would be shown in place of the service's copy.
    await deleteLocalPhoto(locationId);
    return false;
  }
}

/**
 * The picture as base64, null only when there is no such file. Any other failure is the caller's:
 * a picture that cannot be read right now must not be taken for one that is gone.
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
