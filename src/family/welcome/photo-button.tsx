/*
 * Shows a photo with a pencil badge, or a dashed circle with a plus when there is none, with a
 * hint below. The whole of it is one button, and what a press leads to is up to the parent.
 */
import { Pressable, View } from 'react-native';

import { Avatar } from '@/ui/avatar';
import { IconPencil, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface PhotoButtonProps {
  /**
   * The address of the picture. Null or an empty string gives the dashed circle, and the spoken
   * label changes along with it.
   */
  photo: string | null;
  size: number;
  hint: string;
  onPress: () => void;
}

export function PhotoButton({ photo, size, hint, onPress }: PhotoButtonProps) {
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  // Half the size as radius makes a circle: 72 gives a radius of 36, and the plus in it measures
  // 72 / 4 = 18.
  const round = { width: size, height: size, borderRadius: size / 2 };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={photo ? t.avatarChange : t.avatarSet}
      onPress={onPress}
      style={s.button}
    >
      {photo ? (
        <View>
          <Avatar name="" photo={photo} size={size} />
          <View style={s.badge}>
            <IconPencil size={13} color={c.onInk} />
          </View>
        </View>
      ) : (
        <View style={[s.empty, round]}>
          <IconPlus size={size / 4} color={c.ink3} />
        </View>
      )}
      <Text style={s.hint}>{hint}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  button: { alignItems: 'center', gap: 8 },
  empty: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderStyle: 'dashed',
    borderColor: c.ink4,
  },
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: c.ink,
  },
  hint: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
