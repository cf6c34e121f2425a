import { errorText } from '@/api/errors';
import { type PhotoOrigin } from '@/platform/picker';
import { currentStrings } from '@/strings';
import { pickAvatar } from '@/ui/pick-avatar';
import { tell } from '@/ui/questions';

export interface OwnPhoto {
  uri: string;
  base64: string;
}

/** Lets the user take or choose a person's photo, and says so if that isn't possible. */
export async function pickOwnPhoto(
  from: PhotoOrigin,
  onPick: (photo: OwnPhoto) => void,
): Promise<void> {
  const { settingsPage: t } = currentStrings();
  try {
    const picked = await pickAvatar(from);
    if (picked.kind === 'ok') onPick({ uri: picked.uri, base64: picked.base64 });
    if (picked.kind === 'denied') {
      await tell(from === 'camera' ? t.avatarNeedCamera : t.avatarNeedLibrary);
    }
  } catch (error) {
    await tell(errorText(error));
  }
}
