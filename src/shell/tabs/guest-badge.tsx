/*
 * Draws a button that leads guests to the login page, and nothing for anybody else. The page is
 * pushed, so the tabs stay beneath it and the user can go back to them.
 */
import { router } from 'expo-router';
import { Pressable } from 'react-native';

import { useIsGuest } from '@/api/guest';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** The way out of the sample family. */
export function GuestBadge() {
  const s = useStyles();
  const { onAccent } = useColors();
  const { badge } = useStrings().guest;
  // Has to stay below the other hooks: React needs the same hooks in the same order at each
  // render, also when the user stops being a guest.
  if (!useIsGuest()) return null;
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={6}
      onPress={() => router.push('/login')}
      style={s.badge}
    >
      <MIcon name="arrowBack" size={16} color={onAccent} />
      <Text style={s.label}>{badge}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 32,
    paddingLeft: 10,
    paddingRight: 13,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
    ...shadows.card,
  },
  label: { fontFamily: Font.semibold, fontSize: 13, color: c.onAccent },
}));
