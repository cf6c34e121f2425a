/*
 * Shows a child's picture as a button and asks, on a press, whether to take a new one from the
 * library or the camera, or to remove the present one. It keeps no state: the answer leads to
 * `onRemove`, or to `pickOwnPhoto` with `onPick`, and the picture changes once the caller passes
 * another `photo`.
 */
import { Pressable, View } from 'react-native';

import { ask } from '@/platform/dialog';
import { Avatar } from '@/ui/avatar';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { IconCamera, IconPlus } from '@/ui/icons';
import { themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type OwnPhoto, pickOwnPhoto } from './own-photo';

/**
 * The ring is 8 larger, so 92 across with a radius of 46. Its border takes 2 on each side, which
 * leaves a gap of 2 around the picture.
 */
const SIZE = 84;

interface AvatarControlProps {
  photo: string | null;
  /** Its first character stands in for a missing photo. Empty if no name is known yet. */
  name: string;
  onPick: (picked: OwnPhoto) => void;
  onRemove: () => void;
}

export function AvatarControl({ photo, name, onPick, onRemove }: AvatarControlProps) {
  const { settingsPage: t, common } = useStrings();
  const s = useStyles();
  const c = useColors();

  const choose = async () => {
    dismissKeyboard();
    // There are three buttons in either case: with a photo, removal takes the place of cancelling.
    const answer = await ask({
      title: t.avatarTitle,
      buttons: [
        photo
          ? { label: t.avatarRemove, answer: 'remove', kind: 'destructive' }
          : { label: common.cancel, answer: 'cancel', kind: 'cancel' },
        { label: t.avatarLibrary, answer: 'library' },
        { label: t.avatarCamera, answer: 'camera' },
      ],
    });
    // Any other answer, such as `cancel`, falls through both tests and changes nothing.
    if (answer === 'remove') onRemove();
    if (answer === 'library' || answer === 'camera') await pickOwnPhoto(answer, onPick);
  };

  // Without a photo and a name there is no character to draw either, so a dashed ring with a plus
  // invites the first photo.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t.avatarTitle}
      onPress={() => void choose()}
      style={s.control}
    >
      {photo || name ? (
        <View style={s.ring}>
          <Avatar name={name} size={SIZE} photo={photo} selected={!photo} />
        </View>
      ) : (
        <View style={[s.ring, s.empty]}>
          <IconPlus size={26} color={c.ink3} />
        </View>
      )}
      <View style={s.badge}>
        <IconCamera size={14} color={c.onInk} />
      </View>
    </Pressable>
  );
}

/**
 * The badge's border has the colour of the sheet, which sets it off from the ring it overlaps.
 */
const useStyles = themedStyles((c) => ({
  control: { alignSelf: 'center', marginVertical: 12 },
  ring: {
    width: SIZE + 8,
    height: SIZE + 8,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: (SIZE + 8) / 2,
    borderWidth: 2,
    borderColor: c.hairline,
  },
  empty: { borderStyle: 'dashed', borderColor: c.ink4 },
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    borderWidth: 2,
    borderColor: c.sheet,
    backgroundColor: c.ink,
  },
}));
