/*
 * Offers the camera, the library and, if there is a photo, its removal in one option sheet.
 * `choose` holds no photo itself: it gets the present one and reports through the callback passed
 * with it, so one sheet can serve several people.
 */
import { type Option, useOptionSheet } from '@/ui/option-sheet';
import { MIcon } from '@/ui/symbols';
import { useStrings } from '@/ui/use-strings';

import { type OwnPhoto, pickOwnPhoto } from '../child/own-photo';

/** Lets somebody take, choose or drop the photo of a person: render `element`, call `choose`. */
export function usePhotoChoice() {
  const { settingsPage: t } = useStrings();
  const { show, element } = useOptionSheet();

  const choose = (photo: OwnPhoto | null, onPick: (photo: OwnPhoto | null) => void) => {
    const options: Option[] = [
      {
        label: t.avatarCamera,
        icon: <MIcon name="photoCamera" />,
        onPress: () => void pickOwnPhoto('camera', onPick),
      },
      {
        label: t.avatarLibrary,
        icon: <MIcon name="photoLibrary" />,
        onPress: () => void pickOwnPhoto('library', onPick),
      },
    ];
    // Removal is reported as null, through the same callback as a new photo. Without a photo there
    // is nothing to remove, so the option is left out.
    if (photo) options.push({ label: t.avatarRemove, tone: 'danger', onPress: () => onPick(null) });
    show({ title: photo ? t.avatarChange : t.avatarSet, options });
  };
  return { choose, element };
}
