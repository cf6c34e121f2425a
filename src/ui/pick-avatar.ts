/*
 * Lets the user pick a photo and turns it into a square avatar, returned as a URI with base64
 * text. `pickAvatar` hands `avatarEdit` to `editPicture` as a function, since the crop depends on
 * the picture's size.
 */
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { editPicture, type PictureEdit, type PictureSize } from '@/platform/picture';

/** The longest side of an avatar, in pixels. */
export const AVATAR_SIZE = 512;

type AvatarPick = { kind: 'ok'; uri: string; base64: string } | { kind: 'cancelled' | 'denied' };

/** The middle of the picture, square and no larger than needed. */
function avatarEdit({ width, height }: PictureSize): PictureEdit {
  const side = Math.min(width, height);
  // For 801 by 600, `side` is 600 and the crop starts at x = 100 (100.5 rounded down), y = 0.
  const middle = (length: number) => Math.floor((length - side) / 2);
  return {
    crop:
      width === height
        ? undefined
        : { originX: middle(width), originY: middle(height), width: side, height: side },
    ...(side > AVATAR_SIZE && { width: AVATAR_SIZE, height: AVATAR_SIZE }),
    quality: 0.82,
  };
}

export async function pickAvatar(source: PhotoOrigin): Promise<AvatarPick> {
  const picked = await pickPhotos(source, { square: true });
  if (picked.kind !== 'ok') return picked;
  const { uri, base64 } = await editPicture(picked.photos[0].uri, avatarEdit);
  // An `ok` result has to carry base64 text; without it the pick counts as cancelled.
  return base64 ? { kind: 'ok', uri, base64 } : { kind: 'cancelled' };
}
