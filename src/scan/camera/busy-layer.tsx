/*
 * Dims the page under a spinner and a text, which is marked so that a screen reader can announce
 * it without interrupting.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Text } from '@/ui/text';
import { blackA, Font, themedStyles, WHITE } from '@/ui/theme';

/** Covers the page while an answer is waited for. */
export function BusyLayer({ text }: { text: string }) {
  const s = useStyles();
  return (
    <View style={s.layer}>
      <ActivityIndicator size="large" color={WHITE} />
      <Text accessibilityLiveRegion="polite" style={s.text}>
        {text}
      </Text>
    </View>
  );
}

/**
 * The layer fills its parent, so it also catches taps meant for what was drawn under it there.
 */
const useStyles = themedStyles(() => ({
  layer: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    backgroundColor: blackA(0.6),
  },
  text: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: WHITE },
}));
