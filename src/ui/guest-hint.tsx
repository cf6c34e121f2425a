/*
 * A card with a sentence from the caller, a sign-in label and an arrow, which as a whole is one
 * button that leads to the login page. The route is pushed, so going back returns to the page with
 * the hint.
 */
import { router } from 'expo-router';
import { Pressable } from 'react-native';

import { MIcon } from './symbols';
import { Text } from './text';
import { Font, Radius, themedStyles, useColors } from './theme';
import { useStrings } from './use-strings';

/** Tells a guest what an account would give them here. */
export function GuestHint({ text }: { text: string }) {
  const s = useStyles();
  const { accentText } = useColors();
  const { signIn } = useStrings().guest;
  return (
    <Pressable accessibilityRole="button" onPress={() => router.push('/login')} style={s.card}>
      <Text style={s.text}>{text}</Text>
      <Text style={s.link}>{signIn}</Text>
      <MIcon name="chevronRight" size={18} color={accentText} />
    </Pressable>
  );
}

/**
 * The text has `flex: 1`, so a long one wraps in the room that is left, and the label and arrow
 * stay at the right edge.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  text: {
    flex: 1,
    marginRight: 8,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink2,
  },
  link: { fontFamily: Font.semibold, fontSize: 14, color: c.accentText },
}));
