/*
 * Picks photos through the browser's file dialog and hands them on as object URLs, without asking
 * for permission first.
 */
import { chooseFiles } from './file-dialog.web';
import { type Picked, type PickOptions, type PhotoOrigin } from './picker';

export type { PhotoOrigin, Picked, PickOptions } from './picker';

export async function pickPhotos(
  from: PhotoOrigin,
  { limit = 1 }: PickOptions = {},
): Promise<Picked> {
  const files = await chooseFiles({
    accept: 'image/*',
    multiple: limit > 1,
    camera: from === 'camera',
  });
  // The dialog knows no limit.
  const photos = files.slice(0, limit).map((file) => ({ uri: URL.createObjectURL(file) }));
  // No files count as cancelled, and "denied" never comes from here.
  return photos.length > 0 ? { kind: 'ok', photos } : { kind: 'cancelled' };
}
