import { errorText } from '@/api/errors';
import { type PhotoOrigin } from '@/platform/picker';
import { type Option, useOptionSheet } from '@/ui/option-sheet';
import { pickAvatar } from '@/ui/pick-avatar';
import { tell } from '@/ui/questions';
import { MIcon } from '@/ui/symbols';
import { useStrings } from '@/ui/use-strings';

export interface OwnPhoto {
  uri: string;
  base64: string;
}

/** Lets somebody take, choose or drop the photo of a person: render `element`, call `choose`. */
export function usePhotoChoice() {
  const { settingsPage: t } = useStrings();
  const { show, element } = useOptionSheet();

  const pick = async (from: PhotoOrigin, onPick: (photo: OwnPhoto) => void) => {
    try {
      const picked = await pickAvatar(from);
      if (picked.kind === 'ok') onPick({ uri: picked.uri, base64: picked.base64 });
      if (picked.kind === 'denied') {
        await tell(from === 'camera' ? t.avatarNeedCamera : t.avatarNeedLibrary);
      }
    } catch (error) {
      await tell(errorText(error));
    }
  };

  const choose = (photo: OwnPhoto | null, onPick: (photo: OwnPhoto | null) => void) => {
    const options: Option[] = [
      {
        label: t.avatarCamera,
        icon: <MIcon name="photoCamera" />,
        onPress: () => void pick('camera', onPick),
      },
      {
        label: t.avatarLibrary,
        icon: <MIcon name="photoLibrary" />,
        onPress: () => void pick('library', onPick),
      },
    ];
    if (photo) options.push({ label: t.avatarRemove, tone: 'danger', onPress: () => onPick(null) });
    show({ title: photo ? t.avatarChange : t.avatarSet, options });
  };
  return { choose, element };
}
