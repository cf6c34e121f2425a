import {
  type ImagePickerOptions,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  requestMediaLibraryPermissionsAsync,
} from 'expo-image-picker';

import { pickerLeaves } from './picker-leaves';

export type PhotoOrigin = 'camera' | 'library';

export type Picked = { kind: 'ok'; photos: { uri: string }[] } | { kind: 'cancelled' | 'denied' };

export interface PickOptions {
  /** Lets the user crop the photo to a square, where the phone offers that. */
  square?: boolean;
  quality?: number;
  /** How many photos the user may choose from the library at once. */
  limit?: number;
}

/**
 * Asks for access to the camera or the photos, then for photos; there is at least one when the
 * answer is "ok".
 */
export async function pickPhotos(
  from: PhotoOrigin,
  { square = false, quality = 1, limit = 1 }: PickOptions = {},
): Promise<Picked> {
  const ask =
    from === 'camera' ? requestCameraPermissionsAsync : requestMediaLibraryPermissionsAsync;
  if (!(await ask()).granted) return { kind: 'denied' };
  const options: ImagePickerOptions = {
    mediaTypes: ['images'],
    quality,
    allowsEditing: square,
    aspect: square ? [1, 1] : undefined,
  };
  const { assets } = await (
    from === 'camera'
      ? launchCameraAsync(options)
      : launchImageLibraryAsync({
          ...options,
          allowsMultipleSelection: limit > 1,
          selectionLimit: limit,
        })
  ).finally(pickerLeaves);
  // Not every platform keeps to the limit.
  const photos = (assets ?? []).filter(({ uri }) => uri).slice(0, limit);
  return photos.length > 0 ? { kind: 'ok', photos } : { kind: 'cancelled' };
}
