/*
 * Shows a card with a title, a text and a sign-in line, with the words from useStrings. The whole
 * card is one button: a press anywhere on it opens /login, and the line at the foot is plain text
 * without a handler of its own.
 */
import { router } from 'expo-router';
import { Pressable, View } from 'react-native';

import { IconChevronRight } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

export function GuestCard() {
  const { guest: t } = useStrings();
  const s = useStyles();
  // The icon takes its color as a prop, so accent is read here; the link beside it gets the same
  // color through its style.
  const { accent } = useColors();
  return (
    <Pressable accessibilityRole="button" onPress={() => router.push('/login')} style={s.card}>
      <Text style={s.title}>{t.cardTitle}</Text>
      <Text style={s.body}>{t.cardBody}</Text>
      <View style={s.foot}>
        <Text style={s.link}>{t.signIn}</Text>
        <IconChevronRight size={15} color={accent} strokeWidth={2.2} />
      </View>
    </Pressable>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  card: {
    gap: 8,
    padding: 20,
    borderRadius: Radius.cardLg,
    backgroundColor: c.feature,
    ...shadows.feature,
  },
  title: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: WHITE },
  body: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: whiteA(0.72) },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 4, marginTop: 6 },
  link: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.accent },
}));
